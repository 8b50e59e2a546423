// The list of brushes that hangs under the brush button.
#pragma once

#include "Engine/Scene/Template.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Game/DrawScripts/Brushes/BrushDropdownItemView.h"

namespace quenrel {

// Construct has to come before Open for the list to have rows, and SetAnchor before the popup can
// hang under anything.
class BrushDropdownPanelView : public Component {
public:
    // The size is a wish: Layout shrinks it to fit the parent.
    Vec2 _popupOffset{0, -8}, _popupSize{240, 440};
    // Kept free on both sides, so it counts twice against the size.
    float _screenMargin = 8;
    // Following does nothing when placing under the anchor is off, as both go through
    // PositionUnderAnchor.
    bool _positionUnderAnchor = true, _followAnchorWhileOpen = true;
    FIELDS(_popupRoot, _canvasGroup, _closeCatcherButton, _itemsRoot, _itemTemplate, _popupOffset, _popupSize,
           _screenMargin, _positionUnderAnchor, _followAnchorWhileOpen)

    void Construct(IBrushHudService* brushHudService, LineDrawnType selectedLineType,
                   BrushDropdownItemView::Clicked onClicked, ILocalizationService* localizationService);
    void SetAnchor(Rectangle* anchorButton);
    void SetSelected(LineDrawnType lineType);
    void Toggle() { _open ? Close() : Open(); }
    void Open();
    void Close();
    void CloseInstant();
    bool IsOpen() const { return _open; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    void Layout();
    void RebuildRows();
    void PositionUnderAnchor();
    bool IsSelected(const BrushHudOptionSO& option) const;

    // The anchor comes from SetAnchor and not from FIELDS; without one the popup is not moved.
    Ref<Rectangle> _popupRoot, _anchorButton;
    Ref<Group> _canvasGroup;
    Ref<Button> _closeCatcherButton;
    Ref<Node> _itemsRoot;
    TemplateRef _itemTemplate;
    // Borrowed, and null is allowed: the list then opens empty.
    IBrushHudService* _brushHudService = nullptr;
    ILocalizationService* _localizationService = nullptr;
    LineDrawnType _selectedLineType = LineDrawnType::Fill;
    BrushDropdownItemView::Clicked _onClicked;
    Tween _tween;
    // Says what was last asked for, so it is false during the closing fade.
    bool _open = false;
};

}  // namespace quenrel
