#include "Engine/Graphics/Renderer.h"

namespace quenrel {

namespace {

constexpr float kSharpTurn = 0.9f;  // the cosine: up to 26 degrees two edges simply meet, beyond that the join is round
constexpr float kStep = kPi / 12;   // between two corners of something round

// Builds the triangles of one line into arrays that are kept from line to line.
struct LineBuilder {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;

    void Clear() {
        vertices.clear();
        indices.clear();
        _first = 0;
    }

    // How it is at one point.
    struct Here {
        Vec2 at;
        float z, half, u, unitsPerU;
        Rgba8 color;
    };

    Vertex At(const Here& p, Vec2 away, Vec2 along, Rim rim) const {
        return {{p.at + away, p.z},
                {p.u + Dot(away, along) / p.unitsPerU, 0.5f + Cross(away, along) / (2 * std::max(p.half, 1e-6f))},
                p.color,
                rim};
    }
    void AddPair(const Here& p, Vec2 normal, float reach) {
        const Vec2 along = -normal.Perpendicular();
        const auto next = static_cast<uint32_t>(vertices.size());
        vertices.push_back(At(p, normal * reach, along, Rim::Left(normal)));
        vertices.push_back(At(p, normal * -reach, along, Rim::Right(normal)));
        // The uv of a mitre lies on the rim like everywhere else.
        vertices[next].uv = {p.u, 0};
        vertices[next + 1].uv = {p.u, 1};
        if (next == _first) return;
        indices.insert(indices.end(), {next - 2, next, next - 1, next, next + 1, next - 1});
    }
    void AddCap(const Here& p, Vec2 outward) {
        const auto middle = static_cast<uint32_t>(vertices.size());
        vertices.push_back(At(p, {}, outward, {}));
        const float start = std::atan2(outward.y, outward.x) - kPi / 2 - kStep;
        constexpr int kCorners = 15;  // a half turn, and one step back under the line on either side
        for (int i = 0; i < kCorners; ++i) {
            const float angle = start + kStep * static_cast<float>(i);
            const Vec2 way{std::cos(angle), std::sin(angle)};
            vertices.push_back(At(p, way * p.half, outward, Rim::Out(way)));
            const auto corner = static_cast<uint32_t>(vertices.size()) - 1;
            if (i > 0) indices.insert(indices.end(), {middle, corner - 1, corner});
        }
        _first = static_cast<uint32_t>(vertices.size());
    }
    // The pair turns about the point from one normal to the other: outside that is the round join, inside it lies
    // under the line.
    void AddRoundJoin(const Here& p, Vec2 from, Vec2 to) {
        const float turn = SignedAngle(from, to) * kDegToRad;
        const int steps = std::max(1, static_cast<int>(std::ceil(std::abs(turn) / kStep)));
        const float start = std::atan2(from.y, from.x);
        for (int i = 0; i <= steps; ++i) {
            const float angle = start + turn * static_cast<float>(i) / static_cast<float>(steps);
            AddPair(p, {std::cos(angle), std::sin(angle)}, p.half);
        }
    }

private:
    uint32_t _first = 0;  // the first vertex of the strip
};

}  // namespace

void LineRenderer::SetPositionCount(int count) {
    if (count == PositionCount()) return;
    _positions.resize(static_cast<size_t>(std::max(count, 0)));
    LookChanged();
}

void LineRenderer::SetPosition(int index, Vec3 position) {
    Vec3& old = _positions.at(static_cast<size_t>(index));
    if (old == position) return;
    old = position;
    LookChanged();
}

void LineRenderer::SetPositions(std::vector<Vec3> positions) {
    _positions = std::move(positions);
    LookChanged();
}

void LineRenderer::SetWidth(float start, float end) {
    _startWidth = start;
    _endWidth = end;
    LookChanged();
}

void LineRenderer::SetColor(Color start, Color end) {
    _startColor = start;
    _endColor = end;
    LookChanged();
}

void LineRenderer::SetTextureMode(TextureMode mode) {
    _textureMode = mode;
    LookChanged();
}

void LineRenderer::SetWorldSpace(bool worldSpace) {
    _worldSpace = worldSpace;
    LookChanged();
}

Mat4 LineRenderer::ToWorld() const { return _worldSpace ? Mat4{} : Renderer::ToWorld(); }

Bounds LineRenderer::LocalBounds() const {
    Bounds bounds;
    if (_positions.size() < 2) return bounds;
    for (const Vec3 position : _positions) bounds.Add(position);
    const float half = std::max(_startWidth, _endWidth) / 2;
    return Bounds::Around(bounds.Center(), bounds.Size() + Vec3{2 * half, 2 * half, 0});
}

const Mesh* LineRenderer::GetMesh(float) {
    if (_builtLook == LookVersion()) return &_mesh;
    _builtLook = LookVersion();

    // Points that lie on each other have no direction.
    thread_local std::vector<Vec3> points;
    thread_local std::vector<float> lengths;  // from the start
    points.clear();
    lengths.clear();
    for (const Vec3 position : _positions) {
        const float step = points.empty() ? 0 : Distance(position.XY(), points.back().XY());
        if (!IsFinite(position) || (!points.empty() && step < 1e-5f)) continue;
        lengths.push_back(points.empty() ? 0 : lengths.back() + step);
        points.push_back(position);
    }
    if (_positions.size() < 2 || points.empty()) {
        _mesh.Clear();
        return &_mesh;
    }

    thread_local LineBuilder builder;
    builder.Clear();
    const float length = lengths.back();
    auto here = [&](size_t i) {
        const float share = length > 0 ? lengths[i] / length : 0;
        const float width = Lerp(_startWidth, _endWidth, share);
        // Tiled textures repeat once a width, so that what is round in them stays round.
        const float unitsPerU = std::max(_textureMode == TextureMode::Tile ? _startWidth : length, 1e-6f);
        return LineBuilder::Here{points[i].XY(),         points[i].z, width / 2,
                                 lengths[i] / unitsPerU, unitsPerU,   Rgba8::From(Lerp(_startColor, _endColor, share))};
    };
    auto way = [&](size_t i) { return (points[i + 1].XY() - points[i].XY()).Normalized(); };

    if (points.size() == 1) {
        builder.AddCap(here(0), {1, 0});
        builder.AddCap(here(0), {-1, 0});
    } else {
        const size_t last = points.size() - 1;
        builder.AddCap(here(0), -way(0));
        builder.AddPair(here(0), way(0).Perpendicular(), here(0).half);
        for (size_t i = 1; i < last; ++i) {
            const Vec2 before = way(i - 1).Perpendicular(), after = way(i).Perpendicular();
            if (Dot(before, after) < kSharpTurn) {
                builder.AddRoundJoin(here(i), before, after);
            } else {
                const Vec2 middle = (before + after).Normalized();
                builder.AddPair(here(i), middle, here(i).half / Dot(middle, after));
            }
        }
        builder.AddPair(here(last), way(last - 1).Perpendicular(), here(last).half);
        builder.AddCap(here(last), way(last - 1));
    }
    _mesh.SetVertices(builder.vertices);
    _mesh.SetIndices(builder.indices);
    return &_mesh;
}

}  // namespace quenrel
