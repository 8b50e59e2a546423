// What the overlay has recorded.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Texture.h"

namespace quenrel {

struct OverlayPainter {
    struct Piece {
        std::shared_ptr<Texture> texture;
        Rect clip;
        size_t first = 0, count = 0;
    };
    struct Picture {
        std::vector<Vertex> vertices;
        std::vector<uint32_t> indices;
        std::vector<Piece> pieces;
    };
    static const Picture& Current();
};

}  // namespace quenrel
