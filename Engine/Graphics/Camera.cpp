#include "Engine/Graphics/Camera.h"

#include "Engine/Graphics/Gpu.h"
#include "Engine/Graphics/WorldPainter.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

int gWidth = 1920, gHeight = 1080;
Rect gSafeArea{0, 0, 1920, 1080};
std::vector<Camera*> gActive;  // the oldest first

}  // namespace

int Screen::Width() { return gWidth; }
int Screen::Height() { return gHeight; }
Rect Screen::SafeArea() { return gSafeArea; }
void Screen::Set(int width, int height, Rect safeArea) {
    gWidth = std::max(width, 1);
    gHeight = std::max(height, 1);
    gSafeArea = safeArea;
}

RenderTarget::RenderTarget(int width, int height) : _width(width), _height(height) {
    if (Gpu::IsRunning()) _surface = std::make_unique<Surface>(width, height);
}
RenderTarget::~RenderTarget() = default;

Bitmap RenderTarget::Read() const {
    if (!_surface) return Bitmap(_width, _height);
    Gpu::DrawInto(*_surface);
    Bitmap bitmap = Gpu::Read({0, 0, static_cast<float>(_width), static_cast<float>(_height)});
    bitmap.Unpremultiply();
    return bitmap;
}

Camera* Camera::Main() {
    for (auto camera = gActive.rbegin(); camera != gActive.rend(); ++camera) {
        if ((*camera)->isMain) return *camera;
    }
    return nullptr;
}

void Camera::OnEnabled() { gActive.push_back(this); }
void Camera::OnDisabled() { std::erase(gActive, this); }

float Camera::Aspect() const { return static_cast<float>(gWidth) / static_cast<float>(gHeight); }

Mat4 Camera::ToClip(float aspect) const {
    const float half = orthographicSize;
    return Mat4::Ortho(-half * aspect, half * aspect, -half, half, -1000, 1000) * GetNode().ToWorld().Inverse();
}

Vec3 Camera::ScreenToWorld(Vec2 pixel, float z) const {
    const Vec2 view = pixel * Vec2{2 / static_cast<float>(gWidth), 2 / static_cast<float>(gHeight)} - Vec2{1, 1};
    const Vec3 world = GetNode().WorldPoint({view.x * orthographicSize * Aspect(), view.y * orthographicSize});
    return {world.x, world.y, z};
}

Vec2 Camera::WorldToScreen(Vec3 world) const {
    const Vec3 local = GetNode().LocalPoint(world);
    const Vec2 view{local.x / (orthographicSize * Aspect()), local.y / orthographicSize};
    return (view + Vec2{1, 1}) * Vec2{static_cast<float>(gWidth) / 2, static_cast<float>(gHeight) / 2};
}

void Camera::Render(RenderTarget& target) const {
    if (target._surface) WorldPainter::Capture(*this, *target._surface);
}

}  // namespace quenrel
