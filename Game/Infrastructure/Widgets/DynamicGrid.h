#pragma once

#include "Engine/UI/Layout.h"

namespace quenrel {

// Gives a grid square cells, as large as so many columns leave room for in another rectangle.
class DynamicGrid : public Component, public IRectListener {
public:
    int columns = 4;
    float spacing = 10;
    FIELDS(_gridLayout, _parentContainer, columns, spacing)

    void AdjustCellSize();
    void OnStarted() override { AdjustCellSize(); }
    void OnRectChanged() override { AdjustCellSize(); }

private:
    Ref<GridLayout> _gridLayout;
    Ref<Rectangle> _parentContainer;
};

}  // namespace quenrel
