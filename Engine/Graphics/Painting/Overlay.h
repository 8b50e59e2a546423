// What lies over the world: the UI, in pixels of the screen, the origin at the bottom left.
//
//   Overlay::Begin();
//   Overlay::SetClip(viewport);
//   Overlay::Draw(texture, mesh.vertices, mesh.indices, node.ToWorld(), tint);
//
// Everything that can be seen is handed over, back to front; a frame without a Begin shows the same again. It is
// compared with what was handed over last, and only where the two differ the screen is drawn anew: nobody above has to
// know what changed. The drawing itself comes later in the frame, in Graphics::Paint.
#pragma once

#include <memory>
#include <span>

#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Texture.h"

namespace quenrel {

struct Overlay {
    static void Begin();
    // Nothing shows outside this rectangle from here on; the whole screen without a word.
    static void SetClip(const Rect& pixels);
    // Texture x vertex colour x tint, straight alpha as everywhere; without a texture plain colour. `toScreen` takes
    // the positions to pixels. Edges are smooth where the vertices say where they are (see Rim in Mesh.h).
    static void Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
                     std::span<const uint32_t> indices, const Mat4& toScreen = {}, Color tint = kWhite);
};

}  // namespace quenrel
