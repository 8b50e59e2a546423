#include "Engine/Graphics/Painting/Device.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <cstring>
#include <ctime>
#include <limits>

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Painting/Glow.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/OverlayPainter.h"
#include "Engine/Graphics/Painting/WorldPainter.h"
#include "Engine/Graphics/SvgSprite.h"

namespace quenrel {

namespace {

std::unique_ptr<Surface> gPicture;  // of the screen; none when the window keeps it
std::unique_ptr<Glow> gGlow;
bool gWindowKeepsPicture = false;
bool gPaintAll = true;
Damage gDamage;

constexpr double kUntilDesktopIsBack = 2, kNever = std::numeric_limits<double>::infinity();
double gDoubtUntil = kNever;

double SecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// True once when the machine has woken, and once more a little later: the desktop may come back after us, and its way
// from the text console loses pictures too.
bool HasSlept() {
    const double now = SecondsOf(CLOCK_BOOTTIME), asleep = now - SecondsOf(CLOCK_MONOTONIC);
    static double known = asleep, again = kNever;
    const bool isNew = std::exchange(known, asleep) < asleep - 0.1;
    if (!isNew && now < again) return false;
    again = isNew ? now + kUntilDesktopIsBack : kNever;
    return true;
}

void DrawIntoPicture() {
    const int width = Screen::Width(), height = Screen::Height();
    if (gWindowKeepsPicture) {
        Gpu::DrawInto(Gpu::Target{0, width, height});
        return;
    }
    if (!gPicture || gPicture->Width() != width || gPicture->Height() != height) {
        gPicture = std::make_unique<Surface>(width, height);
    }
    Gpu::DrawInto(*gPicture);
}

// For tests and the robot only: the window wouldn't hear of what this paints.
void PaintTheRest() {
    while (WorldPainter::WillBeSharper()) Graphics::Paint();
}

// The world that shines is drawn on a picture of its own first, and its changes are seen from farther away.
void PaintGlowingWorld() {
    const View& view = WorldPainter::GetView();
    if (!gGlow) gGlow = std::make_unique<Glow>();
    Surface& world = gGlow->World(view);
    WorldPainter::Prepare(gDamage);
    static std::vector<Rect> changed;
    changed.assign(gDamage.Parts().begin(), gDamage.Parts().end());
    if (changed.empty()) return;
    Gpu::DrawInto(world);
    for (const Rect& part : changed) WorldPainter::Paint(part);
    for (const Rect& part : changed) gDamage.Add(Grown(part, gGlow->Reach(view)));
    for (const Rect& part : gDamage.Parts()) gGlow->Update(view, part);
}

}  // namespace

void Graphics::Start(bool windowKeepsPicture) {
#ifdef __GLIBC__
    // Large blocks, which pictures are, go back to the system when they are freed. By itself the allocator stops doing
    // so after the first few, and a long list of pictures would make the program larger for ever.
    mallopt(M_MMAP_THRESHOLD, 128 << 10);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);  // but what every frame needs again stays
#endif
    Gpu::Start();
    gWindowKeepsPicture = windowKeepsPicture;
    gPaintAll = true;
    gDoubtUntil = kNever;
}

void Graphics::Stop() {
    WorldPainter::Stop();
    OverlayPainter::Stop();
    DropSvgPictures();
    gPicture.reset();
    gGlow.reset();
    Gpu::Stop();
}

bool Graphics::IsSoftware() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

void Graphics::PaintAll() { gPaintAll = true; }

void Graphics::DrawAnew() {
    Gpu::DoubtSurfaces();
    gPaintAll = true;
}

void Graphics::DoubtPictures() {
    if (IsSoftware()) return;
    const double until = Time::UnscaledNow() + kUntilDesktopIsBack;
    if (std::exchange(gDoubtUntil, until) == kNever) DrawAnew();
}

std::span<const Rect> Graphics::Paint() {
    if (Time::UnscaledNow() >= gDoubtUntil) {
        gDoubtUntil = kNever;
        DrawAnew();
    }
    if (HasSlept()) {
        if (!IsSoftware()) WorldPainter::DropPictures();  // better a coarse page than a broken one
        DrawAnew();
    }
    TendSvgPictures();
    Gpu::DeleteUnusedSurfaces();
    gDamage.Reset(Screen::Width(), Screen::Height());
    if (std::exchange(gPaintAll, false)) gDamage.AddAll();
    WorldPainter::AddChanges(gDamage);
    const bool glows = WorldPainter::Glows();
    if (glows) {
        PaintGlowingWorld();
    } else {
        gGlow.reset();
    }
    OverlayPainter::AddChanges(gDamage);
    if (!glows) WorldPainter::Prepare(gDamage);
    if (gDamage.IsEmpty()) return {};
    DrawIntoPicture();
    for (const Rect& part : gDamage.Parts()) {
        if (glows) {
            gGlow->Paint(part);
        } else {
            WorldPainter::Paint(part);
        }
        OverlayPainter::Paint(part);
    }
    return gDamage.Parts();
}

void Graphics::CopyToWindow() {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, gPicture->Framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const GLint width = gPicture->Width(), height = gPicture->Height();
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
}

Rgba8 Graphics::ReadPixel(int x, int y) {
    DrawIntoPicture();
    return Gpu::Read({static_cast<float>(x), static_cast<float>(y), 1, 1}).pixels[0];
}

Bitmap Graphics::ReadPicture() {
    PaintTheRest();
    DrawIntoPicture();
    Bitmap bitmap = Gpu::Read(gDamage.All());
    bitmap.Unpremultiply();
    return bitmap;
}

}  // namespace quenrel
