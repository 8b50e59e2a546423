/*
 * Draws a cutout as part of an avatar: finds the avatar's box in the image's area, puts the cutout
 * at its place there, and adds a quad for the paint in the layer's colour and one for the drawing
 * above it. Fill keeps the scale, view and colour it used, and LooksDifferent compares them with
 * the present ones to tell when to fill again. The preview found among the ancestors says whether
 * it is a portrait and when pictures may appear. Other sprites are left to Image.
 */
#include "Game/Avatar/Layers/AvatarLayerImage.h"

#include <numeric>

#include "Engine/Graphics/Cutout.h"
#include "Engine/Scene/Node.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

namespace {

// In the units of the parts' files, y down.
constexpr float kBoxSide = 1000;
// With the side below, a portrait shows 180 to 820 across and 20 to 660 down.
constexpr Vec2 kPortraitCenter{500, 340};
constexpr float kPortraitSide = 640;

constexpr int kCirclePoints = 64;

// What is left of a convex shape where `inside` isn't negative.
template <class Inside>
std::vector<Vec2> Cut(const std::vector<Vec2>& shape, Inside inside) {
    std::vector<Vec2> left;
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 from = shape[i], to = shape[(i + 1) % shape.size()];
        const float a = inside(from), b = inside(to);
        if (a >= 0) left.push_back(from);
        // The edge crosses the border here. With a = 3 and b = -1 the new point lies 3/4 of the
        // way along. The signs differ, so a - b is never 0.
        if ((a >= 0) != (b >= 0)) left.push_back(from + (to - from) * (a / (a - b)));
    }
    return left;
}

// Like UiMesh::AddQuad, but only what lies within the circle.
void AddQuadInCircle(UiMesh& mesh, const Rect& rect, const Rect& uv, Color color, Vec2 center, float radius) {
    std::vector<Vec2> shape;
    for (int i = 0; i < kCirclePoints; ++i) {
        const float angle = 2 * kPi * static_cast<float>(i) / kCirclePoints;
        shape.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    // Four cuts, one for each side of the rectangle. What remains of the circle is still convex,
    // which the fan of triangles below needs.
    shape = Cut(shape, [&](Vec2 p) { return p.x - rect.Min().x; });
    shape = Cut(shape, [&](Vec2 p) { return p.y - rect.Min().y; });
    shape = Cut(shape, [&](Vec2 p) { return rect.Max().x - p.x; });
    shape = Cut(shape, [&](Vec2 p) { return rect.Max().y - p.y; });
    if (shape.size() < 3) return;

    const auto add = [&](Vec2 p, Rim rim) {
        // A corner takes its share of the picture from where it lies in the whole rectangle, so
        // cutting doesn't stretch the picture.
        const Vec2 share{(p.x - rect.x) / rect.width, (p.y - rect.y) / rect.height};
        mesh.vertices.push_back({p, uv.Min() + share * uv.Size(), Rgba8::From(color), rim});
    };
    const auto first = static_cast<uint32_t>(mesh.vertices.size()), count = static_cast<uint32_t>(shape.size());
    // The mean of the corners lies inside a convex shape, so it can be the hub of the fan.
    add(std::accumulate(shape.begin(), shape.end(), Vec2{}) / static_cast<float>(count), {});
    for (uint32_t i = 0; i < count; ++i) {
        // Only the circle's edge is smoothed: at its own edges a picture is clear anyway.
        const Vec2 out = (shape[i] - center) / radius;
        // Points on the circle have a squared length of 1, and even the middle of a side between
        // two of the 64 points has about 0.998, so a corner cut there still counts as the circle's
        // edge.
        add(shape[i], out.x * out.x + out.y * out.y > 0.99f ? Rim::Out(out) : Rim{});
        mesh.indices.insert(mesh.indices.end(), {first, first + 1 + i, first + 1 + (i + 1) % count});
    }
}

}  // namespace

void AvatarLayerImage::OnCreated() {
    Image::OnCreated();
    // The nearest preview above wins. Without one the image is no portrait, has a scale of 1 and
    // waits for nobody.
    for (Node* node = GetNode().Parent(); node && !_preview; node = node->Parent()) {
        _preview = node->Get<AvatarLayeredPreviewView>();
    }
}

const Cutout* AvatarLayerImage::AsCutout() const { return dynamic_cast<const Cutout*>(GetSprite().get()); }

bool AvatarLayerImage::IsPortrait() const { return _preview && _preview->portrait; }

Rect AvatarLayerImage::Box() const {
    const Rect area = Area();
    const float scale = std::min(area.width, area.height) / (IsPortrait() ? kPortraitSide : kBoxSide);
    const Vec2 middle = IsPortrait() ? kPortraitCenter : Vec2{kBoxSide / 2, kBoxSide / 2};
    // The files count y downwards and the screen upwards, hence kBoxSide - y. For a portrait in an
    // area of 320 by 320 at 0, 0 the scale is 0.5 and the box starts at -90, -170 with a side of
    // 500, reaching beyond the area.
    const Vec2 corner = area.Center() - Vec2{middle.x, kBoxSide - middle.y} * scale;
    return {corner.x, corner.y, kBoxSide * scale, kBoxSide * scale};
}

Vec2 AvatarLayerImage::PixelsOf(const Cutout& cutout, float pixelsPerUnit) const {
    return cutout.Size() * (Box().width / kBoxSide * pixelsPerUnit * (_preview ? _preview->PreviewScale() : 1));
}

bool AvatarLayerImage::AskFor(const Sprite* sprite, float pixelsPerUnit) const {
    const auto* cutout = dynamic_cast<const Cutout*>(sprite);
    // A broken cutout counts as done, or the whole avatar would wait for it forever.
    return !cutout || cutout->IsBroken() || cutout->At(PixelsOf(*cutout, pixelsPerUnit)).texture;
}

// Once the avatar is there, a new part doesn't wait for a worker: the child would be bald until then.
Sprite::View AvatarLayerImage::ViewOf(const Cutout& cutout) const {
    // An empty view makes Fill draw nothing, so the layers stay hidden until the preview lets them
    // appear together.
    if (_preview && !_preview->HasArrived(_canvasScale)) return {};
    return cutout.Now(PixelsOf(cutout, _canvasScale));
}

bool AvatarLayerImage::LooksDifferent() const {
    const Cutout* cutout = AsCutout();
    // An arriving picture changes the view from empty to filled, and that alone brings about a new
    // Fill.
    return cutout ? ViewOf(*cutout) != _filledView || _color != _filledColor : Image::LooksDifferent();
}

// The tint would colour the drawing as well, so a cutout passes on only the alpha; Fill gives the
// colour to the paint alone.
Color AvatarLayerImage::Tint() const { return AsCutout() ? kWhite.WithAlpha(Image::Tint().a) : Image::Tint(); }

void AvatarLayerImage::Fill(UiMesh& mesh, float pixelsPerUnit) {
    const Cutout* cutout = AsCutout();
    if (!cutout) return Image::Fill(mesh, pixelsPerUnit);
    // Must come before ViewOf, which reads it.
    _canvasScale = pixelsPerUnit;
    _filledView = ViewOf(*cutout);
    _filledColor = _color;
    if (!_filledView.texture) return;

    const Rect box = Box(), place = cutout->Place();
    const float scale = box.width / kBoxSide;
    // Flips y again: in a box of 500 at 0, a place from 200 to 300 down runs from 350 to 400 up.
    const Rect rect{box.x + place.x * scale, box.Max().y - place.Max().y * scale, place.width * scale,
                    place.height * scale};
    const auto add = [&](const Rect& uv, Color color) {
        if (IsPortrait()) {
            // The radius is half the shorter side of the area, as 640 units fill that side in a
            // portrait.
            AddQuadInCircle(mesh, rect, uv, color, Area().Center(), kPortraitSide / 2 * scale);
        } else {
            mesh.AddQuad(rect, uv, color);
        }
    };
    mesh.texture = _filledView.texture;
    // Paint goes first, to lie under the lines. It is opaque here because the alpha already comes
    // with the tint.
    if (cutout->HasPaint()) add(Cutout::PaintOf(_filledView), _color.WithAlpha(1));
    add(_filledView.uv, kWhite);
}

}  // namespace quenrel
