/*
 * Keeps a record of a finished stroke, whatever drew it. A factory ties the record to its scene
 * object; until there is a snapshot, an engine line reads points, width and colour from its
 * LineRenderer, and a tile line gives the centres of its cells. SetSnapshotFromPoints puts the
 * record's own copy in their place, and Erase makes sure of that copy before it removes the
 * stroke.
 */
#include "Game/DrawScripts/Strokes/DrawnLine.h"

#include <stdexcept>

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/DrawScripts/Effects/LightningForkMesh.h"
#include "Game/DrawScripts/Effects/MeshWobbleAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/PaintedStrokes.h"

namespace quenrel {

namespace {

Bounds BoundsOf(std::span<const Vec3> points) {
    Bounds bounds;
    for (const Vec3& point : points) bounds.Add(point);
    return bounds;
}

}  // namespace

std::shared_ptr<DrawnLine> DrawnLine::FromEngineLine(LineRenderer* lr) {
    if (!lr) throw std::invalid_argument("lr");
    std::shared_ptr<DrawnLine> line(new DrawnLine(SourceType::EngineLine));
    line->_go = lr->GetNode();
    line->_lr = lr;
    line->_sortingLayer = lr->SortingLayer();
    line->_sortingOrder = lr->SortingOrder();
    line->_lineWidth = lr->StartWidth();
    line->_color = lr->StartColor();
    line->_bounds = lr->WorldBounds();
    return line;
}

std::shared_ptr<DrawnLine> DrawnLine::FromMeshStroke(quenrel::MeshStroke* stroke) {
    if (!stroke) throw std::invalid_argument("stroke");
    std::shared_ptr<DrawnLine> line(new DrawnLine(SourceType::MeshStroke));
    line->_go = stroke->GetNode();
    // Width and colour aren't read here. Without a renderer, sorting and bounds keep their
    // defaults too.
    if (const MeshRenderer* renderer = stroke->Renderer()) {
        line->_sortingLayer = renderer->SortingLayer();
        line->_sortingOrder = renderer->SortingOrder();
        line->_bounds = renderer->WorldBounds();
    }
    return line;
}

std::shared_ptr<DrawnLine> DrawnLine::FromLineMeshRenderer(LineMeshRenderer* r) {
    if (!r) throw std::invalid_argument("r");
    if (!r->Stroke()) throw std::invalid_argument("LineMeshRenderer.Stroke is null");
    std::shared_ptr<DrawnLine> line = FromMeshStroke(r->Stroke());
    std::span<const Vec3> points = r->Positions();
    // The snapshot takes the points that the effect started from, not the ones it shows. If the
    // node has both effects, those of the lightning win, being asked for last.
    if (const auto* wobble = r->GetNode().Get<MeshWobbleAnimator>()) points = wobble->GetOriginalPoints();
    if (const auto* lightning = r->GetNode().Get<LightningForkMesh>()) points = lightning->GetOriginalPoints();
    line->SetSnapshotFromPoints(points, r->StartWidth() * kInkWidthMul, r->StartColor(), r->WorldBounds());
    return line;
}

std::shared_ptr<DrawnLine> DrawnLine::FromTileGrid(TileMap* map, std::vector<Cell> cells, float cellSize,
                                                   quenrel::Color color, float lineWidth,
                                                   const std::string& sortingLayer, int sortingOrder) {
    if (!map) throw std::invalid_argument("map");
    std::shared_ptr<DrawnLine> line(new DrawnLine(SourceType::TileGrid));
    line->_go = map->GetNode();
    line->_map = map;
    line->_color = color;
    line->_lineWidth = lineWidth;
    line->_sortingLayer = sortingLayer;
    line->_sortingOrder = sortingOrder;
    line->ShowSorting();
    for (const Cell cell : cells) {
        line->_cellCenters.push_back(map->CellToWorld(cell) + Vec3(cellSize / 2, cellSize / 2));
    }
    const quenrel::Bounds centers = BoundsOf(line->_cellCenters);
    // The centres lie half a cell inside the painted area, so a whole cell is added to the size.
    // With cells of size 1 centred at x = 0.5 and x = 2.5, the centres span 2 and the bounds 3.
    line->_bounds = quenrel::Bounds::Around(centers.Center(), centers.Size() + Vec3(cellSize, cellSize, cellSize));
    // The cells are moved away here, so the loop above has to come first. The record and
    // PaintedStrokes share this one list, and Erase hands it back to name the stroke.
    line->_cells = std::make_shared<const std::vector<Cell>>(std::move(cells));
    PaintedStrokes::On(*map).Add(line->_cells, color);
    return line;
}

// The span looks into the record's or the LineRenderer's own memory, so fetch it anew after a
// change instead of keeping it.
std::span<const Vec3> DrawnLine::Points() const {
    if (_snapshot) return *_snapshot;
    if (_lr) return _lr->Positions();
    return _cellCenters;
}

Vec3 DrawnLine::GetPoint(int index) const {
    if (index < 0 || index >= PointCount()) throw std::out_of_range("index");
    return Points()[static_cast<size_t>(index)];
}

void DrawnLine::GetPositions(std::span<Vec3> destination) const {
    const std::span<const Vec3> points = Points();
    const size_t count = std::min(points.size(), destination.size());
    std::ranges::copy(points.first(count), destination.begin());
    std::ranges::fill(destination.subspan(count), Vec3{});
}

void DrawnLine::SetSnapshotFromPoints(std::span<const Vec3> points, float width, quenrel::Color color,
                                      const quenrel::Bounds& bounds) {
    // The points are copied, so the caller's may go afterwards. They must not be this record's
    // present snapshot, which emplace destroys before it copies.
    _snapshot.emplace(points.begin(), points.end());
    _lineWidth = width;
    _color = color;
    _bounds = bounds;
}

void DrawnLine::FreezeSnapshot() {
    if (IsFrozen()) return;
    const std::span<const Vec3> points = Points();
    // Width() and Color() are asked before the snapshot exists, so an engine line still answers
    // from its renderer. A stroke without points keeps the bounds it had.
    SetSnapshotFromPoints(points, Width(), Color(), points.empty() ? _bounds : BoundsOf(points));
}

float DrawnLine::Width() const { return _lr && !IsFrozen() ? _lr->StartWidth() : _lineWidth; }
quenrel::Color DrawnLine::Color() const { return _lr && !IsFrozen() ? _lr->StartColor() : _color; }

// While no type is set, a new sorting layer name can change the answer.
LineDrawnType DrawnLine::LineType() const {
    return _lineType ? *_lineType : RealtimeBrushNetworkUtility::ResolveFromSortingLayer(_sortingLayer);
}

void DrawnLine::SetSortingLayerName(const std::string& name) {
    _sortingLayer = name;
    ShowSorting();
}

void DrawnLine::SetSortingOrder(int order) {
    _sortingOrder = order;
    ShowSorting();
}

// A stroke that builds itself anew would write its own old values back: it has to be told, not its renderer.
void DrawnLine::ShowSorting() {
    if (!_go) return;
    if (auto* line = _go->Get<LineMeshRenderer>()) {
        line->SetSortingLayerName(_sortingLayer);
        line->SetSortingOrder(_sortingOrder);
    } else if (auto* renderer = _go->Get<Renderer>()) {
        renderer->SetSortingLayer(_sortingLayer);
        renderer->SetSortingOrder(_sortingOrder);
    }
}

std::pair<TileMap*, const std::vector<Cell>*> DrawnLine::AsTileLine() const { return {_map.Get(), _cells.get()}; }

void DrawnLine::Erase() {
    // This has to come first: once the node is destroyed, a live line has nothing left to copy
    // from.
    FreezeSnapshot();
    if (_source != SourceType::TileGrid) {
        if (_go) _go->Destroy();
    } else if (_map) {
        // The map's node stays, as other strokes may be painted on it; only this stroke's cells
        // are taken off.
        PaintedStrokes::On(*_map).TakeOff(_cells);
    }
}

// No entry may be null.
Bounds BoundsOf(const std::vector<std::shared_ptr<DrawnLine>>& lines) {
    Bounds all;
    for (const auto& line : lines) all.Add(line->Bounds());
    return all;
}

}  // namespace quenrel
