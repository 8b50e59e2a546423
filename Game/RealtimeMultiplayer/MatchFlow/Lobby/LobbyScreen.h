// What the room screen shows while it is a lobby: the room, its players, the main button and the status line.
#pragma once

#include <optional>
#include <string>

#include "Engine/Base/Ref.h"

namespace quenrel {

class IAvatarService;
class ILocalizationService;
class ILocalizedTextApplier;
class IMultiplayerDrawingPresentationService;
class IUIFactory;
class KnownRoom;
class MultiplayerRoomMediator;
class RoomClient;

// What the main button is for just now.
enum class LobbyStage { Lost, Reconnecting, Alone, NotReady, OthersNotReady, Starting, Started };

// All but Open and Close are for the time between the two.
class LobbyScreen {
public:
    struct Text {
        const char *key, *fallback;
    };

    LobbyScreen(IUIFactory* uiFactory, ILocalizationService* localization, ILocalizedTextApplier* textApplier,
                IAvatarService* avatars, IMultiplayerDrawingPresentationService* presentation, RoomClient* client,
                KnownRoom* room)
        : _uiFactory(uiFactory),
          _localization(localization),
          _textApplier(textApplier),
          _avatars(avatars),
          _presentation(presentation),
          _client(client),
          _room(room) {}

    void Open();  // throws without its template
    void Close();
    MultiplayerRoomMediator* View() const;

    void ShowRoom(const std::string& shareLink);
    void ShowPlayers();  // the remembered ones while there is no room
    void ShowStage(LobbyStage stage);
    std::optional<LobbyStage> ShownStage() const { return _shownStage; }

    void ShowStatus(Text text);
    void ShowError(Text text);
    void ShowConnectionIssue();
    void ShowBusy(Text text);
    void HideBusy();

private:
    void ShowLivePlayers();
    void ShowRememberedPlayers();
    std::string NameOf(int actorNumber, const std::string& nickname) const;
    std::string Get(Text text) const;

    IUIFactory* _uiFactory;
    ILocalizationService* _localization;
    ILocalizedTextApplier* _textApplier;
    IAvatarService* _avatars;
    IMultiplayerDrawingPresentationService* _presentation;
    RoomClient* _client;
    KnownRoom* _room;

    Ref<MultiplayerRoomMediator> _mediator;
    std::optional<LobbyStage> _shownStage;
};

}  // namespace quenrel
