#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingMessagesService.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

bool IsOwnOrNobodys(int actorNumber, int sender) { return actorNumber == sender || actorNumber == 0; }

// What is wrong with the first point that can't be drawn. There are as many x as y.
std::optional<std::string> FindInvalidPoint(std::span<const float> xs, std::span<const float> ys) {
    for (size_t i = 0; i < xs.size(); ++i) {
        if (IsSoundCoordinate(xs[i]) && IsSoundCoordinate(ys[i])) continue;
        return fmt::format("invalid float at index={} x={} y={}", i, xs[i], ys[i]);
    }
    return std::nullopt;
}

// The start of a stranger's text, which must not break the log's line.
std::string Preview(std::string_view json) {
    std::string preview(CutIntoPieces(json, 180).front());
    std::ranges::replace_if(preview, [](unsigned char c) { return c < ' '; }, ' ');
    return preview;
}

}  // namespace

// --- sending -----------------------------------------------------------------------------------------------------

void RealtimeDrawingMessagesService::SendEmoji(int emojiId) {
    _rpcSender.SendToOthers(RealtimeCalls::Emoji, {_rpcSender.LocalActorNumber(), emojiId});
}

void RealtimeDrawingMessagesService::SendProgress(float value) {
    _rpcSender.SendToOthers(RealtimeCalls::Progress, {_rpcSender.LocalActorNumber(), static_cast<double>(value)});
}

void RealtimeDrawingMessagesService::SendDrawStats(DrawStatsDTO stats) {
    if (!_rpcSender.CanSendRoomRpc()) return;
    if (stats.actorNumber == 0) stats.actorNumber = _rpcSender.LocalActorNumber();
    _stateStore.AddOrUpdateStats(stats);
    _rpcSender.SendJsonToOthers(RealtimeCalls::DrawStats, ToJson(stats));
}

void RealtimeDrawingMessagesService::SendBeginLine(Vec3 point, float width, Color color, int actorNumber,
                                                   const std::string& sortingLayer, int sortingOrder, int stepIndex,
                                                   LineDrawnType lineType) {
    const BeginLineData line{.x = point.x,
                             .y = point.y,
                             .lineWidth = width,
                             .r = color.r,
                             .g = color.g,
                             .b = color.b,
                             .a = color.a,
                             .actorNumber = actorNumber,
                             .sortingLayer = sortingLayer,
                             .sortingOrder = sortingOrder,
                             .stepIndex = stepIndex,
                             .lineType = RealtimeBrushNetworkUtility::ToNetworkLineType(lineType)};
    _rpcSender.SendJsonToOthers(RealtimeCalls::BeginLine, ToJson(line));
}

void RealtimeDrawingMessagesService::SendAppendLine(std::span<const float> xs, std::span<const float> ys) {
    if (!_rpcSender.CanSendRoomRpc()) return;
    const auto skip = [](const std::string& why) { LogWarning("[RTM] SendAppendLine skipped: " + why); };
    if (xs.empty() || ys.empty()) return skip("empty arrays");
    if (xs.size() != ys.size()) return skip(fmt::format("length mismatch xs={} ys={}", xs.size(), ys.size()));
    if (const auto invalid = FindInvalidPoint(xs, ys)) return skip(*invalid);
    const AppendLineData points{{xs.begin(), xs.end()}, {ys.begin(), ys.end()}, _rpcSender.LocalActorNumber()};
    _rpcSender.SendJsonToOthers(RealtimeCalls::AppendLine, ToJson(points));
}

void RealtimeDrawingMessagesService::SendEndLine(int actorNumber) {
    _rpcSender.SendToOthers(RealtimeCalls::EndLine, {actorNumber});
}

// Earlier builds hear only who it was, and take that player's latest.
void RealtimeDrawingMessagesService::SendRemoveLine(int actorNumber) {
    if (!_rpcSender.CanSendRoomRpc()) return;
    std::vector<RoomValue> arguments{actorNumber};
    if (const auto stroke = _stateStore.RemoveLatestStroke(actorNumber)) {
        arguments.emplace_back(int64_t{RealtimeDrawingStateStore::NameOf(*stroke)});
    }
    _rpcSender.SendToOthers(RealtimeCalls::RemoveLine, arguments);
}

// For nobody in particular: earlier builds, which would take our latest, leave that alone.
void RealtimeDrawingMessagesService::RepeatOwnUndos() {
    for (const auto& [player, stroke] : _stateStore.BuildSnapshot(0).undone) {
        if (_stateStore.Seats().IsLocal(player))
            _rpcSender.SendToOthers(RealtimeCalls::RemoveLine, {0, int64_t{stroke}});
    }
}

// --- receiving ---------------------------------------------------------------------------------------------------

void RealtimeDrawingMessagesService::HandleReceiveEmoji(int actorNumber, int emojiId, int sender) {
    if (actorNumber == sender) OnEmojiReceived.Raise(actorNumber, emojiId);
}

void RealtimeDrawingMessagesService::HandleReceiveProgress(int actorNumber, double value, int sender) {
    if (actorNumber == sender) OnProgressReceived.Raise(actorNumber, static_cast<float>(std::clamp(value, 0.0, 1.0)));
}

void RealtimeDrawingMessagesService::HandleReceiveDrawStats(std::string_view json, int sender) {
    const auto stats = ReadPeerRecord<DrawStatsDTO>(json, "[RTM] OnReceiveDrawStats parse failed: ");
    if (!stats || !IsOwnOrNobodys(stats->actorNumber, sender) || !IsSound(*stats)) return;
    _stateStore.AddOrUpdateStats(*stats);
    OnDrawStatsReceived.Raise(*stats);
}

void RealtimeDrawingMessagesService::HandleReceiveBeginLine(std::string_view json, int sender) {
    const auto line = ReadPeerRecord<BeginLineData>(json, "[RTM] OnReceiveBeginLine parse failed: ");
    if (line && IsOwnOrNobodys(line->actorNumber, sender) && IsSound(*line)) OnBeginLineReceived.Raise(*line);
}

void RealtimeDrawingMessagesService::HandleReceiveAppendLine(std::string_view json, int sender) {
    const auto skip = [](const std::string& why) { LogWarning("[RTM] OnReceiveAppendLine skipped: " + why); };
    if (json.empty()) return skip("empty json");
    AppendLineData points;
    try {
        points = FromJson<AppendLineData>(json);
    } catch (const JsonError& error) {
        return LogWarning(fmt::format("[RTM] OnReceiveAppendLine parse failed: {}. jsonLen={} preview={}", error.what(),
                                      Utf16Length(json), Preview(json)));
    }
    const auto& [xs, ys, actorNumber] = points;
    if (!IsOwnOrNobodys(actorNumber, sender)) {
        return skip(fmt::format("sender mismatch sender={} dto={}", sender, actorNumber));
    }
    if (xs.empty() || ys.empty()) return skip("empty points arrays");
    if (xs.size() != ys.size()) return skip(fmt::format("length mismatch x={} y={}", xs.size(), ys.size()));
    if (const auto invalid = FindInvalidPoint(xs, ys)) return skip(*invalid);
    OnAppendLineReceived.Raise(points);
}

void RealtimeDrawingMessagesService::HandleReceiveEndLine(int actorNumber, int sender) {
    if (actorNumber == sender) OnEndLineReceived.Raise(actorNumber);
}

void RealtimeDrawingMessagesService::HandleReceiveRemoveLine(int actorNumber, std::optional<uint32_t> stroke,
                                                             int sender) {
    if (actorNumber != sender && !(stroke && actorNumber == 0)) return;
    const std::optional<FinalStrokeData> taken =
        stroke ? _stateStore.RemoveStroke(sender, *stroke) : _stateStore.RemoveLatestStroke(sender);
    if (taken || !stroke) OnRemoveLineReceived.Raise(sender, taken ? &*taken : nullptr);
}

void RealtimeDrawingMessagesService::HandleReceiveFinalStroke(std::string_view json, int sender) {
    auto stroke = ReadPeerRecord<FinalStrokeData>(json, "[RTM] OnReceiveFinalStroke parse failed: ");
    if (!stroke || (stroke->actorNumber > 0 && stroke->actorNumber != sender) || !IsSound(*stroke)) return;
    stroke->actorNumber = sender;
    const int revision = _stateStore.Revision();
    stroke->isPlain = !_stateStore.AddFinalStroke(sender, *stroke);
    if (_stateStore.Revision() != revision) OnFinalStrokeReceived.Raise(*stroke);
}

}  // namespace quenrel
