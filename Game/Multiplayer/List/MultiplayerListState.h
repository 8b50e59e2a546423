#pragma once

#include <string>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

class IDialogService;
class IDrawingDataService;
class ILocalizedTextApplier;
class IProfileService;
class ISceneLoader;
class IUIFactory;
class MultiplayerListMediator;
class StateMachine;
enum class MultiplayerListMode;
struct MultiplayerDrawingConfig;

// The pictures that several players draw together. A tap starts a match against recorded players ("Random"), or leads
// to a room for it ("Friends").
class MultiplayerListState : public IState, public IGameInvitePollingAllowedState {
public:
    MultiplayerListState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                         IDialogService* dialogService, IDrawingDataService* drawingDataService,
                         IProfileService* profileService, IRealtimeMultiplayerService* realtime,
                         ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _dialogService(dialogService),
          _drawingDataService(drawingDataService),
          _profileService(profileService),
          _realtime(realtime),
          _localizedTextApplier(localizedTextApplier) {}

    void Enter() override;
    void Exit() override;

    // Gives the screen that is shown its third tab, the rooms of strangers. The game doesn't offer them.
    // Rooms are heard of only while the realtime service is in the lobby, and the tab doesn't take it there.
    void AllowPublicRooms();

private:
    Task<> InitializeListAsync(CancelToken left);
    void ChangeMode(MultiplayerListMode mode);
    void RefreshList();
    void OnPlayersCountSelected(int count);
    void OnDrawingClicked(const MultiplayerDrawingConfig* config);
    void OnDrawingInfoClicked(const MultiplayerDrawingConfig* config);

    void OpenPublicBrowser();
    void ClosePublicBrowser();
    void OnPublicRoomListChanged(const std::vector<PublicRoomInfoDTO>& rooms);
    Task<> BuildPublicRoomItemsCo(std::vector<PublicRoomInfoDTO> rooms, CancelToken outdated);
    void OnPublicRoomClicked(const PublicRoomInfoDTO& room);
    Task<> HandleRegionSelectedAsync(std::string regionCode, CancelToken left);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IDialogService* _dialogService;
    IDrawingDataService* _drawingDataService;
    IProfileService* _profileService;
    IRealtimeMultiplayerService* _realtime;
    ILocalizedTextApplier* _localizedTextApplier;

    EnterVersion _visit;
    Ref<MultiplayerListMediator> _listMediator;
    MultiplayerListMode _mode{};
    int _selectedPlayersCount = 0;
    std::vector<const MultiplayerDrawingConfig*> _allDrawings;

    bool _canUsePublicRooms = false;
    bool _publicBrowserInitialized = false;
    bool _hasReceivedPublicRooms = false;
    std::vector<PublicRoomInfoDTO> _publicRooms;
    EnterVersion _rows;  // lasts until another list is shown
};

}  // namespace quenrel
