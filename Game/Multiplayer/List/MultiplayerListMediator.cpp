/*
 * Turns taps on the list screen into events and shows what its caller hands in. Construct must
 * come first: it stores the text applier and wires buttons, drop-down and grid. After that the
 * mode decides which filters can be used, while the drawing grid and the room rows take turns,
 * each emptied before either is shown. The chosen mode and player count are kept here only to draw
 * the tabs and the empty state.
 */
#include "Game/Multiplayer/List/MultiplayerListMediator.h"

#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"

namespace quenrel {

namespace {

using FiltersMode = HeaderWithFiltersAnimator::FiltersMode;
namespace Keys = LocKeys::ArtBattleFilters;

// Needs a Card on the same node as the button.
void ShowChosen(Button* tab, bool chosen) { tab->GetNode().Get<Card>()->chosen = chosen; }

}  // namespace

void MultiplayerListMediator::Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier,
                                        IUIFactory* uiFactory) {
    _canvas->worldCamera = camera;
    _localizedTextApplier = localizedTextApplier;
    _backButton->Clicked.Subscribe(this, [this] { ExitToMenuClicked.Raise(); });
    _randomButton->Clicked.Subscribe(this, [this] { RandomModeClicked.Raise(); });
    _friendsButton->Clicked.Subscribe(this, [this] { FriendsModeClicked.Raise(); });
    _publicRoomsButton->Clicked.Subscribe(this, [this] { PublicRoomsModeClicked.Raise(); });
    // Each handler captures its own copy of the count, so the three tabs report 2, 3 and 4.
    for (int count = MinPlayers; Button * tab : PlayerTabs()) {
        tab->Clicked.Subscribe(this, [this, count] { PlayersCountSelected.Raise(count); });
        ++count;
    }
    _regionDropdown->Changed.Subscribe(this, [this](int index) {
        // A copy: whoever listens may bring new regions.
        if (index >= 0 && index < std::ssize(_regionCodes))
            RegionSelected.Raise(std::string(_regionCodes[static_cast<size_t>(index)]));
    });
    // Relies on the applier stored above.
    ApplyLocalization();
    _headerAnimator->SetMode(FiltersMode::None, true);
    _drawingGrid->Initialize(
        uiFactory, [this](const MultiplayerDrawingConfig* drawing) { DrawingClicked.Raise(drawing); },
        [this](const MultiplayerDrawingConfig* drawing) { DrawingInfoClicked.Raise(drawing); });
}

void MultiplayerListMediator::ApplyLocalization() {
    _localizedTextApplier->Set(_titleText.Get(), Keys::Title, "Zar Urazuz");
    _localizedTextApplier->Set(_randomLabel.Get(), Keys::RandomMode, "Random");
    _localizedTextApplier->Set(_friendsLabel.Get(), Keys::FriendsMode, "Friends");
    _localizedTextApplier->Set(_publicRoomsLabel.Get(), Keys::PublicRoomsMode, "Public Rooms");
    _localizedTextApplier->Set(_players2Label.Get(), Keys::Tab2Players, "2 players");
    _localizedTextApplier->Set(_players3Label.Get(), Keys::Tab3Players, "3 players");
    _localizedTextApplier->Set(_players4Label.Get(), Keys::Tab4Players, "4 players");
}

// Changes only the header and the tabs. The list itself stays until the caller brings new items.
void MultiplayerListMediator::SetMode(MultiplayerListMode mode) {
    using enum MultiplayerListMode;
    _mode = mode;
    _headerAnimator->SetMode(mode == Friends       ? FiltersMode::Players
                             : mode == PublicRooms ? FiltersMode::Regions
                                                   : FiltersMode::None,
                             false);
    ShowChosen(_randomButton.Get(), mode == Random);
    ShowChosen(_friendsButton.Get(), mode == Friends);
    ShowChosen(_publicRoomsButton.Get(), mode == PublicRooms);
    ShowPlayerTabs();
}

void MultiplayerListMediator::SetPlayersCount(int count) {
    // Keeps the count within the tabs there are: 7 becomes 4, and 1 becomes 2.
    _selectedPlayersCount = std::clamp(count, MinPlayers, MaxPlayers);
    ShowPlayerTabs();
}

// Called after a change of mode or of count, as both decide the look. Outside Friends mode no
// player tab is marked or can be tapped, but the count is kept and its tab is marked again on
// return.
void MultiplayerListMediator::ShowPlayerTabs() {
    const bool withFriends = _mode == MultiplayerListMode::Friends;
    for (int count = MinPlayers; Button * tab : PlayerTabs()) {
        tab->SetInteractable(withFriends);
        ShowChosen(tab, withFriends && count == _selectedPlayersCount);
        ++count;
    }
}

void MultiplayerListMediator::SetDrawingItems(std::vector<const MultiplayerDrawingConfig*> drawings) {
    // Also removes any room rows and brings the grid's root back before it is filled.
    ShowEmptyList(false);
    _drawingGrid->SetItems(std::move(drawings));
    _gridRoot->Get<ScrollView>()->SetVerticalPosition(1);
    // The empty state belongs to the public rooms; a list of drawings hides it even when it has no
    // entries.
    _emptyState->SetActive(false);
}

void MultiplayerListMediator::ClearItems() {
    _drawingGrid->ClearItems();
    ClearPublicRoomItems();
}

// Both lists are emptied whichever is to be shown, so nothing old appears when the roots are
// swapped.
void MultiplayerListMediator::ShowEmptyList(bool ofRooms) {
    ClearItems();
    _gridRoot->SetActive(!ofRooms);
    _publicRoomsRoot->SetActive(ofRooms);
}

// --- public rooms ----------------------------------------------------------------------------------------------------

void MultiplayerListMediator::SetPublicRoomsAvailable(bool available) {
    _publicRoomsButton->GetNode().SetActive(available);
}

// Builds the options from normalized codes, leaving out empty and repeated ones. If the codes come
// out as eu, us, eu and the current one is us, the options are eu and us, with index 1 selected. A
// current region that is not among them leaves the first option selected.
void MultiplayerListMediator::SetRegions(const std::vector<std::string>& regions,
                                         const std::string& currentRegionCode) {
    _regionCodes.clear();
    int selected = 0;
    for (const std::string& region : regions) {
        const std::string code = NormalizeRegionCode(region);
        if (code.empty() || std::ranges::count(_regionCodes, code) > 0) continue;
        // The size before the push is the index this code is about to get.
        if (code == NormalizeRegionCode(currentRegionCode)) selected = static_cast<int>(_regionCodes.size());
        _regionCodes.push_back(code);
    }
    _regionDropdown->SetOptions(_regionCodes);
    // If this raised Changed, it would go out as a RegionSelected that the player never made.
    _regionDropdown->SelectSilently(selected);
}

void MultiplayerListMediator::PreparePublicRoomsList() { ShowEmptyList(true); }

void MultiplayerListMediator::AddPublicRoomItemView(PublicRoomItemView* view) {
    // Starts from nothing, so the row is not seen at full size before it pops in.
    view->GetNode().SetLocalScale({0, 0, 0});
    ScaleTo(view->GetNode(), 1, 0.4f).Ease(Easing::OutBack);
    view->Click.Subscribe(this, [this](const PublicRoomInfoDTO& room) { PublicRoomClicked.Raise(room); });
    _publicRoomViews.push_back(view);
}

void MultiplayerListMediator::ClearPublicRoomItems() {
    // The member list is empty before the first node is destroyed, and the loop works on the list
    // taken out of it.
    for (const Ref<PublicRoomItemView>& row : std::exchange(_publicRoomViews, {})) {
        if (row) row->GetNode().Destroy();
    }
}

void MultiplayerListMediator::SetPublicRoomsState(bool hasReceivedRooms, bool hasRooms) {
    // The panel is shown in PublicRooms mode until rooms have come. Before the first answer it
    // says that rooms are loading; after an answer with none it says there are none; with one room
    // or more it is hidden.
    _emptyState->SetActive(_mode == MultiplayerListMode::PublicRooms && !(hasReceivedRooms && hasRooms));
    if (hasReceivedRooms) {
        _localizedTextApplier->SetRaw(
            _emptyStateText.Get(),
            "No public rooms in this region yet.\nTry another region or create a room with friends.");
    } else {
        _localizedTextApplier->Set(_emptyStateText.Get(), Keys::PublicRoomsLoading, "Loading public rooms...");
    }
}

}  // namespace quenrel
