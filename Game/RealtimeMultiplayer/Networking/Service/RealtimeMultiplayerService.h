// The one door to drawing together. It holds the services that do the work, hands them what the room client hears, and
// passes their events on. Until it is asked for a room or a region, it opens no connection.
#pragma once

#include <atomic>

#include "Game/RealtimeMultiplayer/Networking/Drawing/SharedDrawing.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RealtimePartAssignmentService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeBlockListService.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeRoomService.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMainThreadQueue.h"

namespace quenrel {

// Only pointers to these two are held, so their names are enough here; code that calls through the
// pointers must include their headers.
class IAvatarService;
class IRealtimePlayerIdentityService;

// The one-line calls go straight to the part that owns the matter, so a change of behaviour
// belongs in that part. The lambdas given to the parts capture this, so the service must stay
// where it was built.
class RealtimeMultiplayerService : public IRealtimeMultiplayerService,
                                   public IRealtimeMainThreadDispatcher,
                                   public Object {
public:
    // The two services may be none.
    RealtimeMultiplayerService(RoomClient* client, IRealtimePlayerIdentityService* identityService,
                               IAvatarService* avatarService);

    using IRealtimeMainThreadDispatcher::RunAsync;
    // For a caller on another thread the queue runs the action in the next frame. Declaring
    // RunAsync here would hide the base's other overloads, such as the one with a result, hence
    // the using line above.
    Task<> RunAsync(std::function<void()> action) override { return _mainThreadQueue.RunAsync(std::move(action)); }

    // An empty nickname becomes Player_ and four digits. A second call with an empty one keeps the
    // name and the id that the first has given.
    void Initialize(const std::string& nickname) override;
    bool NetworkingEnabled() const override { return _networkingEnabled; }
    // Switching off leaves the room, disconnects and cancels actions that still wait for the main
    // thread. The call may come from another thread.
    void SetNetworkingEnabled(bool enabled) override;
    void Disconnect() override;

    std::string CurrentRegion() const override { return _connection.CurrentRegion(); }
    std::string CurrentRegionShort() const override { return _connection.CurrentRegionShort(); }
    std::string GetBestRegion() override { return _connection.GetBestRegion(); }
    std::vector<std::string> GetAvailableRegions() const override { return _connection.GetAvailableRegions(); }
    // Takes the code by value, since the task can go on after the call has returned, when a
    // reference to the caller's text might be dead.
    Task<bool> SwitchRegionAsync(std::string regionCode, CancelToken ct = {}) override;
    Task<std::string> WaitForBestRegionAsync(float timeoutSeconds, CancelToken ct) override;
    Task<std::string> PingFreshBestRegionAsync(float timeoutSeconds, CancelToken ct) override;
    Task<std::string> WaitForConnectedRegionAsync(float timeoutSeconds, CancelToken ct) override;
    Task<std::vector<std::string>> WaitForRegionsAsync(float timeoutSeconds, CancelToken ct) override;

    // The room isn't there yet when this returns: callers wait until CurrentRoom is no longer null
    // or a failure is reported.
    void CreateRoom(const std::string& roomName, uint8_t maxPlayers, const std::string& password, bool isPublic,
                    const std::string& drawingId, bool forceSameDrawing) override;
    void JoinRoom(const std::string& roomName, const std::string& password) override;
    void JoinRoomByInvite(const std::string& invite, const std::string& password) override;
    void JoinStartedRoom(const std::string& roomName, const std::string& password, const std::string& ticket) override;
    void JoinStartedRoomByInvite(const std::string& invite, const std::string& password,
                                 const std::string& ticket) override;
    void OpenPublicRoomsBrowser(const std::string& regionOverride) override;
    void LeaveRoom() override { _room.LeaveRoom(); }
    std::string BuildInviteCode(const std::string& roomName, const std::string& password) const override;

    const RealtimeRoom* CurrentRoom() const override { return _client.CurrentRoom(); }
    const RealtimePlayer& LocalPlayer() const override { return _client.LocalPlayer(); }
    const std::string& Ticket() const override { return _client.Ticket(); }
    int LocalActorNumber() const override { return LocalPlayer().ActorNumber; }
    bool TryGetMyActorNumber(int& actorNumber) const override;
    bool TryGetRoomSnapshot(std::vector<RtPlayerInfo>& players, int& playerCount) const override;
    // Fills name even when it returns false: an unknown actor 7 becomes Player_7, so there is a
    // text to show either way.
    bool TryGetPlayerName(int actorNumber, std::string& name) const override;
    std::string GetLocalRealtimePlayerId() override;
    bool TryGetPlayerRealtimeId(int actorNumber, std::string& id) const override;
    bool TryGetForcedDrawingId(std::string& drawingId) const override { return _room.TryGetForcedDrawingId(drawingId); }
    bool IsForceSameDrawingEnabled() const { return _room.IsForceSameDrawingEnabled(); }
    void SetLocalReady(bool ready) { _room.SetLocalReady(ready); }
    bool IsPlayerReady(const RealtimePlayer* player) const { return RealtimeRoomService::IsPlayerReady(player); }
    void StartMatch() override { _room.StartMatch(); }
    void SetRoomGo(bool value) override { _room.SetRoomGo(value); }
    void ReopenRoom() override { _room.ReopenRoom(); }

    void BlockPlayer(const RealtimePlayer* player) override { _blockList.BlockPlayer(player); }
    void UnblockPlayer(const RealtimePlayer* player) override { _blockList.UnblockPlayer(player); }
    void BlockByUserId(const std::string& stableId) override { _blockList.BlockByUserId(stableId); }
    void UnblockByUserId(const std::string& stableId) override { _blockList.UnblockByUserId(stableId); }
    bool IsBlocked(const RealtimePlayer* player) const override { return _blockList.IsBlocked(player); }
    bool IsBlockedSender(const RoomCall& call) const override { return _blockList.IsBlockedSender(call); }

    bool PreparePartAssignmentForStart(int totalParts, bool preferRandom, bool& randomMode, int& version) override;
    bool PublishOrderPartAssignmentFallback(int& version) override;
    bool AcceptCurrentPartAssignment(int totalParts, int& acceptedPart, int& acceptedVersion) override;
    bool HasAllPlayersAcceptedCurrentPartAssignment() override;
    bool TryResolveAssignedPartIndex(int totalParts, int& part) override;

    void SendBeginLine(Vec3 point, float width, Color color, const std::string& sortingLayer, int sortingOrder,
                       int stepIndex, LineDrawnType lineType) override;
    void SendAppendLine(std::span<const float> xs, std::span<const float> ys) override;
    void SendEndLine() override { _drawing.messages.SendEndLine(); }
    void SendRemoveLine() override { _drawing.messages.SendRemoveLine(); }
    void SendProgress(float progress) override { _drawing.messages.SendProgress(progress); }
    void SendEmoji(int emojiId) override { _drawing.messages.SendEmoji(emojiId); }
    void SendDrawStats(const DrawStatsDTO& stats) override { _drawing.messages.SendDrawStats(stats); }
    bool SendFinalStroke(const FinalStrokeData& stroke) override { return _drawing.SendFinalStroke(stroke); }
    void SendFinalAnimationPlan(const FinalDrawingAnimationPlan* plan) override;
    std::map<int, DrawStatsDTO> GetAllStats() const override { return _drawing.store.GetAllStats(); }
    RealtimeDrawingSnapshotDto BuildDrawingSnapshot() const override { return _drawing.store.BuildSnapshot(); }
    void ApplyDrawingSnapshot(const RealtimeDrawingSnapshotDto& snapshot) override;
    int GetDrawingSnapshotRevision() const override { return _drawing.store.Revision(); }
    bool IsDrawingSnapshotMissing() const override { return _drawing.snapshots.IsMissing(); }

private:
    template <class... Args>
    void PassOn(Event<Args...>& from, Event<Args...>& to) {
        // The target is captured by reference and must outlive the subscription, so pass an event
        // that lives as long as this service, never a local one. The arguments go on as they came
        // and aren't moved.
        from.Subscribe(this, [&to](Args... args) { to.Raise(args...); });
    }
    void ListenToClient();
    void OnMainThread(std::function<void()> action);
    void OnJoinedRoom();
    void OnLeftRoom();
    void OnRoomPropertiesChanged(const Properties& changed);
    void PublishIdentity();
    const RealtimePlayer* FindPlayer(int actorNumber) const;
    // An enabled network isn't enough, since outside a room there is nobody to send to. This is
    // the gate that _drawing gets, stricter than the one for _connection and _room.
    bool CanSendRoomRpc() const { return _networkingEnabled && _client.InRoom(); }

    // A reference although the constructor takes a pointer: unlike the two services below, the
    // client may not be null. It isn't owned, and it must outlive this object, whose parts are
    // handed it too.
    RoomClient& _client;
    IRealtimePlayerIdentityService* _identityService;
    IAvatarService* _avatarService;
    // Atomic because one thread may switch it while another reads it through the gates below. That
    // covers the flag alone: networking can still go off between a check and the step that follows
    // it.
    std::atomic<bool> _networkingEnabled = true;
    RealtimeMainThreadQueue _mainThreadQueue;
    RealtimeConnectionService _connection{_client, [this] { return NetworkingEnabled(); }};
    // Needs _connection, so it must stay declared after it: members are built in the order of
    // their declaration, whatever the initializers say.
    RealtimeRoomService _room{_client, _connection, [this] { return NetworkingEnabled(); }};
    RealtimeBlockListService _blockList;
    // Gets *this while the service is still being built. Its constructor may keep the reference,
    // but mustn't call anything that needs _partAssignment or the constructor's body, which come
    // later.
    SharedDrawing _drawing{*this, _client, [this] { return CanSendRoomRpc(); }};
    RealtimePartAssignmentService _partAssignment{_client};
};

}  // namespace quenrel
