/*
 * Turns lists of requests and friends into rows on the screen, and taps on those rows back into
 * events. Construct has to come first, because Render takes its texts from the localization
 * service stored there. Render compares the new lists with the standing rows by uid, so rows are
 * kept, moved, filled again or destroyed as needed. The loading and unreachable states are a
 * Render with empty lists, with another text put over it afterwards.
 */
#include "Game/Achievement/FriendsTab/ProfileFriendsTabWidget.h"

#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace Keys = LocKeys::Friends;

// Moves the old rows aside into before and takes back those still wanted. What is left there at
// the end has no item any more and is destroyed.
template <class Row, class Item>
template <class Fill>
void ProfileFriendsTabWidget::Rows<Row, Item>::Show(const std::vector<Item>& items, Node* list,
                                                    const TemplateRef& rowTemplate, Fill fill) {
    if (!list || !rowTemplate) return;
    auto before = std::exchange(byUid, {});
    for (const Item& item : items) {
        // An item without a uid, or with one already placed, gets no row, so the size of byUid is
        // also the number of rows placed so far.
        if (item.Uid.empty() || byUid.contains(item.Uid)) continue;
        // For a new uid extract gives an empty handle, and inserting that does nothing. The line
        // below then makes an entry with a null row, which asks for an instance.
        byUid.insert(before.extract(item.Uid));
        auto& [row, shown] = byUid[item.Uid];
        if (!row) row = rowTemplate->Instantiate<Row>(list);
        // A row left alone here also keeps its loading look, since that is cleared by Init.
        if (shown != item) fill(*row, shown = item, NameOrShortId(item.Title, item.Uid));
        // Unwanted rows still stand in the list at this point. With A, B, C shown and B, C wanted,
        // B moves to 0 (B, A, C), C moves to 1 (B, C, A), and A is destroyed after the loop.
        const size_t place = byUid.size() - 1;
        if (list->Children()[place] != &row->GetNode()) row->GetNode().SetSiblingIndex(static_cast<int>(place));
    }
    for (const auto& [uid, gone] : before) gone.first->GetNode().Destroy();
}

void ProfileFriendsTabWidget::Construct(ILocalizationService* localizationService) {
    _loc = localizationService;
    if (_inviteByLinkButton) _inviteByLinkButton->Clicked.Subscribe(this, [this] { InviteByLinkClicked.Raise(); });
    if (_blockedUsersButton) _blockedUsersButton->Clicked.Subscribe(this, [this] { BlockedUsersClicked.Raise(); });
    if (_inviteButtonText) _inviteButtonText->SetText(_loc->Get(Keys::InviteFriend, "Invite Friend"));
    if (_blockedUsersButtonText) _blockedUsersButtonText->SetText(_loc->Get(Keys::BlockedUsers, "Blocked Users"));
    // Rendering empty lists brings up the text about having no friends, so ShowState has to follow
    // to hide it.
    ApplyEmptyState();
    ShowState("");
}

void ProfileFriendsTabWidget::UnsubscribeAll(const void* owner) {
    const auto leave = [owner](auto&... events) { (events.UnsubscribeAll(owner), ...); };
    // An event added to the class has to join this list, or its handlers stay when their owner
    // leaves.
    leave(InviteByLinkClicked, BlockedUsersClicked, AcceptIncomingClicked, DeclineIncomingClicked,
          CancelOutgoingClicked, RemoveFriendClicked, BlockFriendClicked, FriendMoreClicked);
}

void ProfileFriendsTabWidget::ShowLoading() {
    ApplyEmptyState();
    ShowState(_loc->Get(Keys::Loading, "Loading friends..."));
}

void ProfileFriendsTabWidget::ShowUnreachable() {
    ApplyEmptyState();
    ShowState(_loc->Get(Keys::NetworkError, "Network error. Please try again"));
}

void ProfileFriendsTabWidget::Render(const std::vector<ProfileFriendRequestItemData>& incoming,
                                     const std::vector<ProfileFriendRequestItemData>& outgoing,
                                     const std::vector<ProfileFriendItemData>& friends, bool hasBlockedUsers) {
    const bool isEmpty = incoming.empty() && outgoing.empty() && friends.empty();
    ShowState(isEmpty ? _loc->Get(Keys::Empty, "You have not added any friends yet.") : "");
    if (_blockedUsersButton) _blockedUsersButton->GetNode().SetActive(hasBlockedUsers);
    ShowSection(_incomingSectionRoot.Get(), _incomingTitleText.Get(), Keys::Incoming, "Incoming - {count}",
                incoming.size());
    ShowSection(_outgoingSectionRoot.Get(), _outgoingTitleText.Get(), Keys::Outgoing, "Outgoing - {count}",
                outgoing.size());
    ShowSection(_friendsSectionRoot.Get(), _friendsTitleText.Get(), Keys::FriendsList, "Friends - {count}",
                friends.size());

    // The argument is copied, because a tap comes after the lists given to Render may be gone. The
    // event is only referred to, so these actions mustn't run once the widget is destroyed.
    const auto raising = [](const auto& event, auto argument) { return [&event, argument] { event.Raise(argument); }; };
    _incoming.Show(incoming, _incomingListRoot.Get(), _incomingRow, [&](auto& row, auto& item, const auto& title) {
        row.Init(title, _loc->Get(Keys::Accept, "Accept"), _loc->Get(Keys::Decline, "Decline"),
                 raising(AcceptIncomingClicked, item.Uid), raising(DeclineIncomingClicked, item.Uid));
    });
    _outgoing.Show(outgoing, _outgoingListRoot.Get(), _outgoingRow, [&](auto& row, auto& item, const auto& title) {
        row.Init(title, _loc->Get(Keys::Cancel, "Cancel"), raising(CancelOutgoingClicked, item.Uid));
    });
    _friends.Show(friends, _friendsListRoot.Get(), _friendRow, [&](auto& row, auto& item, const auto& title) {
        row.Init(title, item.IsOnline, item.AvatarSprites, raising(FriendMoreClicked, item));
    });
}

void ProfileFriendsTabWidget::ShowSection(Node* section, Label* title, const char* key, const char* fallback,
                                          size_t count) {
    if (section) section->SetActive(count > 0);
    if (title) title->SetText(_loc->Format(key, fallback, {{"count", std::to_string(count)}}));
}

void ProfileFriendsTabWidget::ShowState(const std::string& text) {
    if (_stateRoot) _stateRoot->SetActive(!text.empty());
    if (_stateText) _stateText->SetText(text);
}

}  // namespace quenrel
