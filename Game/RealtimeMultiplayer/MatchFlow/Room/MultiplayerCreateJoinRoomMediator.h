#pragma once

#include <functional>
#include <optional>

#include "Engine/UI/Widgets.h"

namespace quenrel {

class ILocalizedTextApplier;

// The two forms of the room screen. It knows when each is filled in well enough, and raises one event for a request.
class MultiplayerCreateJoinRoomMediator : public Component {
public:
    static constexpr int MIN_PLAYERS = 2, MAX_PLAYERS = 4;

    // Room name, player count, password (empty for a public room), whether it is public, whether all draw the same.
    Event<const std::string&, int, const std::string&, bool, bool> OnCreateRoom;
    Event<const std::string&, const std::string&> OnJoinRoom;      // room name or invite code, password or nothing
    Event<std::function<void(bool)>> OnRequestPublicRoomsConsent;  // the answer may outlive the panel
    Event<bool> OnForceSameDrawingChanged;

    // At most 32 letters, digits, "-" and single "_".
    static std::string SanitizeRoomName(std::string_view raw);

    void Construct(ILocalizedTextApplier* localizedTextApplier);
    void SetDefaultRoomName(const std::string& name);
    void SetDefaultRoomPassword(const std::string& password);
    void SetMaxPlayers(int value);
    void SetForceSameDrawing(bool value);
    void ConfigurePrivateRoomAvailability(bool allowed);  // whether a room may be made public
    void SetPrivacyToggleVisible(bool visible);
    void SetBusy(bool busy);

    FIELDS(_createTitleText, _createRoomNameInput, _createRoomPasswordInputContainer, _createRoomPasswordInput,
           _privateRoomToggle, _publicLabel, _forceSameDrawingToggle, _forceSameDrawingLabel, _createRoomButton,
           _createButtonLabel, _joinTitleText, _joinRoomNameInput, _joinRoomPasswordInputContainer,
           _joinRoomPasswordInput, _joinRoomButton, _joinButtonLabel)

private:
    void ApplyLocalization(ILocalizedTextApplier& texts);
    bool IsPasswordNeeded() const;
    std::string JoinCode() const;  // an invite code as it was typed, or a name in the form that Create gives it
    bool IsJoinPasswordRequired(std::string_view code) const;
    bool CanCreate() const;
    void RefreshButtons();
    void ApplyPrivacyDisplay();
    void OnPrivacyChanged(bool isPrivate);
    void SettlePrivacy(bool isPrivate);
    void OnCreateClicked();
    void OnJoinClicked();

    Ref<Label> _createTitleText, _createButtonLabel, _publicLabel, _forceSameDrawingLabel;
    Ref<InputField> _createRoomNameInput, _createRoomPasswordInput;
    Ref<Toggle> _privateRoomToggle, _forceSameDrawingToggle;
    Ref<Label> _joinTitleText, _joinButtonLabel;
    Ref<InputField> _joinRoomNameInput, _joinRoomPasswordInput;
    Ref<Node> _createRoomPasswordInputContainer, _joinRoomPasswordInputContainer;
    Ref<Button> _createRoomButton, _joinRoomButton;

    bool _busy = false;
    bool _canChoosePrivacyMode = false;
    int _playerCount = MIN_PLAYERS;
    std::optional<double> _lastJoinClickTime;
};

}  // namespace quenrel
