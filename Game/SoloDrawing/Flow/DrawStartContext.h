#pragma once

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

// Which drawing is drawn. It goes along through all states of a drawing.
struct DrawStartContext {
    std::string GroupId;
    const PreviewItemConfig* Item = nullptr;

    std::string DrawingId() const { return Item ? Item->drawingId : std::string(); }
    bool Neon() const { return Item && Item->neon; }
    bool Pixel() const { return Item && Item->pixel; }
};

}  // namespace quenrel
