// For tests: a world with a camera in front of it, drawn off screen.
#pragma once

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"

namespace quenrel {

struct Stage {
    FrameLoop loop;
    Camera& camera;

    // 10 world units high, the middle of the picture is (0, 0).
    Stage(int width, int height) : loop(OpenOffscreen(width, height)), camera(Node::Create("Camera").Add<Camera>()) {
        camera.isMain = true;
        camera.orthographicSize *= Screen::FittedHeight() / Screen::Size().y;
        camera.GetNode().SetLocalPosition({0, 0, -10});
    }

    static LineRenderer& AddLine(std::vector<Vec3> points, float width, Color color) {
        auto& line = Node::Create("Line").Add<LineRenderer>();
        line.SetPositions(std::move(points));
        line.SetWidth(width, width);
        line.SetColor(color, color);
        return line;
    }

    Bitmap Shown() {
        loop.Step();
        return FrameLoop::ReadPicture();
    }
    Rgba8 ShownAt(Vec3 world) {
        loop.Step();
        const Vec2 pixel = camera.WorldToScreen(world);
        return FrameLoop::ReadPixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
};

// The largest difference of any channel of any pixel.
inline int Difference(const Bitmap& a, const Bitmap& b) {
    if (a.width != b.width || a.height != b.height) return 256;
    int most = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i) {
        const Rgba8 p = a.pixels[i], q = b.pixels[i];
        most = std::max({most, std::abs(p.r - q.r), std::abs(p.g - q.g), std::abs(p.b - q.b), std::abs(p.a - q.a)});
    }
    return most;
}

}  // namespace quenrel
