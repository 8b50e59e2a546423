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
    // Stored even if it can't be sent. Whether the player may paint it.
    bool SendFinalStroke(FinalStrokeData stroke);
    void SendPlan(const FinalDrawingAnimationPlan& plan);
    void Begin();  // the match, once: what was scribbled in the lobby is no part of the picture
    void Clear();  // also what is kept for a return

    RealtimeRpcSender sender;
    RealtimeDrawingStateStore store;
    RealtimeDrawingMessagesService messages{sender, store};
    RealtimeFinalStrokeTransfer strokes{sender};
    RealtimeFinalAnimationPlanTransfer plans{sender};
    RealtimeSnapshotTransferService snapshots{sender, store};

private:
    void OnJoinedRoom();
    void OnPlayerEntered(const RealtimePlayer& player);
    void DropTransfers();
    void ForgetWhoHasNoSeat();
    Task<> UpdateWhileInRoom();
    void ReceiveText(std::string_view method, std::string_view json, const RealtimePlayer& from);
    void ReceiveNumbers(std::string_view method, const std::vector<RoomValue>& arguments, const RealtimePlayer& from);
    void OnStrokeReceived(int player, FinalStrokeData stroke);
    void OnSnapshotReceived(RealtimeDrawingSnapshotDto snapshot);
    void OnPlanReceived(int player, const FinalDrawingAnimationPlan& plan);
    std::string IdOf(int player) const;

    IRealtimeMultiplayerService& _service;
    std::string _ticket;     // of the stay that the store is about
    bool _hasBegun = false;  // its match
};

}  // namespace quenrel
