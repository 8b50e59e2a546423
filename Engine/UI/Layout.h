// Rows, columns and grids that place their children by themselves.
#pragma once

#include "Engine/UI/Rectangle.h"

namespace quenrel {

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
};
bool FromText(std::string_view text, Padding& value);  // "24", "24 16" (sides, ends) or all four

// What a child asks of the layout above it. Negative: as its content says.
class LayoutElement : public Component {
public:
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;
    bool ignored = false;
    FIELDS(minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight, ignored)
};

struct LayoutSize {
    float min = 0, preferred = 0, flexible = 0;
};

// Layout runs in four passes from the leaves to the root and back: widths are asked for, widths are given, then the
// same for heights. Hidden and ignored children take no part.
class LayoutGroup : public Component, public IRectListener {
public:
    Padding padding;
    virtual void AskWidth() = 0;
    virtual void AskHeight() = 0;
    virtual void GiveWidths() = 0;
    virtual void GiveHeights() = 0;
    LayoutSize Width() const { return _width; }
    LayoutSize Height() const { return _height; }
    void OnRectChanged() override;

protected:
    std::vector<Rectangle*> LaidOutChildren() const;
    // From the upper left corner of this rectangle.
    void Place(Rectangle& child, float x, float y, float width, float height) const;
    LayoutSize _width, _height;
};

// Children beside or below each other.
class RowLayout : public LayoutGroup {
public:
    bool vertical = false;
    float spacing = 0;
    Vec2 align{0.5f, 0.5f};       // where the children stand when there is room left
    bool stretchWidth = false, stretchHeight = false;
    FIELDS(vertical, spacing, align, stretchWidth, stretchHeight, padding)
    void AskWidth() override;
    void AskHeight() override;
    void GiveWidths() override;
    void GiveHeights() override;
};

class GridLayout : public LayoutGroup {
public:
    Vec2 cellSize{100, 100}, spacing;
    int columns = 0;              // 0: as many as fit
    Vec2 align{0.5f, 1};
    FIELDS(cellSize, spacing, columns, align, padding)
    void AskWidth() override;
    void AskHeight() override;
    void GiveWidths() override;
    void GiveHeights() override;
};

// Makes its own rectangle as large as its layout or text prefers.
class FitContent : public Component {
public:
    bool width = false, height = true;
    FIELDS(width, height)
};

}  // namespace quenrel
