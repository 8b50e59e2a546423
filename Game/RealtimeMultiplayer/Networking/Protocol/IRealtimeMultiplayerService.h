// Drawing together at the same time: regions, rooms, and what the players in a room tell each other.
//
//   _realtime->Initialize(nickname);
//   _realtime->JoinRoomByInvite(code, password);  // OnLocalPlayerJoinedRoomEvent, if all goes well
//
// Failures arrive as events and are never thrown. Outside a room nothing is sent. All is for the main thread, except
// where it says otherwise.
#pragma once

#include <span>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/Event.h"
#include "Engine/Base/Math.h"
#include "Game/RealtimeMultiplayer/Networking/Client/ClientState.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeMessages.h"

namespace quenrel {

enum class LineDrawnType;
struct FinalDrawingAnimationPlan;
struct FinalStrokeData;
struct RealtimeDrawingSnapshotDto;

struct PublicRoomInfoDTO {
    std::string RoomName;
    std::string HostName;
    std::string DrawingId;
    int PlayerCount = 0;
    int MaxPlayers = 0;
    bool HasPassword = false;
    bool IsStarted = false;
    bool operator==(const PublicRoomInfoDTO&) const = default;
};

struct RtPlayerInfo {
    int ActorNumber = 0;
    std::string NickName;
    bool operator==(const RtPlayerInfo&) const = default;
};

class IRealtimeMultiplayerService {
public:
    virtual ~IRealtimeMultiplayerService() = default;

    // --- the connection ----------------------------------------------------------------------------------------------
    Event<DisconnectCause> OnDisconnectedEvent;  // not for those that belong to a change of region

    virtual void Initialize(const std::string& nickname) = 0;  // opens no connection to the rooms
    virtual bool NetworkingEnabled() const = 0;                // these three from any thread
    virtual void SetNetworkingEnabled(bool enabled) = 0;       // off: leaves, disconnects, and ends all waits
    virtual void Disconnect() = 0;

    // --- regions -----------------------------------------------------------------------------------------------------
    Event<const std::vector<std::string>&, const std::string&> OnRegionsReady;  // all codes, and the current one

    virtual std::string CurrentRegion() const = 0;       // where it was last connected, or else is going
    virtual std::string CurrentRegionShort() const = 0;  // where it was last connected
    virtual std::string GetBestRegion() = 0;
    virtual std::vector<std::string> GetAvailableRegions() const = 0;
    virtual Task<bool> SwitchRegionAsync(std::string regionCode, CancelToken ct = {}) = 0;
    // These connect if need be. When the time is up they give the best that is known, which may be nothing.
    virtual Task<std::string> WaitForBestRegionAsync(float timeoutSeconds, CancelToken ct) = 0;
    virtual Task<std::string> PingFreshBestRegionAsync(float timeoutSeconds, CancelToken ct) = 0;
    virtual Task<std::string> WaitForConnectedRegionAsync(float timeoutSeconds, CancelToken ct) = 0;
    virtual Task<std::vector<std::string>> WaitForRegionsAsync(float timeoutSeconds, CancelToken ct) = 0;

    // --- into a room and out of it -----------------------------------------------------------------------------------
    Event<> OnLocalPlayerJoinedRoomEvent;
    Event<const std::string&> OnInviteReady;   // right after that, for who created the room
    Event<const std::string&> OnWrongMessage;  // a wrong password or invite code, or a room that can't be played in
    Event<int16_t, const std::string&> OnJoinRoomFailedEvent;  // a RoomRefusal, or -1 when it came no further
    Event<int16_t, const std::string&> OnCreateRoomFailedEvent;
    Event<> OnLeftRoomEvent;  // however the stay has ended
    Event<const std::vector<PublicRoomInfoDTO>&> OnPublicRoomListChanged;

    // These six from any thread. They connect by themselves.
    virtual void CreateRoom(const std::string& roomName, uint8_t maxPlayers, const std::string& password, bool isPublic,
                            const std::string& drawingId, bool forceSameDrawing) = 0;
    virtual void JoinRoom(const std::string& roomName, const std::string& password) = 0;
    virtual void JoinRoomByInvite(const std::string& invite, const std::string& password) = 0;
    // The ticket of an earlier stay leads back into that very room, as the same player.
    virtual void JoinStartedRoom(const std::string& roomName, const std::string& password,
                                 const std::string& ticket) = 0;
    virtual void JoinStartedRoomByInvite(const std::string& invite, const std::string& password,
                                         const std::string& ticket) = 0;
    virtual void OpenPublicRoomsBrowser(const std::string& regionOverride) = 0;  // only empties the list
    virtual void LeaveRoom() = 0;
    virtual std::string BuildInviteCode(const std::string& roomName, const std::string& password) const = 0;

    // --- the room and its players ------------------------------------------------------------------------------------
    Event<const RealtimePlayer&> OnPlayerEnteredRoomEvent;  // also who is back before the room has missed them
    Event<const RealtimePlayer&> OnPlayerLeftRoomEvent;
    Event<const RealtimePlayer&> OnPlayerPropsUpdated;
    Event<> OnRoomGoFlagChanged;  // whenever it was written

    virtual const RealtimeRoom* CurrentRoom() const = 0;  // none outside a room; not to be kept
    virtual const RealtimePlayer& LocalPlayer() const = 0;
    // Proves in the last room who we are. Only a return gives the same one again. To be kept from others and the log.
    virtual const std::string& Ticket() const = 0;
    virtual int LocalActorNumber() const = 0;  // 0 outside a room
    virtual bool TryGetMyActorNumber(int& actorNumber) const = 0;
    virtual bool TryGetRoomSnapshot(std::vector<RtPlayerInfo>& players, int& playerCount) const = 0;  // by actor number
    virtual bool TryGetPlayerName(int actorNumber, std::string& name) const = 0;  // a name to show even when false
    // The account's. Two players may have the same.
    virtual std::string GetLocalRealtimePlayerId() = 0;
    virtual bool TryGetPlayerRealtimeId(int actorNumber, std::string& id) const = 0;
    virtual bool TryGetForcedDrawingId(std::string& drawingId) const = 0;
    virtual void StartMatch() = 0;  // by the master, once there are two and all are ready
    virtual void SetRoomGo(bool value) = 0;
    virtual void ReopenRoom() = 0;

    // --- players whose calls are not heard ---------------------------------------------------------------------------
    Event<const std::string&, bool> OnBlockListChanged;  // the stable id, and whether it is blocked now

    virtual void BlockPlayer(const RealtimePlayer* player) = 0;
    virtual void UnblockPlayer(const RealtimePlayer* player) = 0;
    virtual void BlockByUserId(const std::string& stableId) = 0;
    virtual void UnblockByUserId(const std::string& stableId) = 0;
    virtual bool IsBlocked(const RealtimePlayer* player) const = 0;
    virtual bool IsBlockedSender(const RoomCall& call) const = 0;

    // --- who draws which part ----------------------------------------------------------------------------------------
    Event<> OnRoomPropsUpdated;  // the assignment was written

    virtual bool PreparePartAssignmentForStart(int totalParts, bool preferRandom, bool& randomMode, int& version) = 0;
    virtual bool PublishOrderPartAssignmentFallback(int& version) = 0;
    virtual bool AcceptCurrentPartAssignment(int totalParts, int& acceptedPart, int& acceptedVersion) = 0;
    virtual bool HasAllPlayersAcceptedCurrentPartAssignment() = 0;
    virtual bool TryResolveAssignedPartIndex(int totalParts, int& part) = 0;

    // --- drawing; a first int, or a record's actorNumber, is the player's own number ---------------------------------
    Event<const BeginLineData&> OnBeginLineReceived;
    Event<const AppendLineData&> OnAppendLineReceived;
    Event<int> OnEndLineReceived;
    // With the finished stroke that is taken back. None is the one being drawn, or one whose record never came.
    Event<int, const FinalStrokeData*> OnRemoveLineReceived;
    Event<int, float> OnProgressReceived;
    Event<int, int> OnEmojiReceived;
    Event<const DrawStatsDTO&> OnDrawStatsReceived;
    Event<const FinalStrokeData&> OnFinalStrokeReceived;
    Event<int, const FinalDrawingAnimationPlan&> OnFinalAnimationPlanReceived;
    // All that one player has drawn, in place of what was known of it: after a return, theirs or ours. Nothing is left
    // of a guest whose seat was taken.
    Event<const RealtimeDrawingSnapshotDto&> OnDrawingSnapshotApplied;

    virtual void SendBeginLine(Vec3 point, float width, Color color, const std::string& sortingLayer, int sortingOrder,
                               int stepIndex, LineDrawnType lineType) = 0;
    virtual void SendAppendLine(std::span<const float> xs, std::span<const float> ys) = 0;
    virtual void SendEndLine() = 0;
    virtual void SendRemoveLine() = 0;  // takes back our latest stroke
    virtual void SendProgress(float progress) = 0;
    virtual void SendEmoji(int emojiId) = 0;
    virtual void SendDrawStats(const DrawStatsDTO& stats) = 0;
    // Whether it is painted as it was drawn. Otherwise it is more than the player's share, and plain ink for everybody.
    virtual bool SendFinalStroke(const FinalStrokeData& stroke) = 0;
    virtual void SendFinalAnimationPlan(const FinalDrawingAnimationPlan* plan) = 0;
    virtual std::map<int, DrawStatsDTO> GetAllStats() const = 0;
    // Everybody's, our own among them, which outlast a broken connection.
    virtual RealtimeDrawingSnapshotDto BuildDrawingSnapshot() const = 0;
    virtual void ApplyDrawingSnapshot(const RealtimeDrawingSnapshotDto& snapshot) = 0;  // of one, without an event
    virtual int GetDrawingSnapshotRevision() const = 0;
    virtual bool IsDrawingSnapshotMissing() const = 0;  // after coming back to a match, until the others have told
};

}  // namespace quenrel
