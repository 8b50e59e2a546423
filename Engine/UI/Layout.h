// Rows, columns and grids that place their children by themselves.
//
// A child is as large as its LayoutElement says, else as its own layout or FitContent makes it, else as its `rect`
// says. Everything is laid out once before the next drawing when children come, go, hide or change their size; who
// wants it sooner calls Rectangle::RebuildLayout.
#pragma once

#include <vector>

#include "Engine/Base/Fields.h"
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
    float flexibleWidth = -1, flexibleHeight = -1;  // its share of what is left over
    bool ignored = false;                           // the layout doesn't touch it
    FIELDS(minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight, ignored)
};

struct LayoutSize {
    float min = 0, preferred = 0, flexible = 0;
};

// Layout runs in four passes: widths are asked for from the leaves up, widths are given from the root down, then the
// same for heights. Hidden and ignored children take no part.
class LayoutGroup : public Component {
public:
    Padding padding;
    virtual void AskWidth() = 0;
    virtual void AskHeight() = 0;
    virtual void GiveWidths() = 0;
    virtual void GiveHeights() = 0;
    LayoutSize Width() const { return _width; }
    LayoutSize Height() const { return _height; }

    // What a rectangle asks of the layout around it.
    static LayoutSize WidthOf(const Rectangle& rectangle);
    static LayoutSize HeightOf(const Rectangle& rectangle);

protected:
    const std::vector<Rectangle*>& LaidOutChildren() const;  // good until the next call, whoever makes it
    // From the upper left corner of this rectangle.
    static void PlaceAcross(Rectangle& child, float left, float width);
    static void PlaceDown(Rectangle& child, float top, float height);
    LayoutSize _width, _height;
};

// Children beside or below each other.
class RowLayout : public LayoutGroup {
public:
    bool vertical = false;
    float spacing = 0;
    Vec2 align{0.5f, 0.5f};  // where the children stand when there is room left: 0 0 is the lower left
    bool stretchWidth = false, stretchHeight = false;  // they fill the room there is
    FIELDS(vertical, spacing, align, stretchWidth, stretchHeight, padding)
    void AskWidth() override;
    void AskHeight() override;
    void GiveWidths() override;
    void GiveHeights() override;
};

// Children of one size in rows, from the upper left.
class GridLayout : public LayoutGroup {
public:
    Vec2 cellSize{100, 100}, spacing;
    int columns = 0;         // 0: as many as fit
    int expected = 0;        // for children that come one by one: their places are kept, and an only row is centred
    bool fillsRows = false;  // cells give way a little in width, so that rows always end at the edge
    Vec2 align{0.5f, 1};     // where the whole grid stands when there is room left
    FIELDS(cellSize, spacing, columns, fillsRows, align, padding)
    void AskWidth() override;
    void AskHeight() override;
    void GiveWidths() override;
    void GiveHeights() override;

private:
    int ColumnsIn(float width) const;
};

// Makes its own rectangle as large as its layout or text prefers. It grows from its pivot.
class FitContent : public Component {
public:
    bool width = false, height = true;
    float widest = 0;  // it stops growing there; 0: never
    FIELDS(width, height, widest)
};

}  // namespace quenrel
