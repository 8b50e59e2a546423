// Placing in the plane, which is all that the UI needs: what the whole tree is walked with.
#pragma once

#include "Engine/Scene/Node.h"

namespace quenrel {

struct Affine {
    Vec2 right{1, 0}, up{0, 1}, origin;

    // From a node's own space to its parent's.
    static Affine Of(const Node& node) {
        const Vec2 position = node.LocalPosition().XY();
        const Vec3 scale = node.LocalScale();
        const Quat rotation = node.LocalRotation();
        if (rotation == Quat{}) return {{scale.x, 0}, {0, scale.y}, position};
        return {(rotation * Vec3(scale.x, 0)).XY(), (rotation * Vec3(0, scale.y)).XY(), position};
    }
    static Affine Of(const Mat4& m) {
        return {{m.at(0, 0), m.at(1, 0)}, {m.at(0, 1), m.at(1, 1)}, {m.at(0, 3), m.at(1, 3)}};
    }

    Vec2 Direction(Vec2 v) const { return right * v.x + up * v.y; }
    Vec2 Point(Vec2 p) const { return Direction(p) + origin; }
    Affine operator*(const Affine& o) const { return {Direction(o.right), Direction(o.up), Point(o.origin)}; }

    // What has no size any more can't be undone.
    bool IsFlat() const { return std::abs(Cross(right, up)) < 1e-8f; }
    Affine Inverse() const {
        const float size = Cross(right, up);
        const Vec2 r = Vec2{up.y, -right.y} / size, u = Vec2{-up.x, right.x} / size;
        return {r, u, -(r * origin.x + u * origin.y)};
    }

    // The box around a rectangle that was moved by this.
    Rect Box(const Rect& rect) const {
        const Vec2 center = Point(rect.Center());
        const Vec2 half{(std::abs(right.x) * rect.width + std::abs(up.x) * rect.height) / 2,
                        (std::abs(right.y) * rect.width + std::abs(up.y) * rect.height) / 2};
        return Rect::Between(center - half, center + half);
    }
    Mat4 ToMatrix() const {
        Mat4 m;
        m.at(0, 0) = right.x, m.at(1, 0) = right.y;
        m.at(0, 1) = up.x, m.at(1, 1) = up.y;
        m.at(0, 3) = origin.x, m.at(1, 3) = origin.y;
        return m;
    }
};

}  // namespace quenrel
