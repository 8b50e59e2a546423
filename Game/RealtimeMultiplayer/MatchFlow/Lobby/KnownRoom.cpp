#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"

#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"

namespace quenrel {

namespace {

void Fill(std::string& gap, const std::string& value) {
    if (IsBlank(gap)) gap = value;
}

// "Room" is what a room is called whose name was not known.
bool IsRealName(const std::string& name) { return !IsBlank(name) && ToLowerInvariant(Trim(name)) != "room"; }

}  // namespace

void KnownRoom::Open(MultiplayerLobbyPayload payload) {
    Close();
    Facts = std::move(payload);
    const auto session = _recoveryCache->TryPeek();
    if (!Facts.IsRecovery) {
        ForgetRecovery();
    } else if (session && (!IsRealName(Facts.RoomName) || Facts.RoomName == session->RoomName)) {
        FillFrom(*session);
    }

    if (const auto invite = TryParseInvite(Facts.InviteCode)) {
        Fill(Facts.RegionShort, invite->region);
        if (!IsRealName(Facts.RoomName)) Facts.RoomName = invite->room;
    }
    if (const auto* drawing = Facts.EntryPayload.drawingConfig) Fill(Facts.DrawingId, drawing->drawingId);
    Facts.MaxPlayers = std::max(Facts.MaxPlayers > 0 ? Facts.MaxPlayers : Facts.EntryPayload.desiredPlayers, 2);
    Facts.StayInLobbyIfStarted |= Facts.IsRecovery;
    _players.Remember(Facts.CachedPlayers, false);
}

void KnownRoom::FillFrom(const RealtimeLobbyRecoverySession& session) {
    Fill(Facts.RoomName, session.RoomName);
    Fill(Facts.InviteCode, session.InviteCode);
    Fill(Facts.Password, session.Password);
    Fill(Facts.Ticket, session.Ticket);
    Fill(Facts.RegionShort, session.RegionShort);
    Fill(Facts.DrawingId, session.DrawingId);
    if (Facts.CachedPlayers.empty()) Facts.CachedPlayers = session.CachedPlayers;
    if (Facts.MaxPlayers <= 0) Facts.MaxPlayers = session.MaxPlayers;
    Facts.IsPublic |= session.IsPublic;
    Facts.ForceSameDrawing |= session.ForceSameDrawing;
}

void KnownRoom::Close() {
    Facts = {};
    _players = {};
    _seatBeforeStart.reset();
}

// --- what is known ---------------------------------------------------------------------------------------------------

bool KnownRoom::IsJoined() const { return _realtime->CurrentRoom() != nullptr; }

bool KnownRoom::IsBackInMatch() const {
    return IsJoined() && !_progressCache->Ticket.empty() && _progressCache->Ticket == _realtime->Ticket();
}

bool KnownRoom::IsStarted() const {
    return IsBackInMatch() || (IsJoined() && IsPropertyTrue(_realtime->CurrentRoom()->CustomProperties, RoomKeys::Go));
}

int KnownRoom::PlayerCount() const { return IsJoined() ? _realtime->CurrentRoom()->PlayerCount() : 0; }

std::string KnownRoom::Name() const { return IsJoined() ? _realtime->CurrentRoom()->Name : Facts.RoomName; }

std::string KnownRoom::Region() const {
    std::string region = Facts.IsRecovery ? Facts.RegionShort : "";
    Fill(region, _realtime->CurrentRegionShort());
    Fill(region, Facts.RegionShort);
    return NormalizeRegionCode(region);
}

const MultiplayerDrawingConfig* KnownRoom::Drawing() const {
    const auto* drawing = IsBlank(Facts.DrawingId) ? nullptr : _drawings->GetMultiplayerDrawingById(Facts.DrawingId);
    return drawing ? drawing : Facts.EntryPayload.drawingConfig;
}

int KnownRoom::TotalParts() const { return Drawing() ? std::max(Drawing()->totalParts, 1) : 1; }

RememberedPlayers::List KnownRoom::LivePlayers() const {
    RememberedPlayers::List players;
    if (!IsJoined()) return players;
    for (const auto& [actor, player] : _realtime->CurrentRoom()->Players) {
        players.push_back({actor, player.NickName, actor == _realtime->LocalActorNumber()});
    }
    return players;
}

KnownRoom::Seat KnownRoom::LiveSeat() const {
    if (!IsJoined()) return {};
    const auto& players = _realtime->CurrentRoom()->Players;
    const RealtimePlayer& self = _realtime->LocalPlayer();
    return {self.Number, static_cast<int>(std::distance(players.begin(), players.find(self.ActorNumber)))};
}

// --- what is learnt --------------------------------------------------------------------------------------------------

// Who drops out of a match may come back, so the list gets shorter only in a lobby that is still gathering.
void KnownRoom::RememberPlayers() {
    _players.Remember(LivePlayers(), !Facts.IsRecovery && !Facts.StayInLobbyIfStarted && !IsStarted());
    if (IsJoined()) Facts.Ticket = _realtime->Ticket();
    if (IsJoined() && !IsStarted()) _seatBeforeStart = LiveSeat();
}

void KnownRoom::ResolveForcedDrawingIfNeeded() {
    std::string id;
    if (IsBackInMatch() || !_realtime->TryGetForcedDrawingId(id)) return;
    const MultiplayerDrawingConfig* forced = _drawings->GetMultiplayerDrawingById(id);
    if (!forced) {
        return LogWarning(
            "[MultiplayerLobbyState] Forced drawing not found locally. Fallback to local drawing. drawingId=" + id);
    }
    Facts.DrawingId = forced->drawingId;
}

void KnownRoom::NoteLost() {
    Facts.IsRecovery = Facts.StayInLobbyIfStarted = true;
    SaveRecoverySession();
}

void KnownRoom::NoteRejoined() {
    const Properties& properties = _realtime->CurrentRoom()->CustomProperties;
    Facts.IsRecovery = false;
    if (!_realtime->CurrentRoom()->HasBegun) ForgetRecovery();  // a start that went into a dead line was none
    Facts.RoomName = Name();
    if (const bool* isPublic = FindProperty<bool>(properties, RoomKeys::Public)) Facts.IsPublic = *isPublic;
    ResolveForcedDrawingIfNeeded();
}

// --- the way back ----------------------------------------------------------------------------------------------------

void KnownRoom::SaveRecoverySession() {
    const std::string name = Name();
    const bool needsCode = IsBlank(Facts.InviteCode) && !IsBlank(name);
    _recoveryCache->Save({
        .EntryPayload = Facts.EntryPayload,
        .RoomName = name,
        .InviteCode = needsCode ? _realtime->BuildInviteCode(name, Facts.Password) : Facts.InviteCode,
        .Password = Facts.Password,
        .Ticket = Facts.Ticket,
        .DrawingId = Drawing() ? Drawing()->drawingId : Facts.DrawingId,
        .MaxPlayers = Facts.MaxPlayers,
        .IsPublic = Facts.IsPublic,
        .ForceSameDrawing = Facts.ForceSameDrawing,
        .LocalPartIndex = std::max(Facts.EntryPayload.localPartIndex, 0),
        .RegionShort = Region(),
        .CachedPlayers = IsJoined() ? LivePlayers() : Players(),
    });
}

void KnownRoom::ForgetRecovery() {
    _recoveryCache->Clear();
    _progressCache->GiveUp();
}

}  // namespace quenrel
