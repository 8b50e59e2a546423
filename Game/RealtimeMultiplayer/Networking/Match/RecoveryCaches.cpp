/*
 * Keeps what is needed to get back into a lobby or to restore a player's progress. The lobby
 * session is stamped when saved and dropped when a later query finds it too old, while progress is
 * filed under player number and player id, so either can find it.
 */
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"

#include <algorithm>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"

namespace quenrel {

void RealtimeLobbyRecoveryCache::Save(RealtimeLobbyRecoverySession session) {
    // A session that could not lead back to a room is ignored, and the one saved before stays.
    if (!session.EntryPayload || (IsBlank(session.RoomName) && IsBlank(session.InviteCode))) return;
    session.CreatedRealtime = Time::RealNow();
    _session = std::move(session);
}

bool RealtimeLobbyRecoveryCache::HasSession() {
    if (_session && Time::RealNow() - _session->CreatedRealtime > MaxAgeSeconds) Clear();
    return _session.has_value();
}

std::optional<RealtimeLobbyRecoverySession> RealtimeLobbyRecoveryCache::TryPeek() {
    return HasSession() ? _session : std::nullopt;
}

void RealtimeProgressRecoveryCache::Store(int player, const std::string& playerId, float progress) {
    progress = std::clamp(progress, 0.0f, 1.0f);
    if (player > 0) _progressByNumber[player] = progress;
    if (!IsBlank(playerId)) _progressByPlayerId[playerId] = progress;
}

std::optional<float> RealtimeProgressRecoveryCache::TryGet(int player, const std::string& playerId) const {
    // The number goes first; the id helps when the number is unknown.
    if (const auto byNumber = _progressByNumber.find(player); byNumber != _progressByNumber.end())
        return byNumber->second;
    const auto byId = _progressByPlayerId.find(playerId);
    return byId == _progressByPlayerId.end() ? std::nullopt : std::optional(byId->second);
}

void RealtimeProgressRecoveryCache::GiveUp() {
    // Taken out before it is called, so a second GiveUp does not save again.
    const std::function<Task<>()> save = std::exchange(SaveUnfinished, nullptr);
    Clear();
    if (save) RunSafe(save(), "Saving an unfinished part failed");
}

}  // namespace quenrel
