#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

// The row of a room that anyone may join. Strangers wrote its names: their labels take no markup.
class PublicRoomItemView : public Component {
public:
    Event<const PublicRoomInfoDTO&> Click;

    void Construct(const PublicRoomInfoDTO& roomInfo, const std::string& drawingTitle);
    void Render(std::shared_ptr<Sprite> sprite);

    void OnStarted() override;

    FIELDS(_background, _button, _icon, _title, _host, _players)

private:
    Ref<Card> _background;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _title;
    Ref<Label> _host;
    Ref<Label> _players;
    PublicRoomInfoDTO _roomInfo;
};

}  // namespace quenrel
