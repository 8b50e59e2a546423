/*
 * Fills one row of a player list and animates it: a pop on every Setup, a flash when ready, a
 * short shrink on removal. OnCreated has to come first, since it keeps the resting colour of the
 * name that the other calls go back to. Setup stores the number that the kick and mute clicks
 * report, so a reused row speaks for its latest player. Each animation first stops what still runs
 * on its target.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Room/LobbyPlayerItem.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

void LobbyPlayerItem::OnCreated() {
    _defaultNameColor = _nameText->GetColor();
    if (_kickButton) _kickButton->Clicked.Subscribe(this, [this] { OnKickRequested.Raise(_actorNumber); });
    if (_muteButton) _muteButton->Clicked.Subscribe(this, [this] { OnMuteToggled.Raise(_actorNumber); });
}

void LobbyPlayerItem::Setup(int actorNumber, const std::string& nick, bool isLocal, bool isHost, bool showKickButton) {
    _actorNumber = actorNumber;
    _isLocal = isLocal;
    _isHost = isHost;
    CalmName();
    _nameText->SetText(nick.empty() ? "Player " + std::to_string(actorNumber) : nick);
    _hostBadge->SetActive(isHost);
    if (_kickButton) _kickButton->GetNode().SetActive(showKickButton && !isLocal);
    RefreshBG();
    AnimateAppear();
}

void LobbyPlayerItem::SetReady(bool ready) {
    _isReady = ready;
    // A flash that is cut short would leave the name between two colours, so it goes back to the
    // resting one before a new flash starts.
    CalmName();
    KillTweens(_readyBadge.Get());
    _readyBadge->SetActive(ready);
    if (!ready) return;
    PunchScale(*_readyBadge, {0.12f, 0.12f, 0.12f}, 0.18f, 10, 0.9f);
    // Two loops there and back: 0.15 s to the accent and 0.15 s home again.
    ColorTo(*_nameText, _readyAccent, 0.15f).Loops(2, LoopMode::Yoyo);
}

void LobbyPlayerItem::SetAvatar(const std::vector<AvatarLayerSprite>& sprites) {
    if (sprites.empty()) {
        _avatarPreviewView->Clear();
    } else {
        _avatarPreviewView->ApplySprites(sprites);
    }
}

void LobbyPlayerItem::AnimateRemove(std::function<void()> onComplete) {
    constexpr float kSeconds = 0.12f;
    Node& row = GetNode();
    KillTweens(&row);
    MakeSequence()
        .Append(ScaleTo(row, 0.9f, kSeconds))
        .Join(MoveTo(row, row.LocalPosition() - Vec3{0, 8, 0}, kSeconds))
        .OnComplete(std::move(onComplete));
}

void LobbyPlayerItem::RefreshBG() { _bg->SetColor(_isLocal ? _localBG : _defaultBG); }

void LobbyPlayerItem::AnimateAppear() {
    Node& row = GetNode();
    // A row is set up again at each update, so the pop restarts from 0.92 instead of running
    // against an earlier one.
    KillTweens(&row);
    row.SetLocalScale({0.92f, 0.92f, 1});
    ScaleTo(row, 1, 0.2f).Ease(Easing::OutBack).BoundTo(row, false);  // rows may be set before the panel is shown
}

void LobbyPlayerItem::CalmName() {
    KillTweens(_nameText.Get());
    _nameText->SetColor(_defaultNameColor);
}

}  // namespace quenrel
