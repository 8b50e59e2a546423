// The half of RealtimeMultiplayerService that passes on what is drawn, and who draws it.
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeDrawingSnapshotDto.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"

namespace quenrel {

void RealtimeMultiplayerService::ReceiveCall(const RoomCall&) {}
void RealtimeMultiplayerService::PublishCapabilities() {}
void RealtimeMultiplayerService::RequestSnapshotFromMaster() {}
void RealtimeMultiplayerService::ClearDrawing() {}

bool RealtimeMultiplayerService::PreparePartAssignmentForStart(int, bool, bool&, int&) { return false; }
bool RealtimeMultiplayerService::PublishOrderPartAssignmentFallback(int&) { return false; }
bool RealtimeMultiplayerService::AcceptCurrentPartAssignment(int, int&, int&) { return false; }
bool RealtimeMultiplayerService::HasAllPlayersAcceptedCurrentPartAssignment() { return false; }
bool RealtimeMultiplayerService::TryResolveAssignedPartIndex(int, int&) { return false; }

void RealtimeMultiplayerService::SendBeginLine(Vec3, float, Color, int, const std::string&, int, int, LineDrawnType) {}
void RealtimeMultiplayerService::SendAppendLine(std::span<const float>, std::span<const float>) {}
void RealtimeMultiplayerService::SendEndLine(int) {}
void RealtimeMultiplayerService::SendRemoveLine(int) {}
void RealtimeMultiplayerService::SendProgress(float) {}
void RealtimeMultiplayerService::SendEmoji(int) {}
void RealtimeMultiplayerService::SendDrawStats(const DrawStatsDTO&) {}
void RealtimeMultiplayerService::SendFinalStroke(const FinalStrokeData&) {}
void RealtimeMultiplayerService::SendFinalAnimationPlan(int, const FinalDrawingAnimationPlan*) {}
std::map<int, DrawStatsDTO> RealtimeMultiplayerService::GetAllStats() const { return {}; }
RealtimeDrawingSnapshotDto RealtimeMultiplayerService::BuildDrawingSnapshot() const { return {}; }
bool RealtimeMultiplayerService::ApplyDrawingSnapshot(const RealtimeDrawingSnapshotDto&) { return false; }
int RealtimeMultiplayerService::GetDrawingSnapshotRevision() const { return 0; }

}  // namespace quenrel
