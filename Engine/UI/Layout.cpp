/*
 * Places the children of a node in rows, columns or grids. The Ask methods sum up the children's
 * wishes in _width and _height, and the Give methods then share out the room the node really got.
 * Widths have to be given before heights are asked, because the height of a wrapped text or a grid
 * depends on its width. Children, sizes and rooms pass through shared vectors, so no layout may
 * begin while another is still using them.
 */
#include "Engine/UI/Layout.h"

#include "Engine/Scene/FromText.h"
#include "Engine/UI/Passes/UiTree.h"

namespace quenrel {

namespace {

// Where a child stands along one direction, and how long it is there.
struct Room {
    float start = 0, length = 0;
};

// Reused from layout to layout; one is laid out after the other.
std::vector<Rectangle*> gChildren;
// Entry i of the sizes and of the rooms belongs to gChildren[i], so all three have to be filled in
// the same order.
std::vector<LayoutSize> gSizes;
std::vector<Room> gRooms;

// A negative wish means none. The minimum is applied after the preferred size and wins over it:
// 200 with a preferred 120 and a minimum of 150 ends as 150 for both. This keeps min from
// exceeding preferred if it didn't before.
LayoutSize WithWishes(LayoutSize size, float min, float preferred, float flexible) {
    if (preferred >= 0) size = {std::min(size.min, preferred), preferred, size.flexible};
    if (min >= 0) size = {min, std::max(min, size.preferred), size.flexible};
    if (flexible >= 0) size.flexible = flexible;
    return size;
}

// What children in a line ask for together, or the largest of them when they lie side by side.
LayoutSize Together(const std::vector<LayoutSize>& sizes, bool inLine, float spacing, float padding) {
    LayoutSize all;
    for (const LayoutSize& size : sizes) {
        all.min = inLine ? all.min + size.min : std::max(all.min, size.min);
        all.preferred = inLine ? all.preferred + size.preferred : std::max(all.preferred, size.preferred);
        all.flexible = inLine ? all.flexible + size.flexible : std::max(all.flexible, size.flexible);
    }
    // Gaps lie only between children: three that prefer 100, with a spacing of 10 and a padding of
    // 20, ask for 340 in line, but for 120 side by side.
    if (inLine && !sizes.empty()) padding += spacing * static_cast<float>(sizes.size() - 1);
    return {all.min + padding, all.preferred + padding, all.flexible};
}

// Each gets what it needs, then up to what it prefers; the rest goes to the flexible ones, to all of them alike when
// they stretch, or else stays free.
void ShareInLine(const std::vector<LayoutSize>& sizes, Room room, float spacing, float align, bool stretch) {
    const LayoutSize all = Together(sizes, true, spacing, 0);
    const float left = std::max(0.0f, room.length - all.preferred);
    // Two children with a minimum of 50 and a preferred 100, without spacing, get 75 each in a
    // room of 150. Below the minimum this stays 0 and they run over the end of the room. Equal
    // sums would divide by zero, hence the 1.
    const float grown = all.preferred > all.min ? Clamp01((room.length - all.min) / (all.preferred - all.min)) : 1;
    // Alignment has something to move only if nobody takes the rest.
    float at = room.start + (all.flexible > 0 || stretch ? 0 : left * align);
    for (const LayoutSize& size : sizes) {
        // With 80 left, children of flexible 1 and 3 get 20 and 60 more. As soon as one is
        // flexible, the others get nothing of the rest, even when stretching is on.
        const float share = all.flexible > 0 ? size.flexible / all.flexible
                            : stretch        ? 1 / static_cast<float>(sizes.size())
                                             : 0;
        gRooms.push_back({at, Lerp(size.min, size.preferred, grown) + left * share});
        at += gRooms.back().length + spacing;
    }
}

void ShareBeside(const std::vector<LayoutSize>& sizes, Room room, float align, bool stretch) {
    for (const LayoutSize& size : sizes) {
        // std::clamp demands that min is no larger than preferred. A child that needs 100 in a
        // room of 80 keeps its 100, and an align of 0.5 lets it stand out by 10 at both ends.
        const float length =
            stretch || size.flexible > 0 ? room.length : std::clamp(room.length, size.min, size.preferred);
        gRooms.push_back({room.start + (room.length - length) * align, length});
    }
}

}  // namespace

bool FromText(std::string_view text, Padding& value) {
    float n[4];
    // Two numbers fill the fields in pairs: 8 and 12 become 8, 8, 12, 12. With any other count the
    // value stays as it was.
    switch (NumbersFromText(text, n)) {
        case 1:
            value = {n[0], n[0], n[0], n[0]};
            return true;
        case 2:
            value = {n[0], n[0], n[1], n[1]};
            return true;
        case 4:
            value = {n[0], n[1], n[2], n[3]};
            return true;
        default:
            return false;
    }
}

// --- what all layouts share ----------------------------------------------------------------------------------------

const std::vector<Rectangle*>& LayoutGroup::LaidOutChildren() const {
    // The result is the shared vector itself: the next call, from whichever layout, overwrites it.
    gChildren.clear();
    for (const auto& child : UiTree::Of(*Rectangle::Of(GetNode())).children) {
        const LayoutElement* element = UiTree::Of(*child.rectangle).element;
        if (!element || !element->ignored) gChildren.push_back(child.rectangle);
    }
    return gChildren;
}

LayoutSize LayoutGroup::WidthOf(const Rectangle& rectangle) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    // Without a layout or a fit, the present size is both minimum and preferred, so a tight row
    // doesn't squeeze it.
    LayoutSize size{rectangle.Size().x, rectangle.Size().x, 0};
    if (branch.layout) {
        size = branch.layout->Width();
    } else if (branch.fit && branch.fit->width) {
        size = {};
        for (const Graphic* graphic : branch.graphics) {
            // Asked without a limit, so the width isn't held to what the rectangle has now. The
            // cap by `widest` comes afterwards and applies only above 0.
            size.preferred = std::max(size.preferred, graphic->PreferredSize(kAnyWidth).x);
        }
        if (branch.fit->widest > 0) size.preferred = std::min(size.preferred, branch.fit->widest);
    }
    const LayoutElement* e = branch.element;
    return e ? WithWishes(size, e->minWidth, e->preferredWidth, e->flexibleWidth) : size;
}

LayoutSize LayoutGroup::HeightOf(const Rectangle& rectangle) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    LayoutSize size{rectangle.Size().y, rectangle.Size().y, 0};
    if (branch.layout) {
        size = branch.layout->Height();
    } else if (branch.fit && branch.fit->height) {
        size = {};
        for (const Graphic* graphic : branch.graphics) {
            // Asks for the height at the width the rectangle has now; before widths are given,
            // this would be the answer for an old width.
            size.preferred = std::max(size.preferred, graphic->PreferredSize(rectangle.Size().x).y);
        }
    }
    const LayoutElement* e = branch.element;
    return e ? WithWishes(size, e->minHeight, e->preferredHeight, e->flexibleHeight) : size;
}

void LayoutGroup::PlaceAcross(Rectangle& child, float left, float width) { child.PlaceAcross(left, width); }
void LayoutGroup::PlaceDown(Rectangle& child, float top, float height) { child.PlaceDown(top, height); }

// --- rows and columns ----------------------------------------------------------------------------------------------

void RowLayout::AskWidth() {
    gSizes.clear();
    for (const Rectangle* child : LaidOutChildren()) gSizes.push_back(WidthOf(*child));
    // A row adds up the widths, a column takes the widest; for heights it is the other way round.
    _width = Together(gSizes, !vertical, spacing, padding.left + padding.right);
}

void RowLayout::AskHeight() {
    gSizes.clear();
    for (const Rectangle* child : LaidOutChildren()) gSizes.push_back(HeightOf(*child));
    _height = Together(gSizes, vertical, spacing, padding.top + padding.bottom);
}

void RowLayout::GiveWidths() {
    gSizes.clear();
    gRooms.clear();
    // Measured anew, since gSizes may hold another layout's sizes or the heights by now.
    for (const Rectangle* child : LaidOutChildren()) gSizes.push_back(WidthOf(*child));
    const Room room{padding.left, Rectangle::Of(GetNode())->Size().x - padding.left - padding.right};
    if (vertical) {
        ShareBeside(gSizes, room, align.x, stretchWidth);
    } else {
        ShareInLine(gSizes, room, spacing, align.x, stretchWidth);
    }
    for (size_t i = 0; i < gRooms.size(); ++i) PlaceAcross(*gChildren[i], gRooms[i].start, gRooms[i].length);
}

void RowLayout::GiveHeights() {
    gSizes.clear();
    gRooms.clear();
    for (const Rectangle* child : LaidOutChildren()) gSizes.push_back(HeightOf(*child));
    const Room room{padding.top, Rectangle::Of(GetNode())->Size().y - padding.top - padding.bottom};
    if (vertical) {
        // Rooms are counted from the top, but align.y from the bottom: 1 puts the children at the
        // top.
        ShareInLine(gSizes, room, spacing, 1 - align.y, stretchHeight);
    } else {
        ShareBeside(gSizes, room, 1 - align.y, stretchHeight);
    }
    for (size_t i = 0; i < gRooms.size(); ++i) PlaceDown(*gChildren[i], gRooms[i].start, gRooms[i].length);
}

// --- grids ---------------------------------------------------------------------------------------------------------

namespace {

// Three cells of 100 with a spacing of 10 take 320. No cells take 0, not a negative spacing.
float Extent(int cells, float size, float spacing) {
    return cells > 0 ? static_cast<float>(cells) * (size + spacing) - spacing : 0;
}

}  // namespace

int GridLayout::ColumnsIn(float width) const {
    if (columns > 0) return columns;
    // The added spacing makes up for the last cell, which has none after it: a width of 320 gives
    // 330 / 110 = 3 columns.
    const float fit = (width - padding.left - padding.right + spacing.x) / (cellSize.x + spacing.x);
    // Cells that fill rows may change their width, so 2.6 rounds to 3 columns; otherwise the small
    // addition only keeps a float just under 3 from losing a column. At least one column remains,
    // as others divide by this.
    return std::max(1, static_cast<int>(fit + (fillsRows ? 0.5f : 1e-3f)));
}

void GridLayout::AskWidth() {
    const auto count = static_cast<int>(LaidOutChildren().size());
    const float sides = padding.left + padding.right;
    // Without fixed columns, a single one is the least and all cells in one row are preferred.
    _width = {Extent(columns > 0 ? columns : 1, cellSize.x, spacing.x) + sides,
              Extent(columns > 0 ? columns : count, cellSize.x, spacing.x) + sides, 0};
}

void GridLayout::AskHeight() {
    // Expected cells keep their room before they are there.
    const int count = std::max(static_cast<int>(LaidOutChildren().size()), expected);
    const int inRow = ColumnsIn(Rectangle::Of(GetNode())->Size().x);
    // Rounds up to whole rows: 7 cells in rows of 3 need 3.
    const float height = Extent((count + inRow - 1) / inRow, cellSize.y, spacing.y) + padding.top + padding.bottom;
    _height = {height, height, 0};
}

void GridLayout::GiveWidths() {
    const std::vector<Rectangle*>& children = LaidOutChildren();
    const float width = Rectangle::Of(GetNode())->Size().x;
    const int inRow = ColumnsIn(width);
    float left = width - padding.left - padding.right - Extent(inRow, cellSize.x, spacing.x);
    float cell = cellSize.x;
    // At a width of 350 without padding, three cells of 100 with a spacing of 10 leave 30, so each
    // becomes 110 wide. Nothing is left to align then.
    if (fillsRows) cell += std::exchange(left, 0) / static_cast<float>(inRow);
    // When fewer cells are expected than fit in a row, the empty columns count as free space, so
    // align.x places the few as a group.
    if (expected > 0 && expected < inRow) left += static_cast<float>(inRow - expected) * (cell + spacing.x);
    for (size_t i = 0; i < children.size(); ++i) {
        const auto column = static_cast<float>(static_cast<int>(i) % inRow);
        PlaceAcross(*children[i], padding.left + left * align.x + column * (cell + spacing.x), cell);
    }
}

void GridLayout::GiveHeights() {
    const std::vector<Rectangle*>& children = LaidOutChildren();
    const Vec2 size = Rectangle::Of(GetNode())->Size();
    const int inRow = ColumnsIn(size.x);
    // Needs the _height of a preceding AskHeight. It goes negative when the node is too low; with
    // an align.y of 1 the grid then still begins at the top.
    const float left = size.y - _height.preferred;
    for (size_t i = 0; i < children.size(); ++i) {
        // Has to use the same number of columns as GiveWidths: child 5 in rows of 3 stands in
        // column 2 of row 1, both counted from 0.
        const auto row = static_cast<float>(static_cast<int>(i) / inRow);
        PlaceDown(*children[i], padding.top + left * (1 - align.y) + row * (cellSize.y + spacing.y), cellSize.y);
    }
}

}  // namespace quenrel
