// Draws pixel art: squares of a grid instead of lines, each popping in as it is painted. Every step of a drawing has a
// tile map of its own.
#pragma once

#include <map>
#include <unordered_set>
#include <vector>

#include "Engine/Graphics/TileMap.h"
#include "Game/DrawScripts/Drawers/DrawerLife.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"

namespace quenrel {

class PixelLineDrawer : public Component,
                        public IInitializableLineDrawer,
                        public IBrushWidthModeProvider,
                        public IStrokeActivityProvider {
public:
    Ref<Grid> gridRoot;       // without one, the scene's first grid, or a new one
    float gridSize = 0.2f;    // of a new one's cells, in world units
    int maxBoundsSize = 128;  // cells lie within half of this around the middle
    FIELDS(gridSize, maxBoundsSize)

    void Initialize(InputRouter* input, Camera* camera) override;
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) override;
    void SetLineWidth(float cells) override;
    void SetLineColor(Color color) override;
    void SetSortingOrder(int order) override;
    void Activate() override;
    void Deactivate() override;
    void Shutdown() override;
    bool IsStrokeActive() const override { return _drawing; }
    DrawerState State() const { return _life.State(); }

    BrushWidthMode WidthMode() const override { return BrushWidthMode::PixelDiscrete; }
    LineWidthUiConfig GetLineWidthUiConfig() const override { return {1, 3, true}; }
    int WidthToPixelCount(float width) const;  // up to 3 it is one already, above that it is in world units
    float PixelCountToWorldWidth(int count) const { return gridSize * static_cast<float>(std::max(count, 1)); }

    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { Shutdown(); }

private:
    // A cell that is popping in.
    struct CellAnim {
        Ref<TileMap> map;
        Cell cell;
        double startTime;
        Color color;
        Color shown;  // if the cell has another colour by now, it belongs to someone else
    };

    void OnDown(Vec2 screenPos);
    void OnMove(Vec2 screenPos);
    void OnUp(Vec2 screenPos);
    void Abandon();

    TileMap& MapOf(int stepIndex, const std::string& sortingLayer);
    Cell CellAt(Vec2 screenPos) const;
    void PaintLine(Cell from, Cell to);
    void PaintBrush(Cell cell);
    bool Pop(CellAnim& anim, double now);  // false once it is done

    DrawerLife _life{"PixelLineDrawer"};
    std::shared_ptr<const Tile> _tile;
    std::map<int, Ref<TileMap>> _stepMaps;
    Ref<TileMap> _activeMap;
    int _sortingOrder = 0;
    int _brushSizePixels = 1;

    bool _drawing = false;
    Cell _lastCell;
    std::vector<Cell> _strokeCells;  // in the order in which they were painted
    std::unordered_set<Cell, CellHash> _strokeHash;
    std::vector<CellAnim> _activeAnims;
};

}  // namespace quenrel
