// A drawing as its SVG file has it: the steps with their curves and brushes, and how it comes alive in the end.
//
// Top-level groups with an id are steps, in order; all else belongs to the picture alone. Their data attributes say
// what the hint is, and the paint of their first path is the step's colour. <metadata> has the moving parts.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Scene/Node.h"
#include "Engine/Spline/Spline.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/GuidedDrawing/Hints/HintSettings.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/GuidedDrawing/Templates/SvgPath.h"

namespace quenrel {

class GuidedDrawingSession;

class DrawingTemplate {
public:
    // By key, such as "Drawings/Cats/GingerCat". None without such a file, and none for one with a mistake, which is
    // one log line with the file, the step and the reason.
    static std::shared_ptr<const DrawingTemplate> Load(const std::string& key);
    // One player's part of a picture for several; the first is 0.
    static std::shared_ptr<const DrawingTemplate> LoadPart(const std::string& drawingId, int partIndex);
    // From its text; throws DrawingError.
    DrawingTemplate(std::string key, const std::string& svg);

    // A fresh copy: the session on the root, a node with its host for each step.
    GuidedDrawingSession& Instantiate(Node* parent = nullptr) const;

    struct Step {
        std::string id;
        UnifiedSplineHintMode mode = UnifiedSplineHintMode::Line;
        HintSettings settings;
        std::vector<Spline> splines;
    };
    const std::vector<Step>& Steps() const { return _steps; }
    const std::vector<FinalDrawingAnimationPartPlan>& Parts() const { return _parts; }

private:
    std::string _key;
    std::vector<Step> _steps;
    std::vector<FinalDrawingAnimationPartPlan> _parts;  // parents before their children
};

}  // namespace quenrel
