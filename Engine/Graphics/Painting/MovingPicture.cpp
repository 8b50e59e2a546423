#include "Engine/Graphics/Painting/MovingPicture.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr float kTooBlurred = 1.25f;

// The same camera, but all of the picture is filled by this part of the world.
View Framing(const View& view, const Bounds& content) {
    const Bounds clip = content.Transformed(view.toClip);
    const Vec3 middle = clip.Center();
    // A pixel more on every side, for smooth edges.
    const auto pixels = [](float size, int of) {
        return std::clamp(static_cast<int>(std::ceil(size * static_cast<float>(of) / 2)) + 4, 1, of);
    };
    const int width = pixels(clip.Size().x, view.width), height = pixels(clip.Size().y, view.height);
    const float marginX = 1 + 4 / static_cast<float>(width), marginY = 1 + 4 / static_cast<float>(height);
    const Vec3 scale{2 / std::max(clip.Size().x * marginX, 1e-6f), 2 / std::max(clip.Size().y * marginY, 1e-6f), 1};
    return {Mat4::Pose({}, {}, scale) * Mat4::Pose({-middle.x, -middle.y, 0}, {}, {1, 1, 1}) * view.toClip, width,
            height};
}

}  // namespace

const Mat4& MovingPicture::Pose() const { return items[0]->Who().GetNode().Parent()->ToWorld(); }

Vec2 MovingPicture::SharpnessIn(const View& view) const {
    return Vec2{Pose().Direction({1, 0}).Length(), Pose().Direction({0, 1}).Length()} * view.PixelsPerUnit();
}

bool MovingPicture::IsOf(const View& view, bool halfFloat) const {
    const Vec2 sharpness = SharpnessIn(view);
    return _surface && _surface->IsHalfFloat() == halfFloat && std::ranges::equal(_inks, items, {}, {}, &Item::InkId) &&
           sharpness.x <= kTooBlurred * _sharpness.x && sharpness.y <= kTooBlurred * _sharpness.y;
}

void MovingPicture::Begin(const View& view, bool halfFloat) {
    _inks.clear();
    _content = {};
    for (const Item* item : items) {
        _inks.push_back(item->InkId());
        _content.Add(item->Who().WorldBounds());
    }
    _drawn = 0;
    _sharpness = SharpnessIn(view);
    _fromPose = Pose().Inverse();
    _view = Framing(view, _content);
    _surface = std::make_unique<Surface>(_view.width, _view.height, halfFloat);
    Gpu::DrawInto(*_surface);
    Gpu::Clear(kClear);
}

bool MovingPicture::Update(const View& view, bool halfFloat, bool mayWait, float& spareWork) {
    if (!IsOf(view, halfFloat)) Begin(view, halfFloat);
    if (_drawn == items.size()) return true;
    // As seen from the node, which may have moved on since.
    const View now{_view.toClip * (Pose() * _fromPose).Inverse(), _view.width, _view.height};
    const Rect all{0, 0, static_cast<float>(now.width), static_cast<float>(now.height)};
    Gpu::DrawInto(*_surface);
    for (; _drawn < items.size() && (!mayWait || spareWork > 0); ++_drawn) {
        // One that waits is still where it was: so another one is drawn, that is where the node is now.
        Item item(items[_drawn]->Who());
        Damage ignored;
        item.Update(now, ~0u, ignored);
        item.Draw(now, all);
        spareWork -= item.Work(view);
    }
    return _drawn == items.size();
}

void MovingPicture::Paint(const View& view, const Rect& part) const {
    const Mat4 motion = Pose() * _fromPose;
    const Rect seen = Whole(view.ToPixels(_content.Transformed(motion))).Intersection(part);
    if (!(seen.width > 0 && seen.height > 0)) return;
    Gpu::ClipTo(seen);
    Gpu::DrawPicture(_surface->Texture(), view.toClip * motion * _view.toClip.Inverse());
    Gpu::ClipTo(part);
}

}  // namespace quenrel
