/*
 * Sends what the local player does as small calls and turns the same calls from others into
 * events. Each call carries its player's number, and the receiving half drops those whose number
 * isn't the sender's. Stats and undos pass through the shared store in both directions, and change
 * it before the call goes out or the event is raised. Lines in progress are only passed on. Points
 * go through the same check on their way out and on their way in.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingMessagesService.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PeerRecords.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

namespace {

// What is wrong with the first point that can't be drawn. There are as many x as y.
std::optional<std::string> FindInvalidPoint(std::span<const float> xs, std::span<const float> ys) {
    // ys is read at the places of xs, so both callers compare the lengths before they come here.
    for (size_t i = 0; i < xs.size(); ++i) {
        if (IsSoundCoordinate(xs[i]) && IsSoundCoordinate(ys[i])) continue;
        return fmt::format("invalid float at index={} x={} y={}", i, xs[i], ys[i]);
    }
    return std::nullopt;
}

// The start of a stranger's text, which must not break the log's line.
std::string Preview(std::string_view json) {
    std::string preview(CutIntoPieces(json, 180).front());
    // The character is taken as unsigned on purpose. As a signed one, each byte of a letter beyond
    // ASCII would be negative, thus less than a space, and would be blanked.
    std::ranges::replace_if(preview, [](unsigned char c) { return c < ' '; }, ' ');
    return preview;
}

}  // namespace

// --- sending -----------------------------------------------------------------------------------------------------

void RealtimeDrawingMessagesService::SendEmoji(int emojiId) {
    _rpcSender.SendToOthers(RealtimeCalls::Emoji, {_rpcSender.LocalNumber(), emojiId});
}

void RealtimeDrawingMessagesService::SendProgress(float value) {
    _rpcSender.SendToOthers(RealtimeCalls::Progress, {_rpcSender.LocalNumber(), static_cast<double>(value)});
}

void RealtimeDrawingMessagesService::SendDrawStats(DrawStatsDTO stats) {
    // Asked before the store is touched, so that stats from outside a room don't get into it.
    if (!_rpcSender.CanSendRoomRpc()) return;
    stats.actorNumber = _rpcSender.LocalNumber();
    _stateStore.AddOrUpdateStats(stats);
    _rpcSender.client.FinishPart();
    _rpcSender.SendJsonToOthers(RealtimeCalls::DrawStats, ToJson(stats));
}

void RealtimeDrawingMessagesService::SendBeginLine(Vec3 point, float width, Color color,
                                                   const std::string& sortingLayer, int sortingOrder, int stepIndex,
                                                   LineDrawnType lineType) {
    // Only x and y of the point travel, its z is left out.
    const BeginLineData line{.x = point.x,
                             .y = point.y,
                             .lineWidth = width,
                             .r = color.r,
                             .g = color.g,
                             .b = color.b,
                             .a = color.a,
                             .actorNumber = _rpcSender.LocalNumber(),
                             .sortingLayer = sortingLayer,
                             .sortingOrder = sortingOrder,
                             .stepIndex = stepIndex,
                             .lineType = RealtimeBrushNetworkUtility::ToNetworkLineType(lineType)};
    _rpcSender.SendJsonToOthers(RealtimeCalls::BeginLine, ToJson(line));
}

void RealtimeDrawingMessagesService::SendAppendLine(std::span<const float> xs, std::span<const float> ys) {
    // Asked first, so that bad points outside a room don't even leave a warning.
    if (!_rpcSender.CanSendRoomRpc()) return;
    const auto skip = [](const std::string& why) { LogWarning("[RTM] SendAppendLine skipped: " + why); };
    if (xs.empty() || ys.empty()) return skip("empty arrays");
    if (xs.size() != ys.size()) return skip(fmt::format("length mismatch xs={} ys={}", xs.size(), ys.size()));
    if (const auto invalid = FindInvalidPoint(xs, ys)) return skip(*invalid);
    const AppendLineData points{{xs.begin(), xs.end()}, {ys.begin(), ys.end()}, _rpcSender.LocalNumber()};
    _rpcSender.SendJsonToOthers(RealtimeCalls::AppendLine, ToJson(points));
}

void RealtimeDrawingMessagesService::SendEndLine() {
    _rpcSender.SendToOthers(RealtimeCalls::EndLine, {_rpcSender.LocalNumber()});
}

// Also while nobody hears it: after the return they are told what is left.
void RealtimeDrawingMessagesService::SendRemoveLine() {
    // A stroke that nobody else has uses up its undo here, without a call. With {true, false} the
    // first undo only drops the false, and the second one takes the stroke before it. Without this
    // the first would take away a stroke that the player still sees.
    if (!wasKept.empty()) {
        const bool hasStroke = wasKept.back();
        wasKept.pop_back();
        if (!hasStroke) return;
    }
    const int self = _rpcSender.LocalNumber();
    std::vector<RoomValue> arguments{self};
    // The name tells the others which stroke to take, even if theirs differ from ours by now. It
    // is a uint32_t and may exceed what an int holds, so it goes as an int64_t. With no stroke in
    // the store only our number is sent.
    if (const auto stroke = _stateStore.RemoveLatestStroke(self)) {
        arguments.emplace_back(int64_t{RealtimeDrawingStateStore::NameOf(self, *stroke)});
    }
    _rpcSender.SendToOthers(RealtimeCalls::RemoveLine, arguments);
}

// --- receiving ---------------------------------------------------------------------------------------------------

void RealtimeDrawingMessagesService::HandleReceiveEmoji(int player, int emojiId, int sender) {
    if (player == sender) OnEmojiReceived.Raise(player, emojiId);
}

void RealtimeDrawingMessagesService::HandleReceiveProgress(int player, double value, int sender) {
    // What lies outside is moved to the nearer end: 1.7 becomes 1, and -0.2 becomes 0.
    if (player == sender) OnProgressReceived.Raise(player, static_cast<float>(std::clamp(value, 0.0, 1.0)));
}

void RealtimeDrawingMessagesService::HandleReceiveDrawStats(std::string_view json, int sender) {
    const auto stats = ReadOwn<DrawStatsDTO>(json, sender, "[RTM] OnReceiveDrawStats parse failed: ");
    if (!stats) return;
    // Stored before the event, so that a listener who looks into the store finds the new stats
    // there.
    _stateStore.AddOrUpdateStats(*stats);
    OnDrawStatsReceived.Raise(*stats);
}

void RealtimeDrawingMessagesService::HandleReceiveBeginLine(std::string_view json, int sender) {
    const auto line = ReadOwn<BeginLineData>(json, sender, "[RTM] OnReceiveBeginLine parse failed: ");
    if (line) OnBeginLineReceived.Raise(*line);
}

// AppendLineData has no IsSound of its own, so its number, lengths and points are checked here one
// by one, and each refusal says why in the log.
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
    // A number of 0 claims nothing. From sender 3, a 0 goes on as 3, while a 2 is dropped.
    const int claimed = std::exchange(points.actorNumber, sender);
    if (claimed != 0 && claimed != sender) {
        return skip(fmt::format("sender mismatch sender={} dto={}", sender, claimed));
    }
    const auto& [xs, ys, _] = points;
    if (xs.empty() || ys.empty()) return skip("empty points arrays");
    // This must come before the points are looked at, since FindInvalidPoint relies on equal
    // lengths.
    if (xs.size() != ys.size()) return skip(fmt::format("length mismatch x={} y={}", xs.size(), ys.size()));
    if (const auto invalid = FindInvalidPoint(xs, ys)) return skip(*invalid);
    OnAppendLineReceived.Raise(points);
}

void RealtimeDrawingMessagesService::HandleReceiveEndLine(int player, int sender) {
    if (player == sender) OnEndLineReceived.Raise(player);
}

void RealtimeDrawingMessagesService::HandleReceiveRemoveLine(int player, std::optional<uint32_t> stroke, int sender) {
    if (player != sender) return;
    // A named stroke is taken wherever it stands in the order. A call without a name takes the
    // latest.
    const std::optional<FinalStrokeData> taken =
        stroke ? _stateStore.RemoveStroke(sender, *stroke) : _stateStore.RemoveLatestStroke(sender);
    // A named stroke that isn't in the store raises nothing, so an undo that comes twice counts
    // once. Without a name the event is raised in any case, with null if nothing was taken. The
    // pointer leads to a local value, so a listener must copy what it wants to keep.
    if (taken || !stroke) OnRemoveLineReceived.Raise(sender, taken ? &*taken : nullptr);
}

}  // namespace quenrel
