/*
 * Draws a picture, or a plain shape when there is no sprite, whole or filled in part. PictureArea
 * works out where the untrimmed picture would lie, so that the part to be seen fits the node's
 * area; Fill then cuts position and texture by the same shares. Fill must store the pixel scale
 * before it calls LookNow, which asks the sprite for a view by its size in pixels. While a
 * sprite's view has no texture, nothing is drawn.
 */
#include "Engine/UI/Graphic.h"

namespace quenrel {

namespace {

Rect Part(const Rect& whole, const Rect& share) {
    return {whole.x + share.x * whole.width, whole.y + share.y * whole.height, share.width * whole.width,
            share.height * whole.height};
}

// What is left of a picture that is swept clockwise from the top: a fan around its middle.
void AddRadial(UiMesh& mesh, const Rect& rect, const Rect& uv, float amount) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    const auto add = [&](Vec2 at) {  // -1..1 on both axes
        const Vec2 share = (at + Vec2{1, 1}) * 0.5f;
        mesh.vertices.push_back(
            {Part(rect, {share.x, share.y, 0, 0}).Min(), Part(uv, {share.x, share.y, 0, 0}).Min(), {}, {}});
    };
    const auto onEdge = [](float turn) {
        const Vec2 way{std::sin(turn * 2 * kPi), std::cos(turn * 2 * kPi)};
        // Dividing by the larger part moves the direction from the circle out to the square's
        // edge: a turn of 0.125 gives (1, 1), the upper right corner.
        return way / std::max(std::abs(way.x), std::abs(way.y));
    };
    add({0, 0});
    add({0, 1});
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
        // The corners passed so far: an amount of 0.5 takes two, then ends at (0, -1), which makes
        // five vertices and three triangles.
        if (corner < amount) add(onEdge(corner));
    }
    add(onEdge(amount));
    for (uint32_t i = first + 2; i < mesh.vertices.size(); ++i) {
        for (const uint32_t index : {first, i - 1, i}) mesh.indices.push_back(index);
    }
}

}  // namespace

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (sprite == _sprite) return;
    _sprite = std::move(sprite);
    Changed();
}

void Image::SetFillAmount(float amount) {
    amount = Clamp01(amount);
    if (amount == _fillAmount) return;
    _fillAmount = amount;
    Changed();
}

Vec2 Image::PreferredSize(float) const { return _sprite ? _sprite->Size() : Vec2{}; }

// Of the whole picture, 0..1; empty while that isn't known.
Rect Image::SeenPart() const { return trimmed && _sprite ? _sprite->VisiblePart() : Rect{0, 0, 1, 1}; }

// Where the whole picture would be.
Rect Image::PictureArea() const {
    const Rect area = Area();
    if (!_sprite || area.width <= 0 || area.height <= 0) return area;
    const Rect part = SeenPart();
    const Vec2 seen = _sprite->Size() * part.Size(), pivot = trimmed ? Vec2{0.5f, 0.5f} : _sprite->Pivot();
    Vec2 scale{area.width / seen.x, area.height / seen.y};
    if (keepAspect) scale.x = scale.y = std::min(scale.x, scale.y);
    const Vec2 size = _sprite->Size() * scale;
    // The seen part is placed by the pivot, then the hidden margin is taken off. A 100 by 50
    // sprite seen from 0.25 to 0.75 across, in an area of 100 by 200 with its aspect kept, is
    // scaled by 2 and starts at (-50, 50) from the area's corner; its seen part covers 0 to 100.
    const Vec2 corner = area.Min() + (area.Size() - seen * scale) * pivot - part.Min() * size;
    return {corner.x, corner.y, size.x, size.y};
}

Image::Look Image::LookNow() const {
    Look look{fillKind, keepAspect, trimmed, radius, thickness, {}};
    // A seen part that isn't known yet has no width, and PictureArea would divide by it.
    if (_sprite && SeenPart().width > 0) {
        look.view = _sprite->At(UiMesh::OnPixels(PictureArea(), _pixelsPerUnit).Size() * _pixelsPerUnit);
    }
    return look;
}

void Image::Fill(UiMesh& mesh, float pixelsPerUnit) {
    _pixelsPerUnit = pixelsPerUnit;
    _filled = LookNow();
    const Sprite::View& view = _filled.view;
    if (_sprite && !view.texture) return;  // not there yet
    mesh.texture = view.texture;
    Rect uv = view.uv;
    // Mirrored by running backwards: 0.2 with width 0.5 becomes 0.7 with width -0.5.
    if (followsReading && Rectangle::IsMirrored()) uv = {uv.x + uv.width, uv.y, -uv.width, uv.height};
    const Rect whole = UiMesh::OnPixels(PictureArea(), pixelsPerUnit);
    Rect shown = SeenPart();
    if (fillKind == FillKind::Horizontal) shown.width *= _fillAmount;
    if (fillKind == FillKind::Vertical) shown.height *= _fillAmount;
    // Only All ignores the amount; the other kinds draw nothing at 0.
    if (_fillAmount <= 0 && fillKind != FillKind::All) return;

    if (fillKind == FillKind::Ring) {
        mesh.AddArc(whole.Center(), (std::min(whole.width, whole.height) - thickness) / 2, thickness, _fillAmount);
    } else if (fillKind == FillKind::Radial && _fillAmount < 1) {
        AddRadial(mesh, whole, uv, _fillAmount);
    } else if (radius != 0) {
        const float round = radius < 0    ? std::min(whole.width, whole.height) / 2
                            : radius <= 1 ? radius * whole.height
                                          : radius;
        mesh.AddRounded(Part(whole, shown), {round}, kWhite, Part(uv, shown));
    } else {
        mesh.AddQuad(Part(whole, shown), Part(uv, shown));
    }
}

}  // namespace quenrel
