/*
 * Paints one page offscreen, with three lines in the world and a triangle in the overlay, and
 * saves it as a PNG for somebody to look at. Nothing is asserted about the pixels.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Device.h"
#include "Engine/Graphics/Overlay.h"
#include "Engine/Graphics/TileMap.h"
#include "Engine/Platform/Window.h"
#include "Engine/Scene/World.h"

namespace quenrel {
namespace {

// The folder has to exist already, since fopen doesn't make one.
void Save(const Bitmap& b, const char* name) {
    const std::string png = EncodePng(b);
    std::FILE* f = std::fopen(("/tmp/graphics/" + std::string(name)).c_str(), "wb");
    std::fwrite(png.data(), 1, png.size(), f);
    std::fclose(f);
}

TEST(Graphics, Page) {
    auto window = OpenOffscreen(1280, 720);
    window->MakeCurrent();
    Graphics::Start();
    {
        // The world lives in a block of its own, so that its nodes are gone before Graphics::Stop.
        World world;
        Camera& camera = Node::Create("Camera").Add<Camera>();
        camera.isMain = true;
        // The camera looks along +z, so from -10 it has the lines at z = 0 in front of it.
        camera.GetNode().SetLocalPosition({0, 0, -10});
        auto line = [&](std::vector<Vec3> p, float width, Color color) -> LineRenderer& {
            auto& l = Node::Create("Line").Add<LineRenderer>();
            l.SetPositions(p);
            l.SetWidth(width, width);
            l.SetColor(color, color);
            return l;
        };
        line({{-7, 3}, {-4, 4}, {-5, 1}, {-2, 3.5f}, {-1.8f, 2}}, 0.2f, {0.13f, 0.17f, 0.48f, 1});
        // Half transparent and with sharp turns, so that overlaps within the line would show.
        line({{-7, 0}, {-4, 1}, {-5, -2}, {-2, 0.5f}, {-1.8f, -1}}, 0.4f, {1, 0.4f, 0.2f, 0.5f});
        std::vector<Vec3> p;
        // A spiral around (3, 0): 0.1 radians a point makes a good six turns, and the radius grows
        // to about 2.4.
        for (int i = 0; i < 400; ++i)
            p.push_back({3 + 0.006f * i * std::cos(i * 0.1f), 0.006f * i * std::sin(i * 0.1f)});
        // This replaces the even width of 0.14: the spiral swells from 0.02 to 0.2.
        line(p, 0.14f, {0.3f, 0.8f, 0.5f, 1}).SetWidth(0.02f, 0.2f);
        Overlay::Begin();
        std::vector<Vertex> v = {{{10, 10}, {}, {0, 0, 0, 255}, {}},
                                 {{100, 10}, {}, {0, 0, 255, 255}, {}},
                                 {{100, 50}, {}, {0, 0, 0, 255}, {}}};
        std::vector<uint32_t> i = {0, 1, 2};
        Overlay::Draw(nullptr, v, i);
        Overlay::End();
        Graphics::Paint();
        Save(Graphics::ReadPicture(), "page.png");
    }
    Graphics::Stop();
}

}  // namespace
}  // namespace quenrel
