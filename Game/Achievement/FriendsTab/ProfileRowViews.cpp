/*
 * Fills the rows and switches their waiting look. Each Init starts with Begin, which sets the
 * title and ends the loading state, and then Bind connects the actions to the buttons. Labels,
 * buttons and the portrait may be missing from a row, and are then skipped.
 */
#include "Game/Achievement/FriendsTab/ProfileRowViews.h"

#include "Engine/UI/TappedPlaces.h"

namespace quenrel {

void ProfileRowView::SetLoading(bool loading) {
    // Searching below the node finds the buttons of every kind of row, so derived rows needn't
    // list theirs.
    for (Button* button : GetNode().GetAllBelow<Button>()) button->SetInteractable(!loading);
    if (_loadingRoot) _loadingRoot->SetActive(loading);
    if (Group* group = GetNode().Get<Group>()) group->alpha = loading ? 0.65f : 1;
}

void ProfileRowView::Begin(const std::string& title) {
    GetNode().GetOrAdd<Deliberate>();  // a row that goes lets the next one come up under the finger
    if (_titleText) _titleText->SetText(title);
    SetLoading(false);
}

void ProfileRowView::Bind(const Ref<Button>& button, Action action, const Ref<Label>& label, const std::string& text) {
    if (label) label->SetText(text);
    if (!button) return;
    // A button without an action is hidden. The test has to come before the move below, which
    // leaves action unspecified.
    button->GetNode().SetActive(action != nullptr);
    button->Clicked.Subscribe(this, std::move(action));
}

void ProfileFriendRowView::Init(const std::string& title, bool isOnline,
                                const std::vector<AvatarLayerSprite>& avatarSprites, Action onMore) {
    Begin(title);
    Bind(_moreButton, std::move(onMore));
    // The portrait comes last, so that a row without one still gets its button.
    if (!_portrait) return;
    _portrait->SetAvatar(avatarSprites);
    _portrait->SetOnline(isOnline);
}

void ProfileIncomingRequestRowView::Init(const std::string& title, const std::string& acceptLabel,
                                         const std::string& declineLabel, Action onAccept, Action onDecline) {
    Begin(title);
    Bind(_acceptButton, std::move(onAccept), _acceptText, acceptLabel);
    Bind(_declineButton, std::move(onDecline), _declineText, declineLabel);
}

void ProfileOutgoingRequestRowView::Init(const std::string& title, const std::string& cancelLabel, Action onCancel) {
    Begin(title);
    Bind(_cancelButton, std::move(onCancel), _cancelText, cancelLabel);
}

}  // namespace quenrel
