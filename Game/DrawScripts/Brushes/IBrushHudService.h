// The brushes that the player may choose from, from Configs/BrushHudCatalog.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

class Sprite;

enum class BrushHudAvailability { Available = 0, ComingSoon = 1, Locked = 2, Hidden = 3 };

class BrushHudOptionSO {
public:
    const std::string& Id() const { return _id; }
    const std::string& DisplayName() const { return _displayName; }  // shown when there is no translation
    LineDrawnType LineType() const { return _lineType; }
    const std::string& StrokePreviewResourcePath() const { return _strokePreviewResourcePath; }
    Color AccentColor() const { return _accentColor; }
    BrushHudAvailability StepDrawingAvailability() const { return _stepDrawingAvailability; }
    bool IsVisibleInStepDrawing() const { return _stepDrawingAvailability != BrushHudAvailability::Hidden; }
    bool IsSelectableInStepDrawing() const { return _stepDrawingAvailability == BrushHudAvailability::Available; }

    std::string _id = "classic";
    std::string _displayName = "Classic";
    LineDrawnType _lineType = LineDrawnType::Fill;
    std::string _strokePreviewResourcePath = "Brushes/StrokesPreview/Classic";
    Color _accentColor;
    BrushHudAvailability _stepDrawingAvailability = BrushHudAvailability::Available;
    FIELDS(_id, _displayName, _lineType, _strokePreviewResourcePath, _accentColor, _stepDrawingAvailability)
};

class IBrushHudService {
public:
    virtual ~IBrushHudService() = default;

    virtual void Load() = 0;
    virtual const std::vector<const BrushHudOptionSO*>& GetStepDrawingOptions() = 0;  // the visible ones, in order
    // None for a type that no brush stands for; the classic types are all found as Fill.
    virtual const BrushHudOptionSO* Find(LineDrawnType lineType) = 0;
    virtual std::shared_ptr<Sprite> LoadPreview(const BrushHudOptionSO* option) = 0;
    virtual std::shared_ptr<Sprite> LoadPreview(LineDrawnType lineType) = 0;
    virtual void ClearPreviewCache() = 0;
};

}  // namespace quenrel
