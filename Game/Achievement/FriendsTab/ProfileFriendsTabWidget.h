#pragma once

#include <map>

#include "Game/Achievement/FriendsTab/ProfileRowViews.h"
#include "Game/Social/Dialogs/FriendItems.h"

namespace quenrel {

class ILocalizationService;

// The friends tab as it is seen: requests that came, requests that were sent, and friends. It decides nothing.
class ProfileFriendsTabWidget : public Component {
public:
    Event<> InviteByLinkClicked, BlockedUsersClicked;
    Event<const std::string&> AcceptIncomingClicked, DeclineIncomingClicked, CancelOutgoingClicked;  // with the uid
    Event<const std::string&> RemoveFriendClicked, BlockFriendClicked;  // unasked; our rows go through a dialog instead
    Event<const ProfileFriendItemData&> FriendMoreClicked;

    void Construct(ILocalizationService* localizationService);
    void UnsubscribeAll(const void* owner);

    void ShowLoading();
    void ShowUnreachable();
    void ApplyEmptyState() { Render({}, {}, {}, false); }
    // A row that is the same as before isn't touched: a refresh never takes a button from under a finger.
    void Render(const std::vector<ProfileFriendRequestItemData>& incoming,
                const std::vector<ProfileFriendRequestItemData>& outgoing,
                const std::vector<ProfileFriendItemData>& friends, bool hasBlockedUsers);

    void SetIncomingLoading(const std::string& uid, bool loading) { _incoming.SetLoading(uid, loading); }
    void SetOutgoingLoading(const std::string& uid, bool loading) { _outgoing.SetLoading(uid, loading); }
    void SetFriendLoading(const std::string& uid, bool loading) { _friends.SetLoading(uid, loading); }

    FIELDS(_inviteByLinkButton, _stateRoot, _stateText, _incomingSectionRoot, _outgoingSectionRoot, _friendsSectionRoot,
           _incomingTitleText, _outgoingTitleText, _friendsTitleText, _incomingListRoot, _outgoingListRoot,
           _friendsListRoot, _incomingRow, _outgoingRow, _friendRow, _blockedUsersButton, _inviteButtonText,
           _blockedUsersButtonText)

private:
    // One section's rows by uid, each with what it shows.
    template <class Row, class Item>
    struct Rows {
        std::map<std::string, std::pair<Ref<Row>, Item>> byUid;

        template <class Fill>
        void Show(const std::vector<Item>& items, Node* list, const TemplateRef& rowTemplate, Fill fill);
        void SetLoading(const std::string& uid, bool loading) {
            if (const auto found = byUid.find(uid); found != byUid.end()) found->second.first->SetLoading(loading);
        }
    };

    void ShowSection(Node* section, Label* title, const char* key, const char* fallback, size_t count);
    void ShowState(const std::string& text);  // hidden without one

    ILocalizationService* _loc = nullptr;
    Ref<Button> _inviteByLinkButton, _blockedUsersButton;
    Ref<Label> _inviteButtonText, _blockedUsersButtonText;
    Ref<Node> _stateRoot;
    Ref<Label> _stateText;
    Ref<Node> _incomingSectionRoot, _outgoingSectionRoot, _friendsSectionRoot;
    Ref<Label> _incomingTitleText, _outgoingTitleText, _friendsTitleText;
    Ref<Node> _incomingListRoot, _outgoingListRoot, _friendsListRoot;
    TemplateRef _incomingRow, _outgoingRow, _friendRow;
    Rows<ProfileIncomingRequestRowView, ProfileFriendRequestItemData> _incoming;
    Rows<ProfileOutgoingRequestRowView, ProfileFriendRequestItemData> _outgoing;
    Rows<ProfileFriendRowView, ProfileFriendItemData> _friends;
};

}  // namespace quenrel
