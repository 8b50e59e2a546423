#include "Game/Multiplayer/List/PublicRoomItemView.h"

#include <fmt/format.h>

namespace quenrel {

void PublicRoomItemView::Construct(const PublicRoomInfoDTO& roomInfo, const std::string& drawingTitle) {
    _roomInfo = roomInfo;
    const std::string& title = drawingTitle.empty() ? roomInfo.RoomName : drawingTitle;
    const std::string host = roomInfo.HostName.empty() ? "Player" : roomInfo.HostName;
    if (_title) _title->SetText(title.empty() ? "Room" : title);
    if (_host) _host->SetText("Host: " + host);
    if (_players) _players->SetText(fmt::format("{} / {}", roomInfo.PlayerCount, roomInfo.MaxPlayers));
    if (_button) _button->SetInteractable(!roomInfo.IsStarted && roomInfo.PlayerCount < roomInfo.MaxPlayers);
}

void PublicRoomItemView::Render(std::shared_ptr<Sprite> sprite) {
    if (_icon) _icon->SetSprite(std::move(sprite));
}

void PublicRoomItemView::OnStarted() {
    if (_button) _button->Clicked.Subscribe(this, [this] { Click.Raise(_roomInfo); });
}

}  // namespace quenrel
