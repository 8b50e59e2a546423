/*
 * Keeps neighbours below one node as a single picture, and moves that picture when the node moves.
 * Update compares their ink numbers and the sharpness with the sheet, and prepares another over as
 * many frames as the spare work demands; Paint adds the node's motion since the sheet was begun.
 * IsReady has to hold before Paint, which needs a surface, and the items mustn't be empty, as the
 * pose is that of the first one's parent.
 */
#include "Engine/Graphics/Painting/MovingPicture.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// For a sheet made at 100 pixels to a unit, a new one is prepared above 125, but the old one is
// still shown up to 250.
constexpr float kBlurred = 1.25f, kTooBlurred = 2.5f;

// The same camera, but all of the picture is filled by this part of the world.
View Framing(const View& view, const Bounds& content) {
    const Bounds clip = content.Transformed(view.toClip);
    const Vec3 middle = clip.Center();
    // A pixel more on every side, for smooth edges.
    const auto pixels = [](float size, int of) {
        // Clip space is 2 wide, hence the half: a size of 0.5 in a view of 800 pixels gives 200,
        // and 204 with the margin. It is never larger than the view, however close the camera is.
        return std::clamp(static_cast<int>(std::ceil(size * static_cast<float>(of) / 2)) + 4, 1, of);
    };
    const int width = pixels(clip.Size().x, view.width), height = pixels(clip.Size().y, view.height);
    const float marginX = 1 + 4 / static_cast<float>(width), marginY = 1 + 4 / static_cast<float>(height);
    // The lower limit keeps flat content from dividing by zero.
    const Vec3 scale{2 / std::max(clip.Size().x * marginX, 1e-6f), 2 / std::max(clip.Size().y * marginY, 1e-6f), 1};
    return {Mat4::Pose({}, {}, scale) * Mat4::Pose({-middle.x, -middle.y, 0}, {}, {1, 1, 1}) * view.toClip, width,
            height};
}

}  // namespace

const Mat4& MovingPicture::Pose() const { return items[0]->Who().GetNode().Parent()->ToWorld(); }

Vec2 MovingPicture::SharpnessIn(const View& view) const {
    return Vec2{Pose().Direction({1, 0}).Length(), Pose().Direction({0, 1}).Length()} * view.PixelsPerUnit();
}

// It is stretched by no more than this.
bool MovingPicture::Shows(const Sheet& sheet, const View& view, float blur) const {
    const Vec2 sharpness = SharpnessIn(view);
    // Ink numbers stay the same while the node above moves, which look numbers wouldn't.
    return sheet.surface && std::ranges::equal(sheet.inks, items, {}, {}, &Item::InkId) &&
           sharpness.x <= blur * sheet.sharpness.x && sharpness.y <= blur * sheet.sharpness.y;
}

bool MovingPicture::IsReady(const View& view) const { return Shows(_sheet, view, kTooBlurred); }

void MovingPicture::BeginNext(const View& view, bool halfFloat) {
    Bounds content;
    for (const Item* item : items) content.Add(item->World());
    const View framing = Framing(view, content);
    _next = {std::make_unique<Surface>(framing.width, framing.height, halfFloat),
             framing,
             SharpnessIn(view),
             content,
             Pose().Inverse(),
             {}};
    for (const Item* item : items) _next.inks.push_back(item->InkId());
    _strips = {{framing.All()}, {}, 0};
}

void MovingPicture::Update(const View& view, bool halfFloat, float& spareWork) {
    const auto isSharp = [&](const Sheet& sheet) {
        return Shows(sheet, view, kBlurred) && sheet.surface->IsHalfFloat() == halfFloat &&
               !sheet.surface->IsDoubtful();
    };
    if (isSharp(_sheet) || spareWork <= 0) return;
    // The strips of one sheet may be drawn in different frames. Each is drawn with the node's
    // motion since BeginNext taken back, so that they fit together.
    if (!isSharp(_next)) BeginNext(view, halfFloat);
    // As seen from the node, which may have moved on since.
    const View now{_next.view.toClip * (Pose() * _next.fromPose).Inverse(), _next.view.width, _next.view.height};
    Gpu::DrawInto(*_next.surface);
    if (DrawStrips(items, now, _strips, false, spareWork)) _sheet = std::exchange(_next, {});
}

void MovingPicture::Paint(const View& view, const Rect& part) const {
    const Mat4 motion = Pose() * _sheet.fromPose;
    const Rect seen = Whole(view.ToPixels(_sheet.content.Transformed(motion))).Intersection(part);
    if (!(seen.width > 0 && seen.height > 0)) return;
    Gpu::ClipTo(seen);
    // Read from the right: from the sheet's clip space to the world as it was, along with the
    // node, and into the present view.
    Gpu::DrawPicture(_sheet.surface->Texture(), view.toClip * motion * _sheet.view.toClip.Inverse());
    Gpu::ClipTo(part);
}

}  // namespace quenrel
