/*
 * Decides when the create form and the join form may be sent, and turns a click into one event
 * with cleaned values. Edits, privacy changes and SetBusy all end in RefreshButtons, which works
 * out both buttons anew from what the fields hold. Privacy is one state for both forms:
 * IsPasswordNeeded reads it, and the password fields, the public label and the buttons follow.
 * Construct has to run before clicks or edits have an effect. Until
 * ConfigurePrivateRoomAvailability allows a choice, a password is needed. A pasted link skips the
 * join event and goes out through Links::Opened.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerCreateJoinRoomMediator.h"

#include <algorithm>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;

constexpr size_t kShortestName = 3, kLongestName = 32;
constexpr double kSecondsBetweenJoins = 0.5;

bool MayStandInName(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-';
}

// A pasted link works like one that is tapped, also with the message around it or behind a name that was there before.
std::string LinkIn(std::string_view text) {
    const size_t at = text.rfind("://");
    if (at == text.npos) return {};
    const std::string_view rest = text.substr(at);
    // The link ends at the first blank, control character or byte outside ASCII, so the rest of a
    // message in any script falls away.
    const auto end = std::ranges::find_if(rest, [](char c) { return c <= ' ' || c > '~'; });
    // Whatever scheme stood before "://" is replaced by the game's own, so a web link and an app
    // link come out alike.
    const std::string link = "quenrel" + std::string(rest.begin(), end);
    // Punctuation of the sentence around the link is cut off. The search can't fail, because the
    // letters of the scheme are always there to be found.
    return link.substr(0, link.find_last_not_of(".,!?)") + 1);
}

}  // namespace

// Each run of other characters becomes one "_", and a typed "_" counts as such a character too. "
// Tom's  room! " is trimmed, turns into "Tom_s_room_" and ends as "Tom_s_room". A name of symbols
// alone ends empty, which callers have to expect.
std::string MultiplayerCreateJoinRoomMediator::SanitizeRoomName(std::string_view raw) {
    std::string name;
    for (const char c : Trim(raw)) {
        if (MayStandInName(c)) {
            // This goes byte by byte, so a letter of several bytes, or a whole word of them, also
            // shrinks to a single "_".
            name += c;
        } else if (!name.ends_with('_')) {
            name += '_';
        }
    }
    name.resize(std::min(name.size(), kLongestName));
    // This comes after the cut to 32, which may itself leave a "_" at the end. Removing one is
    // enough, since two never stand together.
    if (name.ends_with('_')) name.pop_back();
    return name.starts_with('_') ? name.substr(1) : name;
}

void MultiplayerCreateJoinRoomMediator::Construct(ILocalizedTextApplier* localizedTextApplier) {
    using Self = MultiplayerCreateJoinRoomMediator;
    ApplyLocalization(*localizedTextApplier);
    // The default is set silently and before the subscription below, so nobody hears of it as a
    // player's choice.
    SetForceSameDrawing(true);
    _createRoomButton->Clicked.Subscribe(this, &Self::OnCreateClicked);
    _joinRoomButton->Clicked.Subscribe(this, &Self::OnJoinClicked);
    _privateRoomToggle->Changed.Subscribe(this, &Self::OnPrivacyChanged);
    _forceSameDrawingToggle->Changed.Subscribe(this, [this](bool on) { OnForceSameDrawingChanged.Raise(on); });
    for (const Ref<InputField>& field :
         {_createRoomNameInput, _createRoomPasswordInput, _joinRoomNameInput, _joinRoomPasswordInput}) {
        field->Changed.Subscribe(this, [this](const std::string&) { RefreshButtons(); });
    }
    // Comes last, so that the fields and both buttons match the privacy state from the start,
    // before the first edit.
    ApplyPrivacyDisplay();
}

void MultiplayerCreateJoinRoomMediator::ApplyLocalization(ILocalizedTextApplier& texts) {
    texts.Set(_createTitleText.Get(), Keys::CreateTitle, "Create Room");
    texts.Set(_joinTitleText.Get(), Keys::JoinTitle, "Join Room");
    texts.Set(_createButtonLabel.Get(), Keys::CreateButton, "Create");
    texts.Set(_joinButtonLabel.Get(), Keys::JoinButton, "Join");
    texts.Set(_forceSameDrawingLabel.Get(), Keys::SyncDrawing, "Sync Drawing");
    texts.Set(_publicLabel.Get(), Keys::LabelPublic, "Public");
    texts.SetPlaceholder(_createRoomNameInput.Get(), Keys::LabelRoomName, "Room Name");
    texts.SetPlaceholder(_joinRoomNameInput.Get(), Keys::LabelRoomName, "Room Name");
    texts.SetPlaceholder(_createRoomPasswordInput.Get(), Keys::CreatePasswordPlaceholder, "Password");
    texts.SetPlaceholder(_joinRoomPasswordInput.Get(), Keys::JoinPasswordPlaceholder, "Password");
}

void MultiplayerCreateJoinRoomMediator::SetBusy(bool busy) {
    _busy = busy;
    RefreshButtons();
}

// A link is enough for joining by itself. Otherwise the code needs three characters after
// cleaning, and a password where one is required: "a!" shrinks to "a" and keeps the button off,
// "a!b" becomes "a_b" and passes.
void MultiplayerCreateJoinRoomMediator::RefreshButtons() {
    _createRoomButton->SetInteractable(CanCreate());
    const std::string code = JoinCode();
    const bool lacksPassword = IsJoinPasswordRequired(code) && IsBlank(_joinRoomPasswordInput->GetText());
    const bool isLink = !LinkIn(_joinRoomNameInput->GetText()).empty();
    _joinRoomButton->SetInteractable(!_busy && (isLink || (Utf16Length(code) >= kShortestName && !lacksPassword)));
}

// --- creating --------------------------------------------------------------------------------------------------------

void MultiplayerCreateJoinRoomMediator::SetDefaultRoomName(const std::string& name) {
    _createRoomNameInput->SetText(SanitizeRoomName(name));
}

void MultiplayerCreateJoinRoomMediator::SetDefaultRoomPassword(const std::string& password) {
    _createRoomPasswordInput->SetText(password);
}

void MultiplayerCreateJoinRoomMediator::SetMaxPlayers(int value) {
    // Values out of range are pulled to the nearest end: 0 becomes 2 and 7 becomes 4.
    _playerCount = std::clamp(value, MIN_PLAYERS, MAX_PLAYERS);
}

void MultiplayerCreateJoinRoomMediator::SetForceSameDrawing(bool value) { _forceSameDrawingToggle->SetSilently(value); }

bool MultiplayerCreateJoinRoomMediator::CanCreate() const {
    const bool lacksPassword = IsPasswordNeeded() && IsBlank(_createRoomPasswordInput->GetText());
    return !_busy && SanitizeRoomName(_createRoomNameInput->GetText()).size() >= kShortestName && !lacksPassword;
}

void MultiplayerCreateJoinRoomMediator::OnCreateClicked() {
    // The click is held to the same conditions as the button, so one that arrives while busy or
    // with too short a name raises nothing.
    if (!CanCreate()) return;
    const std::string name = SanitizeRoomName(_createRoomNameInput->GetText());
    // The cleaned name is written back, so the player sees the name that the room is asked for.
    _createRoomNameInput->SetText(name);
    const bool isPublic = !IsPasswordNeeded();
    // The hidden field may still hold a password from private mode; it must not go along with a
    // public room.
    const std::string password = isPublic ? "" : _createRoomPasswordInput->GetText();
    OnCreateRoom.Raise(name, _playerCount, password, isPublic, _forceSameDrawingToggle->IsOn());
}

// --- joining ---------------------------------------------------------------------------------------------------------

std::string MultiplayerCreateJoinRoomMediator::JoinCode() const {
    const std::string_view typed = Trim(_joinRoomNameInput->GetText());
    return LooksLikeInvite(typed) ? std::string(typed) : SanitizeRoomName(typed);
}

bool MultiplayerCreateJoinRoomMediator::IsJoinPasswordRequired(std::string_view code) const {
    // An invite code asks for a password whatever the toggle says, a plain room name only while
    // privacy is on.
    return LooksLikeInvite(code) || IsPasswordNeeded();
}

void MultiplayerCreateJoinRoomMediator::OnJoinClicked() {
    const double now = Time::UnscaledNow();
    // Ignored clicks don't move the time: with clicks at 10.0, 10.3 and 10.6 seconds the second is
    // dropped and the third counts, being 0.6 after the first. The first click ever has nothing to
    // be compared with.
    if (_busy || (_lastJoinClickTime && now - *_lastJoinClickTime < kSecondsBetweenJoins)) return;
    _lastJoinClickTime = now;
    const std::string link = LinkIn(_joinRoomNameInput->GetText());
    // Comes before JoinCode, which would clean the link as if it were a room name and ruin it.
    if (!link.empty()) return Links::Opened().Raise(link);
    const std::string code = JoinCode();
    if (code.empty()) return;
    _joinRoomNameInput->SetText(code);
    const bool needsPassword = IsJoinPasswordRequired(code);
    const std::string password = needsPassword ? _joinRoomPasswordInput->GetText() : "";
    if (needsPassword && IsBlank(password)) return _joinRoomPasswordInput->Focus();
    OnJoinRoom.Raise(code, password);
}

// --- private or public -----------------------------------------------------------------------------------------------

void MultiplayerCreateJoinRoomMediator::ConfigurePrivateRoomAvailability(bool allowed) {
    _canChoosePrivacyMode = allowed;
    // Without a choice the toggle is put on private, silently, so that OnPrivacyChanged doesn't
    // start asking for consent.
    if (!allowed) _privateRoomToggle->SetSilently(true);
    SetPrivacyToggleVisible(true);
}

void MultiplayerCreateJoinRoomMediator::SetPrivacyToggleVisible(bool visible) {
    const bool isOffered = visible && _canChoosePrivacyMode;  // a child never sees it
    // Has to be set before ApplyPrivacyDisplay, because IsPasswordNeeded reads this flag: hiding
    // the toggle makes the forms private even if it was left on public.
    _privateRoomToggle->GetNode().SetActive(isOffered);
    _privateRoomToggle->SetInteractable(isOffered);
    ApplyPrivacyDisplay();
}

bool MultiplayerCreateJoinRoomMediator::IsPasswordNeeded() const {
    return !_canChoosePrivacyMode || !_privateRoomToggle->GetNode().IsSelfActive() || _privateRoomToggle->IsOn();
}

void MultiplayerCreateJoinRoomMediator::ApplyPrivacyDisplay() {
    _createRoomPasswordInputContainer->SetActive(IsPasswordNeeded());
    _joinRoomPasswordInputContainer->SetActive(IsPasswordNeeded());
    _publicLabel->GetNode().SetActive(!IsPasswordNeeded());
    RefreshButtons();
}

void MultiplayerCreateJoinRoomMediator::OnPrivacyChanged(bool isPrivate) {
    // Going private needs no question. Going public does, and where there is no choice or nobody
    // to ask, the answer is private.
    if (isPrivate || !_canChoosePrivacyMode || !OnRequestPublicRoomsConsent.HasSubscribers()) {
        return SettlePrivacy(true);
    }
    _privateRoomToggle->SetSilently(true);  // no room is public before the answer is there
    // Locked until the answer, so a second question can't be raised meanwhile; SettlePrivacy
    // unlocks it.
    _privateRoomToggle->SetInteractable(false);
    OnRequestPublicRoomsConsent.Raise([self = Ref<MultiplayerCreateJoinRoomMediator>(this)](bool consented) {
        // The reference is checked because the panel may be gone when the answer comes; then the
        // answer is dropped.
        if (self) self->SettlePrivacy(!consented);
    });
}

void MultiplayerCreateJoinRoomMediator::SettlePrivacy(bool isPrivate) {
    _privateRoomToggle->SetInteractable(_canChoosePrivacyMode);
    _privateRoomToggle->SetSilently(isPrivate);
    ApplyPrivacyDisplay();
}

}  // namespace quenrel
