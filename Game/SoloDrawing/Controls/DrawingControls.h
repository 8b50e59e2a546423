// Ties the tools on the screen to the drawing on an easel: what they say goes to the session, and what that says comes
// back to them. It is added to the node of the HUD, and goes with it.
#pragma once

#include <optional>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Event.h"
#include "Engine/Base/Math.h"
#include "Engine/Scene/Component.h"

namespace quenrel {

class DrawHUD;
class GuidedDrawingSession;
class IBrushHudService;
class IDialogService;
struct Easel;
enum class LineDrawnType;

class DrawingControls : public Component {
public:
    Event<> LeaveConfirmed;  // the player was asked, and gives the drawing up
    Event<> LineUndone;      // Back took a stroke away, rather than a step

    // Before the easel is started. Once `left` is cancelled, neither the tools nor their dialogs do anything.
    void Construct(DrawHUD& hud, const Easel& easel, IDialogService* dialogService, IBrushHudService* brushHudService,
                   CancelToken left);

private:
    bool IsDrawing() const;
    void SubscribeHudInput();
    void BindGuidedDrawingToHud();

    void OnMenuButtonClick();
    void OnBrushSelected(LineDrawnType type);
    void OnColorPickerRequested(Color color);
    void OnEyedropperDragged(Vec2 screenPosition);
    void OnEyedropperApplied(Vec2 screenPosition);
    void UseColor(Color color);

    Ref<DrawHUD> _hud;
    Ref<GuidedDrawingSession> _session;
    IDialogService* _dialogService = nullptr;
    CancelToken _left;
    bool _isBrushDropdownAllowed = false;
    std::optional<Color> _eyedropperPreviewColor;  // the last one under it in this drag
};

}  // namespace quenrel
