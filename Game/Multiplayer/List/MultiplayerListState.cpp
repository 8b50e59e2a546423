/*
 * Runs the visit to the multiplayer list: loads the scene, creates the screen, answers its events
 * and moves on to a match, a room or the main menu. Mode, player count and known rooms are kept
 * here, and RefreshList rebuilds the visible list from them. The realtime connection is open only
 * while public rooms are browsed. Work that waits carries a cancel token, one for the visit and
 * one for the current rows, because the screen may be gone when it resumes.
 */
#include "Game/Multiplayer/List/MultiplayerListState.h"

#include "Engine/Base/Random.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/List/DrawingIdeaAuthorDialog.h"
#include "Game/Multiplayer/List/MultiplayerListMediator.h"
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"

namespace quenrel {

namespace {

using Mode = MultiplayerListMode;
constexpr int MinPlayers = MultiplayerListMediator::MinPlayers, MaxPlayers = MultiplayerListMediator::MaxPlayers;

// A room that only has another host is no reason to let all rows pop in again.
bool IsSameRoom(PublicRoomInfoDTO a, const PublicRoomInfoDTO& b) {
    a.HostName = b.HostName;
    return a == b;
}

}  // namespace

void MultiplayerListState::Enter() {
    RunSafe(InitializeListAsync(_visit.Enter()), "[MultiplayerListState] Showing the list");
}

void MultiplayerListState::Exit() {
    // Pending work is cancelled and the browser closed before the screen is let go, since their
    // callbacks use _listMediator. This also has to happen when the visit ends before there is a
    // screen.
    _visit.Exit();
    _rows.Exit();
    ClosePublicBrowser();
    if (!_listMediator) return;
    // The screen stays until the next scene is there, and another finger may be on a tile.
    MultiplayerListMediator& screen = *std::exchange(_listMediator, nullptr);
    // Unsubscribes from each event listed below. One newly subscribed in InitializeListAsync must
    // be added here too.
    [this](auto&... events) { (events.UnsubscribeAll(this), ...); }(
        screen.ExitToMenuClicked, screen.RandomModeClicked, screen.FriendsModeClicked, screen.PublicRoomsModeClicked,
        screen.PlayersCountSelected, screen.RegionSelected, screen.DrawingClicked, screen.DrawingInfoClicked,
        screen.PublicRoomClicked);
}

Task<> MultiplayerListState::InitializeListAsync(CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::GroupPreview);
    // The player may have left while the scene was loading; creating the screen then would put it
    // into someone else's scene.
    if (left.IsCancelled()) co_return;
    _listMediator = _uiFactory->CreateMultiplayerListMediator();
    if (!_listMediator) {
        LogError("[MultiplayerListState] Failed to create MultiplayerListMediator.");
        co_return;
    }
    MultiplayerListMediator& screen = *_listMediator;
    screen.Construct(Camera::Main(), _localizedTextApplier, _uiFactory);
    screen.ExitToMenuClicked.Subscribe(this, [this] { _stateMachine->Enter<MainMenuState>(); });
    screen.RandomModeClicked.Subscribe(this, [this] { ChangeMode(Mode::Random); });
    screen.FriendsModeClicked.Subscribe(this, [this] { ChangeMode(Mode::Friends); });
    screen.PublicRoomsModeClicked.Subscribe(this, [this] {
        if (_canUsePublicRooms) ChangeMode(Mode::PublicRooms);
    });
    screen.PlayersCountSelected.Subscribe(this, &MultiplayerListState::OnPlayersCountSelected);
    screen.RegionSelected.Subscribe(this, [this](const std::string& regionCode) {
        RunSafe(HandleRegionSelectedAsync(regionCode, _visit.Token()), "[MultiplayerListState] Changing the region");
    });
    screen.DrawingClicked.Subscribe(this, &MultiplayerListState::OnDrawingClicked);
    screen.DrawingInfoClicked.Subscribe(this, &MultiplayerListState::OnDrawingInfoClicked);
    screen.PublicRoomClicked.Subscribe(this, &MultiplayerListState::OnPublicRoomClicked);

    _allDrawings = _drawingDataService->GetAllMultiplayerDrawings();
    if (_allDrawings.empty()) LogWarning("[MultiplayerListState] No multiplayer drawings found.");
    // Set directly, as ChangeMode would return early for a mode that is already current. The
    // screen is then brought in line by the calls below.
    _mode = Mode::Random;
    _selectedPlayersCount = MinPlayers;
    _canUsePublicRooms = _hasReceivedPublicRooms = false;
    _publicRooms.clear();
    screen.SetPublicRoomsAvailable(false);
    screen.SetMode(_mode);
    screen.SetPlayersCount(_selectedPlayersCount);
    RefreshList();
}

void MultiplayerListState::ChangeMode(Mode mode) {
    // A second tap on the current tab must not open the browser again or rebuild the list.
    if (mode == _mode) return;
    // Set before the rest, because RefreshList chooses the list by it.
    _mode = mode;
    _listMediator->SetMode(mode);
    if (mode == Mode::PublicRooms) {
        OpenPublicBrowser();
    } else {
        ClosePublicBrowser();
    }
    RefreshList();
}

void MultiplayerListState::RefreshList() {
    // Starts a new round of rows, so that a build still running from the former list stops and
    // does not mix its rows into this one.
    const CancelToken outdated = _rows.Enter();
    if (_mode == Mode::PublicRooms) {
        // Empties the container before the first row is added.
        _listMediator->PreparePublicRoomsList();
        RunSafe(BuildPublicRoomItemsCo(_publicRooms, outdated), "[MultiplayerListState] Listing the rooms");
        _listMediator->SetPublicRoomsState(_hasReceivedPublicRooms, !_publicRooms.empty());
        return;
    }
    // A copy, so filtering leaves the full list whole for the next count. With drawings of 2, 3, 3
    // and 4 parts and 3 players chosen, two remain.
    std::vector<const MultiplayerDrawingConfig*> drawings = _allDrawings;
    if (_mode == Mode::Friends)
        std::erase_if(drawings, [this](const auto* drawing) { return drawing->totalParts != _selectedPlayersCount; });
    _listMediator->SetDrawingItems(std::move(drawings));
}

void MultiplayerListState::OnPlayersCountSelected(int count) {
    // Starting at MinPlayers keeps the upper bound of the clamp from falling below the lower one,
    // even without drawings. If the largest drawing has 3 parts, a tap on 4 gives 3.
    int mostParts = MinPlayers;
    for (const MultiplayerDrawingConfig* drawing : _allDrawings) mostParts = std::max(mostParts, drawing->totalParts);
    count = std::clamp(count, MinPlayers, std::min(mostParts, MaxPlayers));
    if (count == _selectedPlayersCount) return;
    _selectedPlayersCount = count;
    _listMediator->SetPlayersCount(count);
    // Only the Friends list is filtered by the count; the others would be rebuilt for nothing.
    if (_mode == Mode::Friends) RefreshList();
}

void MultiplayerListState::OnDrawingClicked(const MultiplayerDrawingConfig* config) {
    // With friends, a room comes first and the chosen count goes along. Otherwise the match starts
    // directly, with a random part for the local player.
    if (_mode == Mode::Friends) {
        _stateMachine->Enter<MultiplayerCreateOrJoinRoomState>(
            MultiplayerEntryPayload{.drawingConfig = config, .desiredPlayers = _selectedPlayersCount});
    } else {
        _stateMachine->Enter<MultiplayerDrawBootstrapState>(
            MultiplayerEntryPayload{.drawingConfig = config, .localPartIndex = Random::Range(0, config->totalParts)});
    }
}

void MultiplayerListState::OnDrawingInfoClicked(const MultiplayerDrawingConfig* config) {
    DialogView* shown = _dialogService->ShowDialog(Dialogs::DrawingIdeaAuthorDialog);
    // The cast also covers a dialog that could not be shown, as it gives null for null.
    if (auto* dialog = dynamic_cast<DrawingIdeaAuthorDialog*>(shown)) dialog->SetAuthor(config->authorName);
}

// --- public rooms ----------------------------------------------------------------------------------------------------

void MultiplayerListState::AllowPublicRooms() {
    // Has an effect only while there is a screen. Each visit begins with public rooms switched
    // off.
    if (!_listMediator) return;
    _canUsePublicRooms = true;
    _listMediator->SetPublicRoomsAvailable(true);
}

void MultiplayerListState::OpenPublicBrowser() {
    // Remembered so that ClosePublicBrowser disconnects only what was opened here, and only once.
    _publicBrowserInitialized = true;
    _realtime->Initialize(_profileService->Data().DisplayName);
    _realtime->OnPublicRoomListChanged.Subscribe(this, &MultiplayerListState::OnPublicRoomListChanged);
    _realtime->OnRegionsReady.Subscribe(this,
                                        [this](const std::vector<std::string>& regions, const std::string& current) {
                                            _listMediator->SetRegions(regions, current);
                                        });
    // Regions that are known already are shown at once; those that come later arrive through
    // OnRegionsReady.
    if (const auto regions = _realtime->GetAvailableRegions(); !regions.empty())
        _listMediator->SetRegions(regions, _realtime->CurrentRegion());
    _realtime->OpenPublicRoomsBrowser({});
}

void MultiplayerListState::ClosePublicBrowser() {
    // Can be called at any time: Exit and each change to another mode do so, whether or not the
    // browser is open.
    if (!std::exchange(_publicBrowserInitialized, false)) return;
    _realtime->OnPublicRoomListChanged.UnsubscribeAll(this);
    _realtime->OnRegionsReady.UnsubscribeAll(this);
    _realtime->Disconnect();
}

void MultiplayerListState::OnPublicRoomListChanged(const std::vector<PublicRoomInfoDTO>& rooms) {
    _hasReceivedPublicRooms = true;
    // Must come before the comparison. A first answer without rooms equals the empty list held so
    // far and returns below, yet the text has to change from loading to no rooms.
    _listMediator->SetPublicRoomsState(true, !rooms.empty());
    // Compares pair by pair, so a new order also counts as a change and rebuilds the rows.
    if (std::ranges::equal(rooms, _publicRooms, IsSameRoom)) return;
    _publicRooms = rooms;
    RefreshList();
}

// Adds one row per frame, which spreads the work and lets the rows pop in one after another. The
// rooms are taken by value, as _publicRooms may be replaced during the waits.
Task<> MultiplayerListState::BuildPublicRoomItemsCo(std::vector<PublicRoomInfoDTO> rooms, CancelToken outdated) {
    for (const PublicRoomInfoDTO& room : rooms) {
        // Checked again after each wait and before _listMediator is used, because Exit sets that
        // to null.
        if (outdated.IsCancelled()) co_return;
        if (auto* row = _uiFactory->CreatePublicRoomItemView(_listMediator->ListContainer(), room, room.DrawingId))
            _listMediator->AddPublicRoomItemView(row);
        co_await NextFrame{};
    }
}

void MultiplayerListState::OnPublicRoomClicked(const PublicRoomInfoDTO& room) {
    // A room with 4 of 4 players is turned down here, before the state is left.
    if (room.PlayerCount >= room.MaxPlayers) {
        LogInfo("[MultiplayerListState] Public room is full, can't join.");
        return;
    }
    // The room is passed on as an invite code built from its name. The drawing stays null if the
    // room names none.
    _stateMachine->Enter<MultiplayerCreateOrJoinRoomState>(MultiplayerEntryPayload{
        .drawingConfig =
            room.DrawingId.empty() ? nullptr : _drawingDataService->GetMultiplayerDrawingById(room.DrawingId),
        .inviteCode = _realtime->BuildInviteCode(room.RoomName, {})});
}

// The code is taken by value because the function waits, and the event's string need not live that
// long.
Task<> MultiplayerListState::HandleRegionSelectedAsync(std::string regionCode, CancelToken left) {
    // Rooms of the old region go at once, and the list shows the loading text during the switch.
    _publicRooms.clear();
    _hasReceivedPublicRooms = false;
    if (_mode == Mode::PublicRooms) RefreshList();
    try {
        co_await _realtime->SwitchRegionAsync(regionCode);
        // If the visit ended during the switch, Exit has already closed the browser, and it must
        // not be opened again.
        if (!left.IsCancelled()) _realtime->OpenPublicRoomsBrowser({});
    } catch (const std::exception& error) {
        LogWarning("[MultiplayerListState] Failed to switch region to '" + regionCode + "': " + error.what());
    }
}

}  // namespace quenrel
