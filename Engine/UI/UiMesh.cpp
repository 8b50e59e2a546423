#include "Engine/UI/Graphic.h"

namespace quenrel {

namespace {

// How many steps a quarter of a circle takes so that nobody sees them.
int StepsOf(float radius) {
    if (radius < 0.5f) return 0;
    const float angle = 2 * std::acos(1 - std::min(1.0f, 0.2f / radius));
    return std::clamp(static_cast<int>(std::ceil(kPi / 2 / angle)), 2, 32);
}

struct Outline {
    // Counter-clockwise from the lower right corner, with the same number of steps in each.
    Outline(const Rect& rect, UiMesh::Corners corners, int steps) : rect(rect), steps(steps) {
        const float roundest = std::max(0.0f, std::min(rect.width, rect.height) / 2);
        even = std::min(corners.radius, roundest);
        uneven = std::min(corners.radius * corners.uneven, roundest);
    }
    int Count() const { return 4 * (steps + 1); }

    struct Point {
        Vec2 position, out;
    };
    Point At(int index) const {
        const int corner = index / (steps + 1), step = index % (steps + 1);
        const float radius = corner % 2 == 0 ? even : uneven;
        const float share = steps > 0 ? static_cast<float>(step) / static_cast<float>(steps) : 0.5f;
        const float angle = (static_cast<float>(corner) - 1 + share) * kPi / 2;
        const Vec2 out{std::cos(angle), std::sin(angle)};
        const bool right = corner < 2, top = corner == 1 || corner == 2;
        const Vec2 center{right ? rect.x + rect.width - radius : rect.x + radius,
                          top ? rect.y + rect.height - radius : rect.y + radius};
        return {center + out * radius, out};
    }

    Rect rect;
    int steps;
    float even, uneven;
};

}  // namespace

Rect UiMesh::OnPixels(const Rect& rect, float pixelsPerUnit) {
    const auto snap = [=](float edge) { return std::round(edge * pixelsPerUnit) / pixelsPerUnit; };
    return Rect::Between({snap(rect.x), snap(rect.y)}, {snap(rect.x + rect.width), snap(rect.y + rect.height)});
}

void UiMesh::Clear() {
    texture = nullptr;
    vertices.clear();
    indices.clear();
}

void UiMesh::AddQuad(const Rect& r, const Rect& uv, Color color) {
    const auto first = static_cast<uint32_t>(vertices.size());
    const Rgba8 c = Rgba8::From(color);
    vertices.push_back({{r.x, r.y}, {uv.x, uv.y}, c, {}});
    vertices.push_back({{r.x + r.width, r.y}, {uv.x + uv.width, uv.y}, c, {}});
    vertices.push_back({{r.x + r.width, r.y + r.height}, {uv.x + uv.width, uv.y + uv.height}, c, {}});
    vertices.push_back({{r.x, r.y + r.height}, {uv.x, uv.y + uv.height}, c, {}});
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
}

void UiMesh::AddRounded(const Rect& rect, Corners corners, Color color, const Rect& uv) {
    if (rect.width <= 0 || rect.height <= 0) return;
    const Outline outline(rect, corners, StepsOf(corners.radius));
    const auto first = static_cast<uint32_t>(vertices.size()), count = static_cast<uint32_t>(outline.Count());
    const Rgba8 c = Rgba8::From(color);
    const auto uvAt = [&](Vec2 p) {
        return Vec2{uv.x + (p.x - rect.x) / rect.width * uv.width, uv.y + (p.y - rect.y) / rect.height * uv.height};
    };
    vertices.push_back({rect.Center(), uvAt(rect.Center()), c, {}});
    for (uint32_t i = 0; i < count; ++i) {
        const Outline::Point p = outline.At(static_cast<int>(i));
        vertices.push_back({p.position, uvAt(p.position), c, Rim::Out(p.out)});
        for (const uint32_t index : {0u, 1 + i, 1 + (i + 1) % count}) indices.push_back(first + index);
    }
}

void UiMesh::AddFrame(const Rect& outer, Corners outerCorners, const Rect& inner, Corners innerCorners, Color color,
                      bool innerEdgeShows) {
    if (inner.width <= 0 || inner.height <= 0) return AddRounded(outer, outerCorners, color);
    const int steps = StepsOf(outerCorners.radius);
    const Outline outside(outer, outerCorners, steps), inside(inner, innerCorners, steps);
    const auto first = static_cast<uint32_t>(vertices.size()), count = static_cast<uint32_t>(outside.Count());
    const Rgba8 c = Rgba8::From(color);
    for (uint32_t i = 0; i < count; ++i) {
        const Outline::Point o = outside.At(static_cast<int>(i)), in = inside.At(static_cast<int>(i));
        vertices.push_back({o.position, {}, c, Rim::Left(o.out)});
        vertices.push_back({in.position, {}, c, innerEdgeShows ? Rim::Right(in.out) : Rim{}});
        const uint32_t a = 2 * i, b = 2 * ((i + 1) % count);
        for (const uint32_t index : {a, b, a + 1, a + 1, b, b + 1}) indices.push_back(first + index);
    }
}

void UiMesh::AddArc(Vec2 center, float radius, float width, float amount, Color color) {
    if (radius <= 0 || amount <= 0) return;
    const Rgba8 c = Rgba8::From(color);
    const auto out = [](float turn) { return Vec2{std::sin(turn * 2 * kPi), std::cos(turn * 2 * kPi)}; };
    const float half = width / 2;
    const int steps = std::max(1, static_cast<int>(std::ceil(4 * static_cast<float>(StepsOf(radius + half)) * amount)));
    auto first = static_cast<uint32_t>(vertices.size());
    for (int i = 0; i <= steps; ++i) {
        const Vec2 way = out(amount * static_cast<float>(i) / static_cast<float>(steps));
        vertices.push_back({center + way * (radius + half), {}, c, Rim::Left(way)});
        vertices.push_back({center + way * (radius - half), {}, c, Rim::Right(way)});
        const uint32_t b = first + 2 * static_cast<uint32_t>(i), a = b - 2;
        if (i > 0) indices.insert(indices.end(), {a, b, a + 1, a + 1, b, b + 1});
    }
    if (amount >= 1) return;
    for (const bool isEnd : {false, true}) {
        const Vec2 way = out(isEnd ? amount : 0), ahead = Vec2{way.y, -way.x} * (isEnd ? 1.0f : -1.0f);
        first = static_cast<uint32_t>(vertices.size());
        const int round = std::max(4, 2 * StepsOf(half));
        vertices.push_back({center + way * radius, {}, c, {}});
        for (int i = 0; i <= round; ++i) {
            const float angle = kPi * static_cast<float>(i) / static_cast<float>(round);
            const Vec2 edge = way * std::cos(angle) + ahead * std::sin(angle);
            vertices.push_back({center + way * radius + edge * half, {}, c, Rim::Out(edge)});
            const uint32_t at = first + 1 + static_cast<uint32_t>(i);
            if (i > 0) indices.insert(indices.end(), {first, at - 1, at});
        }
    }
}

}  // namespace quenrel
