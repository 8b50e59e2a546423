#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Shares the room screen out. Where it is wide the picture has a card of its own beside the panels; where it is narrow
// the picture stands small before the title, the peeking drops leave and the panels get all the width.
class RoomLayout : public Component, public IRectListener {
public:
    void Arrange();  // also when the picture has come or gone
    void OnRectChanged() override { Arrange(); }

    FIELDS(_drawingPreviewRoot, _previewWindow, _drawingTitleText, _forms, _lobbyCards, _createDrop, _joinDrop,
           _lobbyDrop)

private:
    Ref<Card> _drawingPreviewRoot;
    Ref<Image> _previewWindow;
    Ref<Rectangle> _drawingTitleText, _forms, _lobbyCards;
    Ref<Node> _createDrop, _joinDrop, _lobbyDrop;
};

}  // namespace quenrel
