// A page full of finished strokes, and one more that is being drawn: over them, and under them as colours are.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Strokes.h"
#include "Engine/Graphics/Material.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {
namespace {

constexpr int kStrokes = 200;
constexpr float kBrush = 0.1f;  // visible ink

class Page {
public:
    Page(int width, int height) : _loop(OpenOffscreen(width, height)) {
        const LogCapture quiet;
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        _camera.isMain = true;
        Node::Create("DotCursor", &_drawer.GetNode()).Add<DotCursorController>();
        _drawer.Initialize(&_router, &_camera);
        for (int i = 1; i < kStrokes; ++i) {
            const std::vector<Vec2> points = Stroke(i);
            Begin(i, i);
            for (const Vec2 point : points) _router.PrimaryMove.Raise(point);
            _router.PrimaryUp.Raise(points.back());
        }
        _loop.StepFor(1);
    }

    // The median frame in which one more point of a stroke arrives, in milliseconds.
    double DrawingFrame(int sortingOrder) {
        const std::vector<Vec2> points = Stroke(kStrokes);
        Begin(kStrokes, sortingOrder);
        std::vector<double> times;
        for (size_t i = 0; i < points.size(); i += 5) {
            _router.PrimaryMove.Raise(points[i]);
            times.push_back(Frame());
        }
        _router.PrimaryCancelled.Raise();
        _loop.StepFor(1);
        return Median(times);
    }
    // The frame in which everything is drawn anew after the camera has moved.
    double Redraw() {
        std::vector<double> times;
        for (int i = 0; i < 15; ++i) {
            _camera.orthographicSize = i % 2 == 0 ? 5.05f : 5;
            double longest = 0;
            for (int frame = 0; frame < 8; ++frame) longest = std::max(longest, Frame());
            times.push_back(longest);
        }
        return Median(times);
    }

private:
    // Spirals of 5 to 17 units, strewn over the page.
    std::vector<Vec2> Stroke(int number) const {
        const auto spread = [&](double k) { return static_cast<float>(number * k - std::floor(number * k)); };
        const Vec2 center{spread(0.7549) * 14 - 7, spread(0.5698) * 8 - 4};
        const float size = 0.1f + 0.25f * spread(0.4302);
        std::vector<Vec2> points = Spiral(1001, static_cast<uint32_t>(number));
        for (Vec2& point : points) point = _camera.WorldToScreen(center + point * size);
        return points;
    }
    void Begin(int number, int sortingOrder) {
        const auto settings = std::make_shared<LineRuntimeSettings>();
        settings->lineMaterial = _ink;
        settings->lineColor = {static_cast<float>(number % 7) / 7, static_cast<float>(number % 5) / 5,
                               static_cast<float>(number % 3) / 3, 1};
        settings->lineWidth = kBrush / kInkWidthMul;
        _drawer.ApplySettings(settings, 0);
        _drawer.SetSortingOrder(sortingOrder);
        _drawer.Activate();
        _router.PrimaryDown.Raise(Stroke(number).front());
    }
    double Frame() {
        const auto start = std::chrono::steady_clock::now();
        _loop.Step();
        FrameLoop::ReadPixel(0, 0);  // waits until all is drawn
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }
    static double Median(std::vector<double>& values) {
        std::ranges::nth_element(values, values.begin() + static_cast<ptrdiff_t>(values.size() / 2));
        return values[values.size() / 2];
    }

    FrameLoop _loop;
    Camera& _camera = Node::Create("Camera").Add<Camera>();
    InputRouter& _router = Node::Create("Router").Add<InputRouter>();
    LineMeshDrawer& _drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    std::shared_ptr<Material> _ink = Material::Make(Shader::Ink);
};

void Frames() {
    for (const auto [width, height] : {std::pair{1920, 1080}, std::pair{1280, 720}}) {
        Page page(width, height);
        const std::string figure = "frame_" + std::to_string(height) + "p";
        Anchors::Say(figure, page.DrawingFrame(kStrokes), "ms");
        Anchors::Say(figure, page.Redraw(), "ms", "ours_redraw");
        Anchors::Say(figure, page.DrawingFrame(kStrokes / 2), "ms", "ours_under_lines");
        // The page now stays in two pictures, one below and one above the place of that stroke.
        Anchors::Say(figure, page.Redraw(), "ms", "ours_redraw_in_two");
    }
}
const Anchors kFrames("gles", Frames);

}  // namespace
}  // namespace quenrel
