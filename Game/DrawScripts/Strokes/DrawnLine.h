// One finished stroke, or a part of a very long one: what is seen, and what later readers need of it. Once its snapshot
// is frozen it reads the same for ever, though the visible stroke may move, dissolve or be gone.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Engine/Graphics/TileMap.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

class LineMeshRenderer;
class MeshStroke;

class DrawnLine {
public:
    enum class SourceType {
        EngineLine = 0,  // a LineRenderer, made by replays
        TileGrid = 1,    // painted cells
        MeshStroke = 2,
    };

    // All throw std::invalid_argument, naming the parameter, when the object is missing.
    static std::shared_ptr<DrawnLine> FromEngineLine(LineRenderer* lr);
    static std::shared_ptr<DrawnLine> FromMeshStroke(quenrel::MeshStroke* stroke);  // no points yet: a snapshot follows
    static std::shared_ptr<DrawnLine> FromLineMeshRenderer(
        LineMeshRenderer* r);  // frozen; the stroke without its effect
    static std::shared_ptr<DrawnLine> FromTileGrid(TileMap* map, std::vector<Cell> cells, float cellSize,
                                                   quenrel::Color color, float lineWidth,
                                                   const std::string& sortingLayer, int sortingOrder);

    SourceType Source() const { return _source; }

    int DurationMs = 0;          // of drawing it
    int PauseBeforeMs = 0;       // since the stroke before it
    int StartMs = 0, EndMs = 0;  // on the session's clock

    std::span<const Vec3> Points() const;
    int PointCount() const { return static_cast<int>(Points().size()); }
    Vec3 GetPoint(int index) const;  // throws std::out_of_range
    // Fills all of `destination`: what the stroke has no points for becomes zero.
    void GetPositions(std::span<Vec3> destination) const;

    bool IsFrozen() const { return _snapshot.has_value(); }
    void SetSnapshotFromPoints(std::span<const Vec3> points, float width, quenrel::Color color,
                               const quenrel::Bounds& bounds);
    void FreezeSnapshot();

    float Width() const;  // of the visible ink
    quenrel::Color Color() const;
    const quenrel::Bounds& Bounds() const { return _bounds; }
    LineDrawnType LineType() const;  // read from the sorting layer unless it was set
    void SetLineTypeForSave(LineDrawnType lineType) { _lineType = lineType; }

    const std::string& SortingLayerName() const { return _sortingLayer; }
    void SetSortingLayerName(const std::string& name);
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);

    Node* SceneObject() const { return _go.Get(); }
    LineRenderer* AsEngineLine() const { return _lr.Get(); }
    // The map and the cells, both none for other kinds of stroke.
    std::pair<TileMap*, const std::vector<Cell>*> AsTileLine() const;
    template <class T>
    T* TryGetSceneComponent() const {
        return _go ? _go->Get<T>() : nullptr;
    }

    // Takes the stroke off the drawing; the record stays readable.
    void Erase();

private:
    explicit DrawnLine(SourceType source) : _source(source) {}
    void ShowSorting();

    SourceType _source;
    Ref<Node> _go;
    Ref<LineRenderer> _lr;
    Ref<TileMap> _map;
    std::shared_ptr<const std::vector<Cell>> _cells;
    std::vector<Vec3> _cellCenters;
    std::optional<std::vector<Vec3>> _snapshot;
    std::optional<LineDrawnType> _lineType;
    float _lineWidth = 0;
    quenrel::Color _color;
    std::string _sortingLayer;
    int _sortingOrder = 0;
    quenrel::Bounds _bounds;
};

Bounds BoundsOf(const std::vector<std::shared_ptr<DrawnLine>>& lines);  // in the world

}  // namespace quenrel
