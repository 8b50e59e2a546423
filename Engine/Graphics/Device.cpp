/*
 * Draws each frame into an offscreen surface as large as the screen, and copies that to the window
 * in a step of its own. Paint tends the SVG pictures, fits the surface, fills it with the main
 * camera's view and lays the overlay's pieces over it. CopyToWindow, ReadPixel and ReadPicture all
 * take from that same surface, so a Paint has to come before them.
 */
#include "Engine/Graphics/Device.h"

#include <cstring>

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Gpu.h"
#include "Engine/Graphics/OverlayPainter.h"
#include "Engine/Graphics/SvgSprite.h"
#include "Engine/Graphics/WorldPainter.h"

namespace quenrel {

namespace {

// Null until the first Paint and again after Stop.
std::unique_ptr<Surface> gScreen;
// Paint hands out a span that points here, so it has to outlive the call.
Rect gAll;

// A new surface is made only when the size differs. What the old one showed is lost then, which is
// why Paint fills it afterwards.
void FitScreen() {
    if (!gScreen || gScreen->Width() != Screen::Width() || gScreen->Height() != Screen::Height()) {
        gScreen = std::make_unique<Surface>(Screen::Width(), Screen::Height());
    }
    gAll = {0, 0, static_cast<float>(gScreen->Width()), static_cast<float>(gScreen->Height())};
}

}  // namespace

void Graphics::Start(bool) { Gpu::Start(); }
void Graphics::PaintAll() {}
void Graphics::CopyToWindow() {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gScreen->Framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const GLint width = gScreen->Width(), height = gScreen->Height();
    // The scissor box would cut the copy as well, so it is off for the blit. Both rectangles are
    // the same size, so each pixel goes over unchanged.
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
}
void Graphics::Stop() {
    // Pictures and surface go first, while the device is still running.
    DropSvgPictures();
    gScreen.reset();
    Gpu::Stop();
}
bool Graphics::IsRunning() { return Gpu::IsRunning(); }
bool Graphics::IsSoftware() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // The name is null when there is no context, which counts as not software. Both names belong
    // to Mesa's renderers on the CPU.
    return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

std::span<const Rect> Graphics::Paint() {
    TendSvgPictures();
    FitScreen();
    if (const Camera* camera = Camera::Main()) {
        WorldPainter::Capture(*camera, *gScreen);
    } else {
        // Without a main camera the surface would go on showing the last frame.
        Gpu::DrawInto(*gScreen);
        Gpu::Clear(kWhite);
    }
    const OverlayPainter::Picture& overlay = OverlayPainter::Current();
    Gpu::SetLoose(overlay.vertices, overlay.indices);
    // Overlay vertices are in pixels from the bottom left: on a screen 1280 wide, x = 640 lands at
    // 0 in clip space.
    const Mat4 toClip = Mat4::Ortho(0, gAll.width, 0, gAll.height, -1, 1);
    // All pieces share the one upload above, and first and count pick their part of it. Their
    // order matters: later pieces cover earlier ones.
    for (const OverlayPainter::Piece& piece : overlay.pieces) {
        Ink ink;
        ink.features = Ink::kSmooth;
        if (piece.texture) {
            ink.features |= Ink::kTextured;
            ink.texture = Gpu::Use(*piece.texture);
        }
        Gpu::ClipTo(piece.clip);
        Gpu::DrawLoose(piece.first, piece.count, toClip, ink);
    }
    return {&gAll, 1};
}

Rgba8 Graphics::ReadPixel(int x, int y) {
    Gpu::DrawInto(*gScreen);
    return Gpu::Read({static_cast<float>(x), static_cast<float>(y), 1, 1}).pixels[0];
}

Bitmap Graphics::ReadPicture() {
    Gpu::DrawInto(*gScreen);
    return Gpu::Read(gAll);
}

}  // namespace quenrel
