/*
 * Opens, fills, places and closes the popup list of brushes. Construct stores the service,
 * selection and click handler and leaves the panel closed; Open lays it out, makes new rows,
 * places it under its anchor and fades it in. Close turns off input at once but the node only when
 * the fade is over, while CloseInstant does both immediately. _open follows the intention and not
 * the picture: it is already false while the panel fades out.
 */
#include "Game/DrawScripts/Brushes/BrushDropdownPanelView.h"

#include "Engine/Scene/Node.h"
#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr float kDuration = 0.14f;
constexpr float kClosedScale = 0.92f, kOpenedScale = 1;
// The margins may not squeeze either side below this, but a smaller wanted size is kept.
constexpr float kSmallestPopup = 160;

}  // namespace

void BrushDropdownPanelView::Construct(IBrushHudService* brushHudService, LineDrawnType selectedLineType,
                                       BrushDropdownItemView::Clicked onClicked,
                                       ILocalizationService* localizationService) {
    _brushHudService = brushHudService;
    _selectedLineType = selectedLineType;
    _onClicked = std::move(onClicked);
    _localizationService = localizationService;
    CloseInstant();  // its rows are made whenever it opens
}

void BrushDropdownPanelView::OnEnabled() {
    Layout();
    if (_closeCatcherButton) _closeCatcherButton->Clicked.Subscribe(this, [this] { Close(); });
}

void BrushDropdownPanelView::OnDisabled() {
    if (_closeCatcherButton) _closeCatcherButton->Clicked.Unsubscribe(this);
    _tween.Kill();
}

void BrushDropdownPanelView::OnLateUpdate() {
    // The anchor can move while the list is open, so its place is worked out anew each frame.
    if (_open && _followAnchorWhileOpen) PositionUnderAnchor();
}

void BrushDropdownPanelView::SetAnchor(Rectangle* anchorButton) {
    _anchorButton = anchorButton;
    if (_open) PositionUnderAnchor();
}

void BrushDropdownPanelView::SetSelected(LineDrawnType lineType) {
    // While closed, keeping the type is enough, since Open makes the rows again.
    _selectedLineType = lineType;
    if (_open) RebuildRows();
}

// --- open and closed ---------------------------------------------------------------------------------------------

void BrushDropdownPanelView::Open() {
    if (!_popupRoot || !_canvasGroup) return;
    GetNode().SetActive(true);
    Layout();
    RebuildRows();
    _popupRoot->RebuildLayout();
    PositionUnderAnchor();
    _open = true;
    // A closing tween left running would switch the node off in its OnComplete, under the list
    // that has just opened.
    _tween.Kill();
    _canvasGroup->alpha = 0;
    _canvasGroup->interactable = _canvasGroup->catchesPointer = true;
    _popupRoot->GetNode().SetLocalScale({kClosedScale, kClosedScale, 1});
    _tween = MakeSequence()
                 .Join(ScaleTo(_popupRoot->GetNode(), kOpenedScale, kDuration).Ease(Easing::OutBack))
                 .Join(FadeTo(*_canvasGroup, 1, kDuration))
                 .BoundTo(GetNode());
}

void BrushDropdownPanelView::Close() {
    if (!_popupRoot || !_canvasGroup) return;
    // Cleared before the fade begins, so a Toggle during it opens the list again.
    _open = false;
    _canvasGroup->interactable = _canvasGroup->catchesPointer = false;
    _tween.Kill();
    _tween = MakeSequence()
                 .Join(ScaleTo(_popupRoot->GetNode(), kClosedScale, kDuration).Ease(Easing::InQuad))
                 .Join(FadeTo(*_canvasGroup, 0, kDuration).Ease(Easing::InQuad))
                 .OnComplete([this] { GetNode().SetActive(false); })
                 .BoundTo(GetNode());
}

void BrushDropdownPanelView::CloseInstant() {
    _open = false;
    _tween.Kill();
    Layout();
    if (_popupRoot) _popupRoot->GetNode().SetLocalScale({kClosedScale, kClosedScale, 1});
    if (_canvasGroup) {
        _canvasGroup->alpha = 0;
        _canvasGroup->interactable = _canvasGroup->catchesPointer = false;
    }
    GetNode().SetActive(false);
}

// --- the rows ----------------------------------------------------------------------------------------------------

bool BrushDropdownPanelView::IsSelected(const BrushHudOptionSO& option) const {
    if (option.LineType() == _selectedLineType) return true;
    // A type with no option of its own is marked on the row that Find gives for it, which may be
    // its classic alias. RebuildRows has checked the service before it asks.
    const BrushHudOptionSO* selected = _brushHudService->Find(_selectedLineType);
    return selected && selected->LineType() == option.LineType();
}

void BrushDropdownPanelView::RebuildRows() {
    if (!_itemsRoot || !_itemTemplate) return;
    while (!_itemsRoot->Children().empty()) _itemsRoot->Children().back()->Destroy();
    if (!_brushHudService) return;
    // The template may sit outside a scroll view; then the rows are made but none is scrolled to.
    auto* list = _itemsRoot->GetAbove<ScrollView>();
    for (const BrushHudOptionSO* option : _brushHudService->GetStepDrawingOptions()) {
        auto* row = _itemTemplate->Instantiate<BrushDropdownItemView>(_itemsRoot.Get());
        if (!row) return;
        row->GetNode().SetName("Brush_" + option->Id());
        const bool isSelected = IsSelected(*option);
        row->Bind(option, _brushHudService->LoadPreview(option), isSelected, _onClicked, _localizationService);
        if (isSelected && list) list->Reveal(*Rectangle::Of(row->GetNode()));
    }
}

// --- its place ---------------------------------------------------------------------------------------------------

void BrushDropdownPanelView::Layout() {
    if (Rectangle* panel = Rectangle::Of(GetNode())) panel->FillParent();
    if (_closeCatcherButton) Rectangle::Ensure(_closeCatcherButton->GetNode()).FillParent();
    const Rectangle* parent = _popupRoot ? Rectangle::Of(*_popupRoot->GetNode().Parent()) : nullptr;
    if (!parent) return;
    // Both anchors in one point make the size absolute, and the pivot at the top middle lets the
    // popup hang down from its position.
    _popupRoot->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    _popupRoot->SetPivot({0.5f, 1});
    const auto fit = [this](float wanted, float room) {
        // With a margin of 8, a wanted 440 in a room of 270 becomes 254. In a room of 150 the 134
        // left over is raised to 160.
        return std::min(wanted, std::max(room - 2 * _screenMargin, kSmallestPopup));
    };
    _popupRoot->SetSize({fit(_popupSize.x, parent->Size().x), fit(_popupSize.y, parent->Size().y)});
}

void BrushDropdownPanelView::PositionUnderAnchor() {
    const Rectangle* parent = _popupRoot ? Rectangle::Of(*_popupRoot->GetNode().Parent()) : nullptr;
    if (!_positionUnderAnchor || !_anchorButton || !parent) return;
    const auto corners = _anchorButton->WorldCorners();  // lower left first, lower right last
    // In a mirrored layout the sideways offset points the other way.
    const Vec2 offset{Rectangle::IsMirrored() ? -_popupOffset.x : _popupOffset.x, _popupOffset.y};
    Vec2 place = parent->ScreenToLocal(((corners[0] + corners[3]) / 2).XY()) + offset;
    const Rect room = parent->LocalRect();
    const Vec2 size = _popupRoot->Size();
    // The position is the popup's top middle, so the sides need half its width and the bottom its
    // whole height. For a width of 240, a margin of 8 and a room from -240 to 240, x may run from
    // -112 to 112.
    const float left = room.x + _screenMargin + size.x / 2, right = room.Max().x - size.x / 2 - _screenMargin;
    const float bottom = room.y + size.y + _screenMargin, top = room.Max().y - _screenMargin;
    // In a room too narrow for both margins right falls below left, and left wins.
    place.x = place.x < left ? left : std::min(place.x, std::max(right, left));
    // std::clamp needs its bounds in order. If the popup is too tall for the room, it keeps its
    // height under the anchor.
    if (bottom <= top) place.y = std::clamp(place.y, bottom, top);
    _popupRoot->GetNode().SetLocalPosition(place);
}

}  // namespace quenrel
