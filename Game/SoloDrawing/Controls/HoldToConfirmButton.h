#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"

namespace quenrel {

// The Next button. Who draws with a pen rests a hand on the screen now and then, so a finger has to hold the button
// for a while; a tap of the pen or the mouse is enough.
class HoldToConfirmButton : public Button {
public:
    float _holdDuration = 0.99f;
    bool _allowMouseWhenHoldRequired = true;
    bool _allowPenWhenHoldRequired = true;
    bool _allowTouchHoldWhenHoldRequired = true;
    FIELDS_OF_BASE(Button, _holdProgressFill, _holdDuration, _allowMouseWhenHoldRequired, _allowPenWhenHoldRequired,
                   _allowTouchHoldWhenHoldRequired)

    // Asked when a press begins, and in every frame of a hold. Without them every tap counts.
    void Construct(std::function<bool()> holdRequiredProvider, std::function<bool()> cancelProvider);
    void Clear() { Construct(nullptr, nullptr); }
    void CancelHold();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerCancelled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    bool IsAllowed(PointerKind kind) const;

    Ref<Image> _holdProgressFill;
    std::function<bool()> _holdRequiredProvider, _cancelProvider;
    enum class Press { None, Direct, Holding } _press = Press::None;
    double _holdStartTime = 0;
};

}  // namespace quenrel
