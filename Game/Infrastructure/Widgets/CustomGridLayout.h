#pragma once

#include <vector>

#include "Engine/UI/Layout.h"

namespace quenrel {

// How many columns of a CustomGridLayout a child takes.
class GridLayoutElement : public Component {
public:
    int columnSpan = 1;
    FIELDS(columnSpan)
};

// Square cells in so many columns. A child may take several; one that doesn't fit into a row begins the next.
class CustomGridLayout : public LayoutGroup {
public:
    int columns = 4;
    float spacing = 10;
    FIELDS(columns, spacing, padding)

    struct ItemInfo {
        Rectangle* child;
        int columnSpan;
        int columnIndex;
    };
    struct RowInfo {
        std::vector<ItemInfo> items;
    };

    void AskWidth() override;
    void GiveWidths() override;
    void AskHeight() override;
    void GiveHeights() override;

private:
    void BuildRows();

    float _cellSize = 0;
    std::vector<RowInfo> _rows;  // never empty once built
};

}  // namespace quenrel
