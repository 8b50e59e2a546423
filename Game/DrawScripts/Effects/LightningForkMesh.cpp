/*
 * Replaces the drawn line with a jagged bolt that is built anew at random for each strike. A
 * routine loops through building, growing, fading and a short pause, all on one list of branches
 * whose first entry is the trunk, shown by the stroke's own renderer. Forks borrow renderers from
 * a pool, and hiding the bolt both clears their lines and hands them back, so it has to happen
 * before the next build. The cleaned path is copied at creation, because the renderer's own
 * positions are overwritten from then on.
 */
#include "Game/DrawScripts/Effects/LightningForkMesh.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/StrokeShape.h"
#include "Game/DrawScripts/Effects/StrokeTint.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"

namespace quenrel {

namespace {

constexpr float kMinSegment = 0.08f;
constexpr float kDisplacement = 0.3f;
constexpr float kCornerDistance = 0.6f;  // from one place that the bolt keeps to on the drawn path to the next
constexpr float kForkDispMul = 0.65f;
constexpr int kMaxDepth = 3;
constexpr float kBaseForkChance = 0.3f;
constexpr float kForkLengthMul = 12;
constexpr float kForkAngleMin = 45, kForkAngleMax = 60;
constexpr float kMinForkLength = 0.02f;
constexpr float kDrawSpeed = 5;
constexpr float kForkLag = 0.2f;
constexpr float kFadeTime = 0.4f, kIdleTime = 0.1f;
constexpr size_t kMaxPoints = 4096;
constexpr float kEps = 1e-6f;

float LengthOf(std::span<const Vec3> points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

// Fewer forks towards the end: 1 at the start, 0.6 half way, 0 at the end, eased in between.
float ForkChanceAt(float share) {
    return share < 0.5f ? Lerp(1.0f, 0.6f, SmoothStep(share * 2)) : Lerp(0.6f, 0.0f, SmoothStep(share * 2 - 1));
}

// Adds everything after a, up to and with b.
void AddJagged(Vec3 a, Vec3 b, float displacement, std::vector<Vec3>& points) {
    const Vec3 way = b - a;
    const float length = way.Length();
    // The end is added even when nothing is split, so the line reaches b whatever stopped it. For
    // the trunk the displacement goes 0.3, 0.15, 0.075, and the last is below 0.08: at most four
    // pieces between two corners.
    if (displacement < kMinSegment || length < kMinSegment || points.size() >= kMaxPoints) return points.push_back(b);
    // At half the length the middle is at most 45 degrees off the straight way, which keeps short
    // pieces from becoming spikes.
    displacement = std::min(displacement, length / 2);
    const Vec3 side(way.XY().Normalized().Perpendicular());
    const Vec3 middle = (a + b) * 0.5f + side * Random::Range(-displacement, displacement);
    AddJagged(a, middle, displacement / 2, points);
    AddJagged(middle, b, displacement / 2, points);
}

}  // namespace

void LightningForkMesh::OnCreated() {
    _root = GetNode().Get<LineMeshRenderer>();
    if (!_root || _root->PositionCount() < 2) return SetEnabled(false);
    for (const Vec3 point : _root->Positions()) {
        // Points less than about 0.001 apart are dropped, since a squared distance is compared. If
        // all coincide, the last one is added again below, as a path needs two.
        if (_path.empty() || (point - _path.back()).LengthSquared() > kEps) _path.push_back(point);
    }
    if (_path.size() == 1) _path.push_back(_root->Positions().back());
    const Renderer& renderer = *_root->Stroke()->Renderer();
    _tint = TintProperty(renderer.Materials().empty() ? nullptr : renderer.Materials().front().get());
    _tintColor = TintOf(renderer, _tint);
    StartRoutine(Strike());
}

void LightningForkMesh::StrikeAtOnce() {
    if (_branches.empty()) return;
    const auto isWhole = [](const Branch& branch) { return branch.drawn >= branch.length; };
    const bool isFading = _root->Stroke()->Renderer()->IsVisible() && std::ranges::all_of(_branches, isWhole);
    if (isFading) return SetAlpha(1);  // a picture that takes several frames is framed for this one
    StopAllRoutines();
    HideAll();
    // One pass of growth wouldn't do: it reads the trunk's progress before moving it, so forks
    // further along join a pass later.
    StartRoutine(Strike());
    while (Grow(std::numeric_limits<float>::max())) continue;
}

Routine LightningForkMesh::Strike() {
    for (;;) {
        BuildBolt();
        // A path without length isn't drawn, but the pause below still comes, so the endless loop
        // gives way in every round.
        if (_branches.front().length > kEps) {
            SetAlpha(1);
            while (Grow(kDrawSpeed * Time::Delta())) co_await NextFrame{};
            for (float t = 0; t < kFadeTime; t += Time::Delta()) {
                SetAlpha(1 - t / kFadeTime);
                co_await NextFrame{};
            }
        }
        HideAll();
        co_await Seconds{kIdleTime};
    }
}

void LightningForkMesh::BuildBolt() {
    Branch trunk{.line = _root, .points = {_path.front()}, .drawn = 0};
    // A drawn line has its points close together, too close for a zigzag between them.
    Vec3 corner = _path.front();
    for (const Vec3 point : _path) {
        // With points 0.1 apart about every sixth becomes a corner. The last is taken at any
        // distance, so the bolt ends where the path does.
        if (point != _path.back() && Distance(corner, point) < kCornerDistance) continue;
        AddJagged(corner, point, kDisplacement, trunk.points);
        corner = point;
    }
    trunk.length = LengthOf(trunk.points);
    _branches.clear();
    _branches.push_back(std::move(trunk));
    AddForks(0, 1, kDisplacement * kForkDispMul);
}

void LightningForkMesh::AddForks(size_t parent, int depth, float displacement) {
    if (depth > kMaxDepth || _branches[parent].length <= 0) return;
    const std::vector<Vec3> path = _branches[parent].points;  // a copy: the list of branches grows
    const float parentLength = _branches[parent].length, parentStart = _branches[parent].spawnDistance;
    const auto level = static_cast<float>(depth - 1);
    const float width = std::max(_root->StartWidth(), 1e-4f);
    float walked = 0;
    // Only inner points can fork, since the direction is taken from both neighbours.
    for (size_t i = 1; i + 1 < path.size(); ++i) {
        walked += Distance(path[i - 1], path[i]);
        const float share = Clamp01(walked / parentLength);
        // Half way along the trunk the chance is 0.3 * 0.6 = 0.18 a point, and half way along a
        // fork of the trunk 0.7 of that, 0.126.
        if (Random::Value() > std::pow(0.7f, level) * kBaseForkChance * ForkChanceAt(share)) continue;
        const float angle = Random::Range(kForkAngleMin, kForkAngleMax) * (Random::Value() < 0.5f ? -1.0f : 1.0f);
        const Vec3 direction = Quat::AboutZ(angle) * (path[i + 1] - path[i - 1]).Normalized();
        // For a width of 0.1, a fork at the very start of the trunk is 0.1 * 12 * 1.35 = 1.62
        // long.
        const float length =
            std::max(kMinForkLength, std::pow(0.85f, level) * (1 - 0.45f * share) * width * kForkLengthMul * 1.35f);
        // Measured in the trunk's progress even for forks of forks: one that leaves 0.4 along a
        // fork from 1.5 belongs to 1.9.
        Branch fork{.points = {path[i]}, .spawnDistance = parentStart + walked};
        AddJagged(path[i], path[i] + direction * length, displacement, fork.points);
        fork.length = LengthOf(fork.points);
        fork.line = TakeForkRenderer();
        fork.line->SetStartWidth(0.55f * std::pow(0.75f, level) * (1 - 0.35f * share) * width);
        _branches.push_back(std::move(fork));
        AddForks(_branches.size() - 1, depth + 1, displacement * kForkDispMul);
    }
}

// Every branch goes on by this much; forks join as the trunk passes them. False once all that have started are whole.
bool LightningForkMesh::Grow(float way) {
    bool isGrowing = false;
    const float trunk = _branches.front().drawn;
    for (Branch& branch : _branches) {
        // A fork starts as soon as the trunk is within 0.2 of its place.
        if (branch.drawn < 0 && branch.spawnDistance <= trunk + kForkLag) branch.drawn = 0;
        if (branch.drawn < 0 || branch.drawn >= branch.length) continue;
        branch.drawn = std::min(branch.drawn + way, branch.length);
        Show(branch);
        isGrowing = true;
    }
    return isGrowing;
}

void LightningForkMesh::Show(Branch& branch) {
    if (!branch.line) return;
    _shown.assign(1, branch.points.front());
    float left = branch.drawn;
    for (size_t i = 1; i < branch.points.size() && left > 0; ++i) {
        const float length = Distance(branch.points[i - 1], branch.points[i]);
        // With two pieces of 0.5 and 0.75 to draw, the second ends half way.
        _shown.push_back(left >= length ? branch.points[i]
                                        : Lerp(branch.points[i - 1], branch.points[i], left / length));
        left -= length;
    }
    ShowPoints(*branch.line, _shown);
}

void LightningForkMesh::SetAlpha(float alpha) {
    for (const Branch& branch : _branches) {
        if (!branch.line) continue;
        Renderer& renderer = *branch.line->Stroke()->Renderer();
        renderer.SetVisible(alpha > 0);
        if (_tint.empty()) continue;
        PropertyBlock properties = renderer.Properties();
        // Scaled from the colour read at creation, so that one fade doesn't weaken the next.
        properties.SetColor(_tint, _tintColor.WithAlpha(_tintColor.a * alpha));
        renderer.SetProperties(std::move(properties));
    }
}

void LightningForkMesh::HideAll() {
    SetAlpha(0);
    for (const Branch& branch : _branches) {
        if (branch.line) branch.line->Clear();
    }
    _forksInUse = 0;
}

LineMeshRenderer& LightningForkMesh::TakeForkRenderer() {
    if (_forksInUse == _forkRenderers.size()) {
        _forkRenderers.push_back(Node::Create("ForkMesh", &GetNode()).Add<LineMeshRenderer>());
    }
    LineMeshRenderer& fork = *_forkRenderers[_forksInUse++];
    fork.autoRebuild = false;
    fork.SetZ(_root->Z());
    fork.SetStartColor(_root->StartColor());
    fork.SetMaterial(_root->GetMaterial());
    fork.SetSortingLayerName(_root->SortingLayerName());
    fork.SetSortingOrder(_root->SortingOrder() + 1);
    // After a strike the root's tint is still faded to nothing here; the strike sets the alpha of
    // all branches once the bolt is built.
    fork.Stroke()->Renderer()->SetProperties(_root->Stroke()->Renderer()->Properties());
    return fork;
}

}  // namespace quenrel
