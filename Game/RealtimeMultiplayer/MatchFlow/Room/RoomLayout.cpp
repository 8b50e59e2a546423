/*
 * Sets the places and sizes again on each call from two facts alone: the width of its own
 * rectangle and whether the preview is active. Nothing is remembered, so the limit can be crossed
 * in either direction.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RoomLayout.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr float kWideFrom = 1840;

}  // namespace

void RoomLayout::Arrange() {
    const bool isWide = Rectangle::Of(GetNode())->Size().x >= kWideFrom;
    const Node& preview = _drawingPreviewRoot->GetNode();
    Rectangle::Of(preview)->SetPlace(isWide ? "left 560 676 40 14" : "left top 120 112 180 -36");
    _drawingPreviewRoot->radius = isWide ? 64 : 32;
    _drawingPreviewRoot->line = isWide ? 8 : 6;
    _drawingPreviewRoot->pool = isWide ? 12 : 8;
    Rectangle::Of(_previewWindow->GetNode())->SetPlace(isWide ? "fill 22" : "fill 6");
    _previewWindow->radius = isWide ? 44 : 26;
    _drawingTitleText->SetPlace(isWide ? "left top 790 112 196 -36" : "left top 708 112 324 -36");

    // A wide screen without a picture gives the panels the same place as a narrow one.
    const char* cards = isWide && preview.IsSelfActive() ? "inset 632 40 0 0" : "fill 40 0";
    _forms->SetPlace(cards);
    _lobbyCards->SetPlace(cards);
    for (Node* drop : {_createDrop.Get(), _joinDrop.Get(), _lobbyDrop.Get()}) drop->SetActive(isWide);
}

}  // namespace quenrel
