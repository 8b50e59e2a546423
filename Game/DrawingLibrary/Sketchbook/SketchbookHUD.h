#pragma once

#include <span>

#include "Engine/UI/Canvas.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookVirtualizedGrid.h"
#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"

namespace quenrel {

class ILocalizedTextApplier;

// The screen of the saved drawings: their cards, or a word that there are none.
class SketchbookHUD : public Component {
public:
    Event<> BackButtonClick;
    Event<const std::string&> DrawingSelected, DrawingDetailsRequested;  // the drawing's id

    void Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier);
    void UnsubscribeAll(const void* owner);

    // Both show the message when no card is left.
    void SetDrawings(std::span<const DrawingMetadata> drawings);
    void RemovePreview(const std::string& drawingId);
    void ShowNoDrawingsMessage();

    float GetScrollPosition() const { return _drawingList ? _drawingList->VerticalPosition() : 1; }  // 1 at the top
    void SetScrollPosition(float position);

    FIELDS(_safeArea, _canvas, _drawingList, _virtualizedGrid, _backButton, _noDrawingsMessage, _screenTitleText,
           _emptyStateText)

private:
    void UpdateNoDrawingsMessage();

    Ref<SafeAreaFilter> _safeArea;
    Ref<Canvas> _canvas;
    Ref<ScrollView> _drawingList;
    Ref<SketchbookVirtualizedGrid> _virtualizedGrid;
    Ref<Button> _backButton;
    Ref<Node> _noDrawingsMessage;
    Ref<Label> _screenTitleText, _emptyStateText;
};

}  // namespace quenrel
