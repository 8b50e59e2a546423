/*
 * Declares the list screen as a set of events going out and setters coming in. The caller
 * constructs it, subscribes to the events, and then sets mode, count and items. For rooms it calls
 * PreparePublicRoomsList, creates each row under ListContainer and hands it to
 * AddPublicRoomItemView.
 */
#pragma once

#include <array>

#include "Game/Infrastructure/Widgets/HeaderWithFiltersAnimator.h"
#include "Game/Multiplayer/List/MultiplayerDrawingVirtualizedGrid.h"
#include "Game/Multiplayer/List/PublicRoomItemView.h"

namespace quenrel {

class ILocalizedTextApplier;

enum class MultiplayerListMode { Random, Friends, PublicRooms };

// The screen on which one chooses a picture to draw with others, or a public room. It decides nothing: every tap
// becomes an event.
class MultiplayerListMediator : public Component {
public:
    // The range has to match PlayerTabs, which holds one button for each count from 2 to 4. A
    // higher maximum needs another button there.
    static constexpr int MinPlayers = 2, MaxPlayers = 4;

    Event<> ExitToMenuClicked, RandomModeClicked, FriendsModeClicked, PublicRoomsModeClicked;
    Event<int> PlayersCountSelected;
    // The string is a reference, so a listener that goes on working later has to copy it.
    Event<const std::string&> RegionSelected;
    Event<const MultiplayerDrawingConfig*> DrawingClicked, DrawingInfoClicked;
    Event<const PublicRoomInfoDTO&> PublicRoomClicked;

    void Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier, IUIFactory* uiFactory);
    void SetMode(MultiplayerListMode mode);
    void SetPlayersCount(int count);
    void SetDrawingItems(std::vector<const MultiplayerDrawingConfig*> drawings);
    void ClearItems();  // drawings and rooms

    void SetPublicRoomsAvailable(bool available);
    void SetRegions(const std::vector<std::string>& regions, const std::string& currentRegionCode);
    void PreparePublicRoomsList();
    Node* ListContainer() const { return _publicRoomsContainer.Get(); }  // for the rows
    void AddPublicRoomItemView(PublicRoomItemView* view);
    void ClearPublicRoomItems();
    void SetPublicRoomsState(bool hasReceivedRooms, bool hasRooms);

    FIELDS(_canvas, _backButton, _titleText, _randomButton, _friendsButton, _publicRoomsButton, _randomLabel,
           _friendsLabel, _publicRoomsLabel, _players2Button, _players3Button, _players4Button, _players2Label,
           _players3Label, _players4Label, _regionDropdown, _emptyState, _emptyStateText, _headerAnimator, _drawingGrid,
           _gridRoot, _publicRoomsRoot, _publicRoomsContainer)

private:
    // The order matters: the tabs are counted up from MinPlayers, so the first button stands for 2
    // and the last for 4.
    std::array<Button*, 3> PlayerTabs() const {  // from MinPlayers on
        return {_players2Button.Get(), _players3Button.Get(), _players4Button.Get()};
    }
    void ApplyLocalization();
    void ShowPlayerTabs();
    void ShowEmptyList(bool ofRooms);

    Ref<Canvas> _canvas;
    Ref<Button> _backButton;
    Ref<Label> _titleText;
    Ref<Button> _randomButton, _friendsButton, _publicRoomsButton;
    Ref<Label> _randomLabel, _friendsLabel, _publicRoomsLabel;
    Ref<Button> _players2Button, _players3Button, _players4Button;
    Ref<Label> _players2Label, _players3Label, _players4Label;
    Ref<Dropdown> _regionDropdown;
    Ref<Node> _emptyState;
    Ref<Label> _emptyStateText;
    Ref<HeaderWithFiltersAnimator> _headerAnimator;
    Ref<MultiplayerDrawingVirtualizedGrid> _drawingGrid;
    Ref<Node> _gridRoot, _publicRoomsRoot, _publicRoomsContainer;

    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    // The rows added since the last clearing; ClearPublicRoomItems destroys their nodes.
    std::vector<Ref<PublicRoomItemView>> _publicRoomViews;
    // Normalized, without repeats, and in the same order as the options, so the drop-down's index
    // can be used here directly.
    std::vector<std::string> _regionCodes;  // the drop-down's options
    MultiplayerListMode _mode = MultiplayerListMode::Random;
    // Stays within MinPlayers and MaxPlayers, as SetPlayersCount clamps it.
    int _selectedPlayersCount = MinPlayers;
};

}  // namespace quenrel
