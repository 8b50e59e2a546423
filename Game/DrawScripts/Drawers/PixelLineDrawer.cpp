#include "Game/DrawScripts/Drawers/PixelLineDrawer.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/World.h"
#include "Engine/Tween/Tween.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/PaintedStrokes.h"

namespace quenrel {

namespace {

constexpr int kMaxBrush = 3;
constexpr double kPopDuration = 0.28;
constexpr float kSplit = 0.78f;  // share of it in which a cell grows; then it settles
constexpr float kStartScale = 0.1f, kOverScale = 1.1f;
constexpr float kDarken = 0.86f;

int ToCellCount(float width) { return std::clamp(RoundHalfEven(width), 1, kMaxBrush); }

std::shared_ptr<const Tile> MakeWhiteTile(float cellSize) {
    const auto white = Texture::From(Bitmap(1, 1, {255, 255, 255, 255}), Filter::Point);
    return std::make_shared<Tile>(Tile{Sprite::From(white, {0.5f, 0.5f}, 1 / cellSize)});
}

}  // namespace

// --- life --------------------------------------------------------------------------------------------------------

void PixelLineDrawer::Initialize(InputRouter* input, Camera* camera) {
    if (!_life.MayInitialize(input, camera)) return;
    if (State() == DrawerState::Active) Deactivate();
    _life.Bind(*input, *camera);
    if (!gridRoot) gridRoot = World::Current().Find<Grid>();
    if (!gridRoot) {
        gridRoot = Node::Create("PixelGrid").Add<Grid>();
        gridRoot->cellSize = {gridSize, gridSize, 1};
    }
    gridSize = gridRoot->cellSize.x;
    _tile = MakeWhiteTile(gridSize);
    SetEnabled(false);
}

void PixelLineDrawer::ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) {
    if (_life.ApplySettings(settings)) _activeMap = MapOf(stepIndex, settings->sortingLayerName);
}

TileMap& PixelLineDrawer::MapOf(int stepIndex, const std::string& sortingLayer) {
    Ref<TileMap>& map = _stepMaps[stepIndex];
    if (!map) {
        map = Node::Create("PixelStep_" + std::to_string(stepIndex), &gridRoot->GetNode()).Add<TileMap>();
        map->SetSortingLayer(sortingLayer);
        map->SetSortingOrder(_sortingOrder);
    }
    return *map;
}

void PixelLineDrawer::SetLineWidth(float cells) {
    LineRuntimeSettings* settings = _life.SettingsFor("SetLineWidth");
    if (settings) settings->lineWidth = static_cast<float>(ToCellCount(cells));
}

int PixelLineDrawer::WidthToPixelCount(float width) const {
    if (width <= kMaxBrush + 0.001f) return ToCellCount(width);
    return gridSize > 1e-4f ? ToCellCount(width / gridSize) : 1;
}

void PixelLineDrawer::SetLineColor(Color color) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineColor")) settings->lineColor = color;
}

void PixelLineDrawer::SetSortingOrder(int order) {
    _sortingOrder = order;
    if (_activeMap) _activeMap->SetSortingOrder(order);
}

void PixelLineDrawer::Activate() {
    if (_life.Activate(this, &PixelLineDrawer::OnDown, &PixelLineDrawer::OnMove, &PixelLineDrawer::OnUp,
                       &PixelLineDrawer::Abandon))
        SetEnabled(true);
}

void PixelLineDrawer::Deactivate() {
    if (!_life.Deactivate(this)) return;
    Abandon();
    // Nobody will step these any more, and a finished picture must not stay half popped in.
    for (CellAnim& anim : _activeAnims) Pop(anim, anim.startTime + kPopDuration);
    _activeAnims.clear();
    SetEnabled(false);
}

void PixelLineDrawer::OnDisabled() {
    if (State() == DrawerState::Active) Deactivate();
}

void PixelLineDrawer::Shutdown() {
    Deactivate();
    _life.Shutdown();
}

// --- the pointer -------------------------------------------------------------------------------------------------

Cell PixelLineDrawer::CellAt(Vec2 screenPos) const {
    Vec3 world = _life.View()->ScreenToWorld(screenPos);
    // The middle of an even brush is a corner of cells: take the nearest one.
    if (_brushSizePixels % 2 == 0) world += Vec3(gridSize / 2, gridSize / 2);
    return _activeMap->WorldToCell(world);
}

void PixelLineDrawer::OnDown(Vec2 screenPos) {
    if (_life.Input()->IsPointerOverUI()) return;
    _drawing = true;
    _life.BeginStroke();
    _brushSizePixels = ToCellCount(_life.StrokeSettings().lineWidth);
    _strokeCells.clear();
    _strokeHash.clear();
    _lastCell = CellAt(screenPos);
    PaintLine(_lastCell, _lastCell);
}

void PixelLineDrawer::OnMove(Vec2 screenPos) {
    if (!_drawing) return;
    const Cell cell = CellAt(screenPos);
    if (cell == _lastCell) return;
    PaintLine(_lastCell, cell);
    _lastCell = cell;
}

void PixelLineDrawer::OnUp(Vec2 screenPos) {
    OnMove(screenPos);
    if (!std::exchange(_drawing, false) || _strokeCells.empty()) return;
    LineDrawn.Raise(DrawnLine::FromTileGrid(_activeMap.Get(), std::exchange(_strokeCells, {}), gridSize,
                                            _life.StrokeSettings().lineColor, PixelCountToWorldWidth(_brushSizePixels),
                                            _activeMap->SortingLayer(), _activeMap->SortingOrder()));
}

void PixelLineDrawer::Abandon() {
    if (std::exchange(_drawing, false) && _activeMap) PaintedStrokes::On(*_activeMap).Uncover(_strokeCells);
}

// --- painting ----------------------------------------------------------------------------------------------------

void PixelLineDrawer::PaintLine(Cell from, Cell to) {
    const int dx = std::abs(to.x - from.x), dy = std::abs(to.y - from.y);
    const int sx = to.x > from.x ? 1 : -1, sy = to.y > from.y ? 1 : -1;
    int error = dx - dy;
    for (PaintBrush(from); from != to; PaintBrush(from)) {
        const int twice = 2 * error;
        if (twice > -dy) {
            error -= dy;
            from.x += sx;
        }
        if (twice < dx) {
            error += dx;
            from.y += sy;
        }
    }
}

void PixelLineDrawer::PaintBrush(Cell cell) {
    const Color color = _life.StrokeSettings().lineColor.WithAlpha(1);
    const int first = _brushSizePixels > 1 ? -1 : 0, limit = maxBoundsSize / 2;
    for (int x = cell.x + first; x < cell.x + first + _brushSizePixels; ++x) {
        for (int y = cell.y + first; y < cell.y + first + _brushSizePixels; ++y) {
            if (std::abs(x) > limit || std::abs(y) > limit || !_strokeHash.insert({x, y}).second) continue;
            _strokeCells.push_back({x, y});
            _activeMap->SetTile({x, y}, _tile);
            _activeAnims.push_back({_activeMap, {x, y}, Time::Now(), color, _activeMap->GetCellColor({x, y})});
            Pop(_activeAnims.back(), Time::Now());
        }
    }
}

void PixelLineDrawer::OnUpdate() {
    std::erase_if(_activeAnims, [this, now = Time::Now()](CellAnim& anim) { return !Pop(anim, now); });
}

// Grows from a dot to a little more than its size, darker at first, then settles.
bool PixelLineDrawer::Pop(CellAnim& anim, double now) {
    if (!anim.map || anim.map->GetCellColor(anim.cell) != anim.shown) return false;
    const float t = Clamp01(static_cast<float>((now - anim.startTime) / kPopDuration));
    const Color dark = (anim.color * kDarken).WithAlpha(1);
    const bool isGrowing = t < kSplit;
    const float share = isGrowing ? t / kSplit : (t - kSplit) / (1 - kSplit);
    const float scale = isGrowing ? Lerp(kStartScale, kOverScale, Ease(Easing::OutBack, share))
                                  : Lerp(kOverScale, 1.0f, Ease(Easing::InOutQuad, share));
    anim.map->SetCellColor(anim.cell, isGrowing ? dark.WithAlpha(share) : Lerp(dark, anim.color, share));
    anim.map->SetCellTransform(anim.cell, Mat4::Pose({}, {}, {scale, scale, 1}));
    anim.shown = anim.map->GetCellColor(anim.cell);
    return t < 1;
}

}  // namespace quenrel
