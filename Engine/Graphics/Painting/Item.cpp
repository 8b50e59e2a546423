/*
 * Follows a renderer from frame to frame, reports which pixels have to be painted again, and draws
 * it. Update compares version counters with those it saw last; on a change it rebuilds the look,
 * one ink per submesh, and adds damage for the old and the new place, or only for the part of the
 * mesh that differs. Work and Draw read the look, bounds and mesh that Update stored, so Update
 * has to come before them. Draw sends plain ink straight to the target and gathers ink that must
 * stay even, so that many pictures share one change to the layer.
 */
#include "Engine/Graphics/Painting/Item.h"

#include <algorithm>

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// In unchanged frames. Each change after drying doubles the patience up to here: 48 becomes 96,
// then 128.
constexpr int kMostPatience = 128;

uint64_t OwnTextureVersion(const Renderer& renderer) {
    return renderer.OwnTexture() ? renderer.OwnTexture()->Version() : 0;
}

// The renderer's own colours and texture win over the material's. Submeshes beyond the last
// material share it: with two materials, submesh 5 takes number 1. Without a material the ink is
// unlit and white unless the renderer says otherwise.
Ink InkOf(const Renderer& renderer, const Mesh& mesh, size_t submesh) {
    const auto& materials = renderer.Materials();
    const Material* material = materials.empty() ? nullptr : materials[std::min(submesh, materials.size() - 1)].get();
    const Shader shader = material ? material->GetShader() : Shader::Unlit;
    const bool isUnlit = shader == Shader::Unlit;
    auto color = [&](std::string_view property, Color fallback) {
        if (const auto own = renderer.Properties().GetColor(property)) return *own;
        return material ? material->GetColor(property).value_or(fallback) : fallback;
    };
    // Goes to the material unchecked, so it may be called only for shaders other than Unlit, which
    // imply that there is one.
    auto number = [&](std::string_view property) { return material->GetFloat(property).value_or(0); };

    Ink ink;
    if (mesh.HasSmoothEdges()) ink.features |= Ink::kSmooth;
    ink.tint = color(isUnlit ? "_Color" : "_BaseColor", kWhite);
    std::shared_ptr<Texture> texture = renderer.OwnTexture();
    if (!texture && material) texture = material->GetTexture(isUnlit ? "_MainTex" : "_BaseMap");
    if (texture) {
        ink.features |= Ink::kTextured;
        ink.texture = Gpu::Use(*texture);
        // Part of the comparison of inks, so new contents under the same texture name still count
        // as another look.
        ink.textureVersion = texture->Version();
    } else if (const std::optional<Rgba8> only = mesh.OnlyColor()) {
        // Has to come before the shader's choices below: the tint then holds the mesh's alpha too,
        // which decides whether the ink must be even.
        ink.features |= Ink::kOneColor;
        ink.tint = ink.tint * only->ToColor();
    }
    if (material) ink.tiling = material->Tiling();

    if (shader == Shader::Ink) {
        ink.isEven = !mesh.IsOpaque() || ink.tint.a < 1;
    } else if (shader == Shader::Paint) {
        ink.isEven = true;
        const std::shared_ptr<Texture> own = material->GetTexture("_GrainMap");
        const Texture& grain = own ? *own : *Texture::White();
        ink.drying = {.grain = Gpu::Use(grain),
                      .grainVersion = grain.Version(),
                      .grainSize = std::max(number("_GrainSize"), 1e-3f),
                      .tooth = number("_Tooth"),
                      .granulation = number("_Granulation"),
                      .opacity = number("_Opacity"),
                      .shore = number("_Shore")};
    } else if (shader == Shader::Stamp && texture) {
        ink.features |= Ink::kVisibility;
        ink.number = number("_TextureVisibility");
    } else if (shader == Shader::Neon) {
        ink.features |= Ink::kNeon;
        ink.emission = color("_EmissionColor", kClear);
    } else if (shader == Shader::Ants) {
        ink.features |= Ink::kAnts;
        // The lower limit keeps the divisions finite. With a length of 2 and a phase of 5, the
        // dashes start at fmod(2.5, 1) = 0.5 of a period.
        const float length = std::max(number("_DashLength"), 1e-3f);
        ink.tiling = ink.tiling / length;
        ink.number = static_cast<float>(std::fmod(number("_Phase") / length, 1.0f));
    }
    return ink;
}

// Of all triangles, also where they lie on each other.
float InkArea(const Mesh& mesh) {
    double area = 0;
    for (int submesh = 0; submesh < mesh.SubmeshCount(); ++submesh) {
        const std::span<const uint32_t> indices = mesh.Indices(submesh);
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            const auto corner = [&](size_t k) { return mesh.Vertices()[indices[i + k]].position.XY(); };
            area += std::abs(Cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
        }
    }
    return static_cast<float>(area);
}

// Takes the see-through out of ink that has it from its tint alone, and gives what there was of it.
float MakeSolid(Ink& ink) {
    // Even ink with a tint alpha of 0.4 becomes solid, needs no layer any more, and 0.4 is
    // returned. Drying ink keeps both its alpha and its layer.
    if (!ink.isEven || ink.drying) return 1;
    ink.isEven = false;
    return std::exchange(ink.tint.a, 1);
}

}  // namespace

bool Item::HasChanged(bool isSeen) const {
    return _look.isSeen != isSeen || _lookVersion != _renderer.LookVersion() ||
           _poseVersion != _renderer.GetNode().PoseVersion() || _textureVersion != OwnTextureVersion(_renderer) ||
           _meshVersion != MeshVersion();
}

// Without what the nodes above add, so Update can tell a node that is carried along from one that
// moves itself.
Item::Pose Item::OwnPose() const {
    const Node& node = _renderer.GetNode();
    return {node.LocalPosition(), node.LocalRotation(), node.LocalScale()};
}

void Item::Update(const View& view, uint32_t layers, Damage& damage) {
    const bool isSeen = _renderer.IsVisible() && layers >> _renderer.GetNode().RenderLayer() & 1;
    // Asked in every frame: a sharper picture may have come for a sprite.
    _mesh = isSeen ? _renderer.GetMesh(view.PixelsPerUnit()) : nullptr;
    if (!HasChanged(isSeen)) {
        if (_view != view) _pixels = view.ToPixels(_world);
        _view = view;
        ++_firm;
        // Equality, not "at least", so this happens once per rest while the count goes on.
        if (++_still == _patience) {
            _wet = WetMesh();  // the memory too
            _hasMoved = false;
        }
        return;
    }

    const bool isRestless = _lookId != 0 && !IsDry();
    const bool hasNewMesh = _meshVersion != MeshVersion();
    // What had dried and changes once more will probably do so again.
    if (_lookId != 0 && IsDry()) _patience = std::min(2 * _patience, kMostPatience);
    if (moving) _patience = kMostPatience;  // it only rests
    _still = 0;
    static uint64_t looks = 0;
    _lookId = ++looks;
    // Only the pose from above has changed: the ink stays firm and keeps its id. This has to be
    // asked before the versions below are overwritten, or nothing would ever seem to differ.
    if (_look.isSeen == isSeen && _lookVersion == _renderer.LookVersion() &&
        _textureVersion == OwnTextureVersion(_renderer) && !hasNewMesh && _ownPose == OwnPose()) {
        ++_firm;
        _hasMoved = true;
    } else {
        _firm = 0;
        _inkId = _lookId;
    }
    _lookVersion = _renderer.LookVersion();
    _poseVersion = _renderer.GetNode().PoseVersion();
    _ownPose = OwnPose();
    _textureVersion = OwnTextureVersion(_renderer);
    _meshVersion = MeshVersion();

    // Reuses the memory of the inks. Afterwards _look holds the look before last, so its fields
    // must be set anew before they are compared.
    std::swap(_look, _lastLook);
    _look.isSeen = isSeen && _mesh;
    _look.toWorld = _renderer.ToWorld();
    _look.place = _renderer.GetPlace();
    _look.inks.clear();
    _indexCount = 0;
    for (int i = 0; _look.isSeen && i < _mesh->SubmeshCount(); ++i) {
        _look.inks.push_back(InkOf(_renderer, *_mesh, static_cast<size_t>(i)));
        _indexCount += _mesh->Indices(i).size();
    }
    _look.opacity = _look.inks.size() == 1 && _mesh->IsOpaque() ? MakeSolid(_look.inks[0]) : 1;
    // What grows is measured anew now and then.
    if (_firm == 0 && (!isRestless || _indexCount > 2 * _measured || 2 * _indexCount < _measured)) _measured = 0;

    // Kept before _pixels is overwritten: the old place has to be painted again as well, or the
    // item would leave a trace there.
    const Rect before = _pixels;
    _world = _look.isSeen ? _renderer.WorldBounds() : Bounds{};
    _pixels = view.ToPixels(_world);
    _view = view;
    const bool isSameLook = _look == _lastLook;
    if (isSameLook && !hasNewMesh) return;  // as a line that stays where it is while its node moves
    // Only under the same look can the damage shrink to what differs in the mesh, and only if
    // there is an earlier copy to compare with.
    const bool isComparable = isSameLook && !_wet.IsEmpty();
    if (!isComparable) {
        _wet.Clear();
        damage.Add(before);
        damage.Add(_pixels);
    }
    // What moves or fades and keeps its mesh would be copied in every frame, and never compared.
    if (isComparable || (isRestless && hasNewMesh && !_look.inks.empty())) {
        const bool isTextured = std::ranges::any_of(
            _look.inks, [](const Ink& ink) { return ink.features & (Ink::kTextured | Ink::kAnts); });
        const Bounds part = _wet.Follow(*_mesh, isTextured, _look.toWorld, view);
        if (!part.IsEmpty()) damage.Add(view.ToPixels(part.Transformed(_look.toWorld)));
    }
}

float Item::Work(const View& view, const Rect& part) const {
    constexpr float kTriangle = 60;              // to set one up
    constexpr float kSheet = 2, kDrying = 7.5f;  // for each pixel of the box around it
    constexpr float kLayer = 5e4f;               // to change to one and back
    const Rect box = view.ToPixels(_world);
    const float seen = Area(box.Intersection(part));
    // Also keeps the division by the box's area below from being one by zero.
    if (!(seen > 0)) return 0;
    // Zero means that the area is out of date. Measuring walks over all triangles, so a restless
    // mesh measured at 3000 indices is measured again only above 6000 or below 1500.
    if (_measured == 0) {
        _measured = _indexCount;
        _areaOfAnIndex = InkArea(*_mesh) / static_cast<float>(std::max<size_t>(_indexCount, 1));
    }
    const auto indices = static_cast<float>(_indexCount);
    const Mat4 toClip = view.toClip * _look.toWorld;
    // Pixels for one square unit of the mesh. Clip space is 2 wide and 2 high, hence the 4: at 800
    // by 600, a unit that becomes 0.01 each way covers 0.0001 * 480000 / 4 = 12 pixels.
    const float pixels = std::abs(Cross(toClip.Direction({1, 0}).XY(), toClip.Direction({0, 1}).XY())) *
                         static_cast<float>(view.width) * static_cast<float>(view.height) / 4;
    // Takes the ink as spread evenly over the box: 300 indices of 10 pixels each cost 300 * (10 +
    // 20) = 9000, and half of that if half the box is seen.
    float work = indices * (_areaOfAnIndex * pixels + kTriangle / 3) * seen / Area(box);
    for (const Ink& ink : _look.inks) {
        if (ink.isEven) work += kLayer + (ink.drying ? kDrying : kSheet) * seen;
    }
    return work;
}

// The device changes to a layer and back at a cost. So neighbours share one: a place on it where they lie apart, and
// else each its own.
void Item::Draw(std::span<const Item* const> items, const View& view, const Rect& part) {
    constexpr size_t kMostTogether = 256;       // each is compared with all others
    thread_local std::vector<Layered> layered;  // still to be drawn
    const auto drawLayered = [&] {
        if (!layered.empty()) DrawLayered(layered, view);
        layered.clear();
        // Drawing the layered ones leaves the clip on the last of them.
        Gpu::ClipTo(part);
    };
    Gpu::ClipTo(part);
    const int places = Gpu::CountOnLayer();
    for (const Item* item : items) {
        const Rect seen = Whole(view.ToPixels(item->_world)).Intersection(part);
        if (!(seen.width > 0 && seen.height > 0)) continue;
        const std::vector<Ink>& inks = item->_look.inks;
        if (std::ranges::none_of(inks, &Ink::isEven)) {
            // What waits lies beneath this item, so it must be drawn first where they overlap.
            // Where they lie apart the order doesn't show, and it can go on waiting.
            if (std::ranges::any_of(layered, [&](const Layered& l) { return l.part.Overlaps(seen); })) drawLayered();
            for (size_t i = 0; i < inks.size(); ++i) item->DrawInk(i, view, part);
            continue;
        }
        // One even ink sends all inks of the item through the layer, which keeps their order. They
        // cover the same pixels, so each gets a place of its own.
        for (size_t i = 0; i < inks.size(); ++i) {
            int place = 0;
            const auto isTaken = [&](const Layered& l) { return l.place == place && l.part.Overlaps(seen); };
            while (place < places && std::ranges::any_of(layered, isTaken)) ++place;
            // No free place, or too many to compare: what waits is drawn, and the sheet can be
            // filled from the start again.
            if (place == places || layered.size() == kMostTogether) {
                drawLayered();
                place = 0;
            }
            layered.push_back({item, i, seen, place});
        }
    }
    drawLayered();
}

void Item::DrawLayered(std::span<const Layered> layered, const View& view) {
    Gpu::BeginLayer();
    for (const auto& [item, ink, part, place] : layered) {
        Gpu::GoToOnLayer(place);
        // Clipped before it is cleared, so that neighbours at the same place keep their pictures.
        Gpu::ClipTo(part);
        Gpu::Clear(kClear);
        item->DrawInk(ink, view, part);
    }
    const GLuint sheet = Gpu::LeaveLayer();
    // In the order they were gathered, whatever their places, so later items still cover earlier
    // ones.
    for (const auto& [item, ink, part, place] : layered) {
        const Mat4 placement = Gpu::PlacementFromLayer(place);
        Gpu::ClipTo(part);
        const auto& drying = item->_look.inks[ink].drying;
        drying ? Dry(sheet, placement, *drying, view.toClip * item->_look.toWorld)
               : Gpu::DrawPicture(sheet, placement, true);
    }
}

void Item::DrawInk(size_t number, const View& view, const Rect& part) const {
    thread_local std::vector<IndexRange> ranges;
    const int submesh = static_cast<int>(number);
    // If the mesh has changed since Update, the ranges would belong to its older state, so the
    // whole submesh is drawn.
    if (MeshVersion() != _meshVersion || !_wet.FindWithin(number, view, part, ranges)) {
        ranges = {{0, _mesh->Indices(submesh).size()}};
    }
    Gpu::Draw(*_mesh, submesh, ranges, view.toClip * _look.toWorld, _look.inks[number]);
}

}  // namespace quenrel
