// The half of RealtimeMultiplayerService that passes on what is drawn, and who draws it.
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"

namespace quenrel {

// --- who draws which part --------------------------------------------------------------------------------------------

bool RealtimeMultiplayerService::PreparePartAssignmentForStart(int totalParts, bool preferRandom, bool& randomMode,
                                                               int& version) {
    // When no call can be sent, the result is the same as when there is no assignment: false, with
    // randomMode false and version 0. Both arguments are written in either case.
    const auto published =
        CanSendRoomRpc() ? _partAssignment.PrepareAssignmentForStart(totalParts, preferRandom) : std::nullopt;
    randomMode = published && published->randomMode;
    version = published ? published->version : 0;
    return published.has_value();
}

bool RealtimeMultiplayerService::PublishOrderPartAssignmentFallback(int& version) {
    // 0 stands for no version, so an order that was published has a version above 0.
    version = CanSendRoomRpc() ? _partAssignment.PublishOrderFallback().value_or(0) : 0;
    return version > 0;
}

bool RealtimeMultiplayerService::AcceptCurrentPartAssignment(int totalParts, int& acceptedPart, int& acceptedVersion) {
    const auto accepted = CanSendRoomRpc() ? _partAssignment.AcceptCurrentAssignment(totalParts) : std::nullopt;
    // Part indices count from 0, so "none" has to be -1.
    acceptedPart = accepted ? accepted->partIndex : -1;
    acceptedVersion = accepted ? accepted->version : 0;
    return accepted.has_value();
}

// False can also mean that there is no way to send calls just now, and not only that somebody has
// yet to accept.
bool RealtimeMultiplayerService::HasAllPlayersAcceptedCurrentPartAssignment() {
    return CanSendRoomRpc() && _partAssignment.HasAllPlayersAcceptedCurrentAssignment();
}

bool RealtimeMultiplayerService::TryResolveAssignedPartIndex(int totalParts, int& part) {
    // Part 0 is a real part and gives true; -1 means that no part could be found for the local
    // player.
    part = CanSendRoomRpc() ? _partAssignment.TryResolveLocalRandomPartIndex(totalParts).value_or(-1) : -1;
    return part >= 0;
}

// --- drawing ---------------------------------------------------------------------------------------------------------

void RealtimeMultiplayerService::SendBeginLine(Vec3 point, float width, Color color, const std::string& sortingLayer,
                                               int sortingOrder, int stepIndex, LineDrawnType lineType) {
    _drawing.messages.SendBeginLine(point, width, color, sortingLayer, sortingOrder, stepIndex, lineType);
}

void RealtimeMultiplayerService::SendAppendLine(std::span<const float> xs, std::span<const float> ys) {
    _drawing.messages.SendAppendLine(xs, ys);
}

void RealtimeMultiplayerService::SendFinalAnimationPlan(const FinalDrawingAnimationPlan* plan) {
    // Without a plan nothing is sent, and the others are not told of it.
    if (plan) _drawing.SendPlan(*plan);
}

void RealtimeMultiplayerService::ApplyDrawingSnapshot(const RealtimeDrawingSnapshotDto& snapshot) {
    _drawing.store.ApplySnapshot(snapshot);
}

}  // namespace quenrel
