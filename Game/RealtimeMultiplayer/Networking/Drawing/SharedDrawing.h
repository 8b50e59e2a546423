// The picture that a room draws together, as one game knows it: all calls of the other players come in here, and
// finished strokes go out.
#pragma once

#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingMessagesService.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeSnapshotTransferService.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeTransfers.h"

namespace quenrel {

class IRealtimeMultiplayerService;

class SharedDrawing : public Object {
public:
    // What arrives is raised as the service's events.
    SharedDrawing(IRealtimeMultiplayerService& service, RoomClient& client, std::function<bool()> canSendRoomRpc);

    void Receive(const RoomCall& call);  // one that is unknown or has other arguments is ignored
    // Stored even if it can't be sent. Whether its seat may paint it.
    bool SendFinalStroke(FinalStrokeData stroke);
    void SendPlan(int actorNumber, const FinalDrawingAnimationPlan* plan);
    RealtimeDrawingSnapshotDto BuildSnapshot() const { return store.BuildSnapshot(sender.LocalActorNumber()); }
    bool ApplySnapshot(const RealtimeDrawingSnapshotDto& snapshot);  // whether anything was new
    void Clear();                                                    // also what is kept for a return

    RoomSeats seats;
    RealtimeRpcSender sender;
    RealtimeDrawingStateStore store{seats};
    RealtimeDrawingMessagesService messages{sender, store};
    RealtimeFinalStrokeTransfer strokes{sender};
    RealtimeFinalAnimationPlanTransfer plans{sender};
    RealtimeSnapshotTransferService snapshots{sender, store};

private:
    void OnJoinedRoom();
    void OnLeftRoom();
    void Seat(const RealtimePlayer& player);
    void NoteBeginOfMatch();
    void DropTransfers();
    Task<> UpdateWhileInRoom();
    void ReceiveText(std::string_view method, std::string_view json, int from);
    void ReceiveNumbers(std::string_view method, const std::vector<RoomValue>& arguments, int from);
    void OnStrokeReceived(int actorNumber, const FinalStrokeData& received);
    void OnSnapshotReceived(const RealtimeDrawingSnapshotDto& snapshot);
    void OnPlanReceived(int actorNumber, const FinalDrawingAnimationPlan& plan);
    void OnStatsReceived(const DrawStatsDTO& stats);

    IRealtimeMultiplayerService& _service;
    std::string _roomName;   // the last one
    bool _hasBegun = false;  // its match
};

}  // namespace quenrel
