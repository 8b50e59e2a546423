/*
 * Renders strokes into a square picture with a temporary camera, at the end of a frame. Capture
 * poses the animated effects, measures all strokes together and draws them in one or more lots,
 * for which they move to a layer of their own and back. Previews may spread over several frames
 * and become a texture. Pictures for sharing are drawn in one go, then encoded and written by a
 * worker.
 */
#include "Game/DrawingLibrary/Saving/ImageGenerator.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Graphics/Camera.h"
#include "Game/DrawScripts/Effects/LightningForkMesh.h"
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"
#include "Game/DrawScripts/Effects/PostProcessManager.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/FinalAnimation/BlinkingEyes.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"

namespace quenrel {

namespace {

// The name is fixed, so each shared picture replaces the one before.
constexpr const char* kTempImagePath = "drawnLineRenderers.png";
constexpr int kImageSize = 700, kPreviewSize = 256;
constexpr float kMargin = 1.05f;

using Lines = std::vector<std::shared_ptr<DrawnLine>>;

// Renderers without extent, or with one that isn't finite, would spoil the box and are passed
// over. If none is left, the stroke's own points stand in, provided there are at least two.
Bounds BoundsOf(const DrawnLine& line) {
    Bounds bounds;
    for (const Renderer* renderer : line.SceneObject()->GetAllBelow<Renderer>()) {
        const Bounds seen = renderer->WorldBounds();
        if (seen.Size().LengthSquared() >= 1e-10f && IsFinite(seen.Size())) bounds.Add(seen);
    }
    if (bounds.IsEmpty() && line.PointCount() > 1) {
        for (const Vec3 point : line.Points()) bounds.Add(point);
    }
    return bounds;
}

Bounds GetLinesBounds(const Lines& lines) {
    Bounds total;
    for (const auto& line : lines) {
        if (line->SceneObject()) total.Add(BoundsOf(*line));
    }
    // With nothing to measure, a unit box keeps the camera's size above zero. The added 0.1 does
    // the same for a tiny drawing.
    if (total.IsEmpty()) total = Bounds::Around({}, {1, 1, 1});
    return Bounds::Around(total.Center(), total.Size() * kMargin + Vec3(0.1f, 0.1f, 0.1f));
}

// Shows the strokes, and nothing else, to cameras that look at their layer.
class OnLayer {
public:
    OnLayer(const Lines& lines, int layer) {
        _before.reserve(256);
        for (const auto& line : lines) {
            if (Node* node = line->SceneObject()) Move(*node, layer);
        }
    }
    // A copy would put the layers back a second time.
    OnLayer(const OnLayer&) = delete;
    ~OnLayer() {
        // Backwards, since strokes may share a node.
        for (auto moved = _before.rbegin(); moved != _before.rend(); ++moved)
            moved->first->SetRenderLayer(moved->second);
    }

private:
    void Move(Node& node, int layer) {
        // The layer is noted before it changes. A node reached twice is noted first with its own
        // layer and then with the capture's, so undoing in reverse ends on its own.
        _before.emplace_back(&node, node.RenderLayer());
        node.SetRenderLayer(layer);
        for (Node* child : node.Children()) Move(*child, layer);
    }
    std::vector<std::pair<Node*, int>> _before;
};

// A bolt may just be gone, a lamp out, and an eye shut.
void PoseEffectOf(const DrawnLine& line) {
    const Node* node = line.SceneObject();
    if (!node) return;
    if (auto* lightning = node->Get<LightningForkMesh>()) lightning->StrikeAtOnce();
    if (auto* flicker = node->Get<MeshFlickerAnimator>()) flicker->LightUp();
    if (auto* eyes = node->GetAbove<BlinkingEyes>()) eyes->Open();
}

// From below, in so many lots that a frame has time for each. Strokes that lie between each other stay together.
std::vector<Lines> InLots(const Lines& lines) {
    constexpr size_t kOfAFrame = 60'000;  // indices
    constexpr size_t kAnyStroke = 2000;   // takes as long as so many, beside its own
    using Place = Renderer::Place;
    struct Stroke {
        Place lowest, highest;
        std::shared_ptr<DrawnLine> line;
    };
    std::vector<Stroke> strokes;
    for (const auto& line : lines) {
        if (!line->SceneObject()) continue;
        const auto renderers = line->SceneObject()->GetAllBelow<Renderer>();
        if (renderers.empty()) continue;
        const auto [lowest, highest] = std::ranges::minmax(renderers, {}, &Renderer::GetPlace);
        strokes.push_back({lowest->GetPlace(), highest->GetPlace(), line});
    }
    std::ranges::sort(strokes, {}, &Stroke::lowest);
    // One lot exists even without strokes, so the target is still rendered once.
    std::vector<Lines> lots(1);
    Place highest;
    size_t work = 0;  // of the last lot
    for (const Stroke& stroke : strokes) {
        const auto* mesh = stroke.line->TryGetSceneComponent<MeshStroke>();
        const size_t own = kAnyStroke + (mesh ? mesh->IndexCount() : 0);
        // A lot may only end where the next stroke lies above everything so far, or drawing the
        // lots one after another would change what covers what. Two strokes of 30,000 indices
        // count 32,000 each, and together pass the limit. Without a mesh a stroke counts 2000, so
        // thirty fill a lot. Strokes that overlap in depth may take a lot beyond the limit.
        if (work > 0 && work + own > kOfAFrame && highest < stroke.lowest) {
            lots.emplace_back();
            work = 0;
        }
        lots.back().push_back(stroke.line);
        work += own;
        highest = std::max(highest, stroke.highest);
    }
    return lots;
}

void Draw(const Lines& lines, const Bounds& bounds, bool neon, RenderTarget& target, bool isOnTop) {
    Node& node = Node::Create("TempCam");
    node.SetPosition({bounds.Center().x, bounds.Center().y, -10});
    auto& camera = node.Add<Camera>();
    // The size is half the visible height, and the larger side decides because the target is
    // square. The margin counts twice: a drawing 10 wide has bounds of 10.6, and the picture shows
    // 11.13.
    camera.orthographicSize = std::max(bounds.Size().x, bounds.Size().y) / 2 * kMargin;
    const int layer = neon ? kNeonLayer : kLineLayer;
    camera.cullingMask = 1u << layer;
    camera.background = kWhite;
    if (neon) PostProcessManager::EnableNeonEffects(&camera);

    {
        // Nothing is awaited in this scope, so the strokes are back on their layers before other
        // work of the frame goes on.
        const OnLayer moved(lines, layer);
        camera.Render(target, isOnTop);
    }
    node.Destroy();
}

// It happens at the end of frames, so the player sees none of it and captures can't get in each other's way. What is
// alive has to be drawn in one go; strokes at rest may take several frames, since a full page would hold up a single
// one.
Task<Bitmap> Capture(Lines lines, bool neon, int size, bool areAtRest, CancelToken ct) {
    ct.ThrowIfCancelled();
    co_await EndOfFrame{};
    ct.ThrowIfCancelled();

    // Posed before the bounds are taken, so that the strokes are measured in the state in which
    // they are drawn.
    for (const auto& line : lines) PoseEffectOf(*line);
    // Measured once for all lots. Bounds of each lot's own would frame it differently, and the
    // parts would not fit together.
    const Bounds bounds = GetLinesBounds(lines);
    RenderTarget target(size, size);
    const std::vector<Lines> lots = areAtRest ? InLots(lines) : std::vector<Lines>(1, lines);
    for (const Lines& lot : lots) {
        const bool isFirst = &lot == &lots.front();
        if (!isFirst) {
            co_await EndOfFrame{};
            ct.ThrowIfCancelled();
            // The effects have run on since the last frame, so this lot needs its pose again.
            for (const auto& line : lot) PoseEffectOf(*line);
        }
        Draw(lot, bounds, neon, target, !isFirst);
    }
    // What earlier lots left in the target may be lost, so everything is drawn anew. The new
    // capture checks the token first, so cancelling ends repeated attempts too.
    if (target.IsDoubtful()) co_return co_await Capture(std::move(lines), neon, size, areAtRest, ct);
    co_return target.Read();
}

}  // namespace

Task<std::shared_ptr<Texture>> ImageGenerator::GeneratePreviewAsync(Lines lines, bool neon, CancelToken ct) {
    co_return Texture::From(co_await Capture(std::move(lines), neon, kPreviewSize, true, ct));
}

Task<std::string> ImageGenerator::GenerateImageForShareAsync(Lines lines, bool neon, CancelToken ct) {
    ct.ThrowIfCancelled();
    // Comes before the check of the path provider: an empty drawing gives an empty path even
    // without Initialize().
    if (lines.empty()) co_return "";
    if (!_pathProvider) throw std::logic_error("ImageGenerator.Initialize() must be called before a picture is shared");
    const Bitmap picture = co_await Capture(std::move(lines), neon, kImageSize, false, ct);
    const Path path = _pathProvider->TemporaryCachePath() / kTempImagePath;
    try {
        co_await Background([path, picture] { Files::WriteAtomically(path, EncodePng(picture)); }, ct);
    } catch (const Cancelled&) {
        // Only a cancellation during the writing ends up here. One during the capture, outside
        // this try, reaches the caller.
        co_return "";
    } catch (const std::exception& error) {
        LogError(std::string("[ImageGenerator] Failed to save share image: ") + error.what());
        co_return "";
    }
    co_return path.string();
}

}  // namespace quenrel
