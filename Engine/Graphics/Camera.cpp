#include "Engine/Graphics/Camera.h"

#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/WorldPainter.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

int gWidth = 1920, gHeight = 1080;
Rect gSafeArea{0, 0, 1920, 1080};
std::vector<Camera*> gActive;  // the oldest first

Mat4 ViewToClip(const Node& eye, Vec2 half) {
    return Mat4::Ortho(-half.x, half.x, -half.y, half.y, -1000, 1000) * eye.ToWorld().Inverse();
}

}  // namespace

int Screen::Width() { return gWidth; }
int Screen::Height() { return gHeight; }
Rect Screen::SafeArea() { return gSafeArea; }
float Screen::FittedHeight() { return std::min(Size().y, Size().x * 3 / 4); }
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

bool RenderTarget::IsDoubtful() const { return _surface && _surface->IsDoubtful(); }

Camera* Camera::Main() {
    for (auto camera = gActive.rbegin(); camera != gActive.rend(); ++camera) {
        if ((*camera)->isMain) return *camera;
    }
    return nullptr;
}

void Camera::OnEnabled() { gActive.push_back(this); }
void Camera::OnDisabled() { std::erase(gActive, this); }

float Camera::Aspect() const { return Screen::Size().x / Screen::FittedHeight(); }

Mat4 Camera::ToClip() const { return ViewToClip(GetNode(), Screen::Size() / 2 * WorldUnitsPerPixel()); }
Mat4 Camera::ToClip(float aspect) const { return ViewToClip(GetNode(), Vec2{aspect, 1} * orthographicSize); }

Vec3 Camera::ScreenToWorld(Vec2 pixel, float z) const {
    return {GetNode().WorldPoint((pixel - Screen::Size() / 2) * WorldUnitsPerPixel()).XY(), z};
}

Vec2 Camera::WorldToScreen(Vec3 world) const {
    return GetNode().LocalPoint(world).XY() / WorldUnitsPerPixel() + Screen::Size() / 2;
}

void Camera::Render(RenderTarget& target, bool isOnTop) const {
    if (target._surface) WorldPainter::Capture(*this, *target._surface, isOnTop);
}

}  // namespace quenrel
