// What the drawer draws with: a step's own line type, or the brush that the player has chosen in its place.
#pragma once

#include <memory>
#include <optional>

#include "Game/DrawScripts/Brushes/BrushWidthMode.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

class ILineDrawer;
class ILineTypeSettingsService;
struct LineRuntimeSettings;
class Step;

class StepBrush {
public:
    StepBrush(ILineDrawer* drawer, ILineTypeSettingsService* lineTypes) : _drawer(drawer), _lineTypes(lineTypes) {}

    // A classic line type leads back to the step's own. True when the brush is another one now: neon and pixel steps
    // keep theirs, and a stroke that is being drawn is finished with the old one.
    bool Choose(const Step& step, LineDrawnType lineType);
    bool ChoosePending(const Step& step);  // what was chosen in the middle of a stroke, once that is over
    void Forget();                         // what was chosen

    void GiveToDrawer(const Step& step) const;
    std::shared_ptr<LineRuntimeSettings> SettingsFor(const Step& step) const;
    LineDrawnType LineTypeFor(const Step& step) const;
    BrushWidthMode WidthMode() const;
    bool IsDrawing() const;  // a stroke

private:
    bool IsLocked(const Step& step) const;

    ILineDrawer* _drawer;  // may be none
    ILineTypeSettingsService* _lineTypes;
    std::optional<LineDrawnType> _chosen;
    std::optional<LineDrawnType> _pending;
};

}  // namespace quenrel
