/*
 * Fills the sketchbook screen and passes its taps on as events. Construct comes first, since it
 * gives the grid the callbacks that its cards use; SetDrawings then supplies the cards. Whenever
 * the cards change, the message about an empty sketchbook is brought into line with the grid's
 * count.
 */
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"

#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void SketchbookHUD::Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier) {
    if (_canvas) _canvas->worldCamera = camera;
    localizedTextApplier->Set(_screenTitleText.Get(), LocKeys::Sketchbook::Title, "Here you can see your drawings");
    localizedTextApplier->Set(_emptyStateText.Get(), LocKeys::Sketchbook::EmptyState,
                              "You don't have any saved drawings yet");
    if (_safeArea) _safeArea->ForceRefresh();
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { BackButtonClick.Raise(); });
    if (!_virtualizedGrid) return;
    // The events are raised at the time of the tap, so their listeners can subscribe after
    // Construct.
    _virtualizedGrid->Initialize([this](const std::string& id) { DrawingSelected.Raise(id); },
                                 [this](const std::string& id) { DrawingDetailsRequested.Raise(id); });
}

void SketchbookHUD::UnsubscribeAll(const void* owner) {
    BackButtonClick.UnsubscribeAll(owner);
    DrawingSelected.UnsubscribeAll(owner);
    DrawingDetailsRequested.UnsubscribeAll(owner);
}

void SketchbookHUD::SetDrawings(std::span<const DrawingMetadata> drawings) {
    // The cards get copies of the three fields they need, so the caller's span need not outlive
    // this call.
    std::vector<SavedDrawingPreviewData> items;
    for (const DrawingMetadata& drawing : drawings)
        items.push_back({drawing.Id, drawing.PreviewFileName, drawing.Neon});
    if (_virtualizedGrid) _virtualizedGrid->SetItems(std::move(items));
    UpdateNoDrawingsMessage();
}

void SketchbookHUD::RemovePreview(const std::string& drawingId) {
    if (_virtualizedGrid) _virtualizedGrid->RemoveItem(drawingId);
    UpdateNoDrawingsMessage();
}

void SketchbookHUD::ShowNoDrawingsMessage() {
    if (!_noDrawingsMessage) return LogWarning("NoDrawingsMessage is null!");
    _noDrawingsMessage->SetActive(true);
}

void SketchbookHUD::UpdateNoDrawingsMessage() {
    // The grid leaves out items without an id or a preview's name, so its own count decides, not
    // the number of drawings handed in.
    if (!_virtualizedGrid || _virtualizedGrid->ItemCount() == 0) return ShowNoDrawingsMessage();
    if (_noDrawingsMessage) _noDrawingsMessage->SetActive(false);
}

void SketchbookHUD::SetScrollPosition(float position) {
    if (_drawingList) _drawingList->SetVerticalPosition(position);
}

}  // namespace quenrel
