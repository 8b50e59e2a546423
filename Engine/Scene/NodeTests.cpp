/*
 * Checks a node tree by what can be seen from outside: world positions, visibility and the order
 * in which names are found. Each test builds a few nodes in the fixture's world, changes the tree
 * by moving, hiding or destroying some of them, and compares the rest with values worked out by
 * hand. Points are compared by distance, since turning and scaling leave rounding errors.
 */
#include "Engine/Scene/Node.h"

#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

class Nodes : public TestWorld {};

void ExpectNear(Vec3 a, Vec3 b) {
    EXPECT_LT(Distance(a, b), 1e-4f) << a.x << ' ' << a.y << ' ' << a.z << " instead of " << b.x << ' ' << b.y << ' '
                                     << b.z;
}

TEST_F(Nodes, FollowTheirParentsAndKeepTheirPlaceWhenTheyMoveOver) {
    Node& a = Node::Create("a");
    a.SetLocalPose({10, 0, 0}, Quat::AboutZ(90), {2, 2, 2});
    Node& b = Node::Create("b");
    b.SetLocalPose({0, 5, 0}, {}, {1, -1, 1});
    Node& child = Node::Create("child", &a);
    Node& grandchild = Node::Create("grandchild", &child);
    grandchild.SetLocalPosition({1, 0, 0});
    // The child adds nothing of its own, so what a does decides: (1, 0, 0) is doubled to (2, 0,
    // 0), turned by 90 to (0, 2, 0) and moved by (10, 0, 0).
    ExpectNear(grandchild.Position(), {10, 2, 0});
    const uint32_t version = grandchild.PoseVersion();
    a.SetLocalPosition({20, 0, 0});
    EXPECT_NE(grandchild.PoseVersion(), version);
    ExpectNear(grandchild.Position(), {20, 2, 0});

    // Mirrored parents and turned ones alike: what one sees stays where it is.
    const Vec3 corner = grandchild.WorldPoint({1, 1, 0});
    EXPECT_TRUE(child.SetParent(&b));
    ExpectNear(grandchild.WorldPoint({1, 1, 0}), corner);
    EXPECT_TRUE(child.SetParent(nullptr));
    ExpectNear(grandchild.WorldPoint({1, 1, 0}), corner);
    EXPECT_TRUE(child.SetParent(&a, KeepPose::Local));
    ExpectNear(grandchild.LocalPosition(), {1, 0, 0});

    const LogCapture lines;
    // A node can't go below its own grandchild, as that would close a ring; the refusal costs one
    // log line and the tree stays usable.
    EXPECT_FALSE(a.SetParent(&grandchild));
    EXPECT_EQ(lines.Lines().size(), 1u);
    grandchild.SetPosition({3, 4, 0});
    ExpectNear(grandchild.Position(), {3, 4, 0});
}

TEST_F(Nodes, MovingToAHiddenParentHides) {
    struct Empty : Component {};
    Node& hidden = Node::Create("hidden");
    hidden.SetActive(false);
    Node& node = Node::Create("node");
    Empty& component = node.Add<Empty>();
    const uint32_t times = node.TimesHidden();
    node.SetParent(&hidden);
    EXPECT_FALSE(node.IsActive() || component.IsActive());
    node.SetParent(nullptr);
    EXPECT_TRUE(node.IsActive() && component.IsActive());
    EXPECT_EQ(node.TimesHidden(), times + 1);
}

TEST_F(Nodes, AreFoundByNameNearestLevelFirst) {
    Node& root = Node::Create("root");
    Node& left = Node::Create("left", &root);
    Node::Create("icon", &left);
    Node& icon = Node::Create("icon", &root);
    // The icon directly below the root wins, although left is the earlier sibling and has an icon
    // too.
    EXPECT_EQ(root.FindBelow("icon"), &icon);
    EXPECT_EQ(world.FindNode("icon"), &icon);
    icon.SetSiblingIndex(0);
    EXPECT_EQ(left.SiblingIndex(), 1);
    icon.Destroy();
    EXPECT_EQ(world.FindNode("icon")->Parent(), &left);
}

}  // namespace
}  // namespace quenrel
