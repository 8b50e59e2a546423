/*
 * What graphics share: each gets a rectangle, and a dropped mesh is stale, hence filled again
 * later.
 */
#include "Engine/UI/Graphic.h"

#include "Engine/UI/Passes/UiTree.h"

namespace quenrel {

void Graphic::OnCreated() { Rectangle::Ensure(GetNode()); }

void Graphic::DropMesh() {
    _mesh.Clear();
    _stale = true;
}

Color Graphic::Tint() const { return _disabled ? _color.WithAlpha(_color.a * kDisabledPicture) : _color; }

}  // namespace quenrel
