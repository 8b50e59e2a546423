/*
 * Checks the provider against a small fake catalogue and a temporary resource folder. Make starts
 * a request and runs frames until it is done, since both the provider and the fake wait for
 * frames. The tests then compare the node that came out, the fake's counters and the captured log.
 */
#include "Game/Infrastructure/Assets/AssetProvider.h"

#include <gtest/gtest.h>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Scene/ComponentTypes.h"
#include "Engine/Testing/TestWorld.h"

namespace quenrel {
namespace {

struct Picture : Component {};
struct Other : Component {};

// Knows only the address "here". Its questions and its making each wait a frame, which leaves time
// to cancel.
struct Catalog : IContentCatalog {
    Task<bool> HasEntryAsync(std::string address) override {
        ++asked;
        co_await NextFrame{};
        co_return address == "here";
    }
    Task<Ref<Node>> InstantiateAsync(std::string) override {
        co_await NextFrame{};
        made = Node::Create("Drawing");
        made->Add<Picture>();
        co_return made;
    }
    void Release(Node& instance) override {
        ++released;
        instance.Destroy();
    }
    // Turns null once the node is destroyed, so the tests can see that nothing is left.
    Ref<Node> made;
    int asked = 0, released = 0;
};

class AssetProviderTests : public TestWorld {
protected:
    AssetProviderTests() {
        ComponentTypes::Add<Picture>("Picture");
        Files::WriteAtomically(_folder / "Fallback.xml", "<node name=\"Fallback\"><Picture/></node>");
        // Not valid JSON, so reading it as a record fails in the parser and not in finding the
        // file.
        Files::WriteAtomically(_folder / "Broken.json", "{");
        Resources::Open(_folder);
    }

    template <class T>
    Ref<T> Make(const std::string& address, const std::string& resourcePath, CancelToken token = {}) {
        const Task<Ref<T>> task = assets.InstantiateCatalogOrResourceAsync<T>(address, resourcePath, token);
        // Ten frames at most, so a task that hangs can't hang the test.
        for (int i = 0; i < 10 && !task.IsDone(); ++i) Frame();
        return task.Result();
    }

private:
    TemporaryFolder _folder;

protected:
    Catalog catalog;
    AssetProvider assets{&catalog};
    LogCapture log;
};

TEST_F(AssetProviderTests, MakesDrawingsFromTheCatalogueAndGivesThemBack) {
    const Ref<Picture> picture = Make<Picture>("here", "Fallback");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetNode().Name(), "Drawing");
    Make<Picture>("here", "Fallback");
    // Two requests but one question: the second finds the address in the cache.
    EXPECT_EQ(catalog.asked, 1) << "what was found is remembered";

    // The plain pointer is taken first, because picture is null after the release.
    Node* node = &picture->GetNode();
    assets.ReleaseInstance(node);
    EXPECT_FALSE(picture);
    EXPECT_EQ(catalog.released, 1);
}

TEST_F(AssetProviderTests, FallsBackToTheTemplate) {
    const Ref<Picture> picture = Make<Picture>("elsewhere", "Fallback");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetNode().Name(), "Fallback");
    // Only the warning names the address; the template itself loads.
    EXPECT_EQ(log.Count("elsewhere"), 1);
    assets.ReleaseInstance(&picture->GetNode());
    EXPECT_FALSE(picture);

    EXPECT_FALSE(Make<Picture>("elsewhere", "Missing"));
    EXPECT_EQ(log.Count("Missing"), 2) << "where it looks, and that nothing is there";
    EXPECT_EQ(catalog.asked, 2) << "it may come later";
}

TEST_F(AssetProviderTests, LeavesNothingBehindWhatNobodyWants) {
    EXPECT_FALSE(Make<Other>("here", "Fallback")) << "it has no such component";
    // The catalogue did make a node here, and it was released again because it has no Other.
    EXPECT_FALSE(catalog.made);
    EXPECT_FALSE(Make<Other>("elsewhere", "Fallback")) << "nor has the template";
    EXPECT_TRUE(world.Roots().empty());

    const CancelSource cancel;
    const auto task = assets.InstantiateCatalogOrResourceAsync<Picture>("here", "Fallback", cancel.Token());
    // No frame has passed yet, so the fake hasn't answered and never gets to make a node.
    cancel.Cancel();
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_FALSE(task.Result());
    EXPECT_FALSE(catalog.made);
    EXPECT_TRUE(world.Roots().empty());
}

// FIELDS is all it takes for AssetType to read this from JSON.
struct Settings {
    int size = 0;
    FIELDS(size)
};

TEST_F(AssetProviderTests, WhatIsMissingIsNoneAndWhatIsBrokenIsNamed) {
    EXPECT_EQ(assets.LoadAsset<Settings>(" "), nullptr);
    EXPECT_EQ(assets.LoadAsset<Settings>("Missing"), nullptr);
    EXPECT_EQ(assets.LoadAsset<Sprite>("../../etc/passwd"), nullptr);
    // Blank, missing and outside paths are all silent; this has to be checked before the broken
    // file writes its line.
    EXPECT_EQ(log.Lines().size(), 0u);
    EXPECT_EQ(assets.LoadAsset<Settings>("Broken"), nullptr);
    EXPECT_EQ(log.Count("Resources/Broken.json"), 1);
}

}  // namespace
}  // namespace quenrel
