/*
 * Splits a saved drawing into one context for the player and one for each opponent. The data is
 * moved into its context first and filtered there, because the list of kept strokes points into
 * that same data.
 */
#include "Game/DrawingLibrary/Replay/ReplayParticipantBuilder.h"

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

std::vector<const LineDataForSave*> FilterSavedLines(std::vector<LineDataForSave>& lines) {
    std::vector<const LineDataForSave*> kept;
    for (LineDataForSave& line : lines) {
        if (line.IsDeleted) continue;
        // Points with a NaN or infinite coordinate go, but the stroke stays, even if it has no
        // points left.
        std::erase_if(line.Points, [](Vec3 point) { return !IsFinite(point); });
        // The pointers survive a move of the context, since a moved vector keeps its buffer. In a
        // copy they would still point to the strokes of the original.
        kept.push_back(&line);
    }
    return kept;
}

ReplayParticipantContext CreateLocalParticipant(DrawingData drawing) {
    ReplayParticipantContext player{.Name = "Local", .IsLocal = true, .Data = std::move(drawing)};
    player.SavedLines = FilterSavedLines(player.Data.Lines);
    return player;
}

DrawingData ConvertOpponentToDrawingData(OpponentDrawingData opponent) {
    return {std::move(opponent.Lines), opponent.Neon, opponent.TouchType, std::move(opponent.FinalAnimationPlan), {}};
}

ReplayParticipantContext CreateOpponentParticipant(OpponentDrawingData saved, int index) {
    ReplayParticipantContext opponent{
        .Name = IsBlank(saved.PlayerName) ? "Opponent_" + std::to_string(index) : saved.PlayerName,
        .Index = index,
        .Data = ConvertOpponentToDrawingData(std::move(saved))};
    opponent.SavedLines = FilterSavedLines(opponent.Data.Lines);
    return opponent;
}

}  // namespace

std::vector<ReplayParticipantContext> ReplayParticipantBuilder::Build(DrawingData drawing) {
    // Taken out before the rest of the drawing is moved into the player's context.
    std::vector<OpponentDrawingData> opponents = std::exchange(drawing.Opponents, {});
    std::vector<ReplayParticipantContext> participants;
    participants.reserve(1 + opponents.size());
    participants.push_back(CreateLocalParticipant(std::move(drawing)));
    for (int index = 0; OpponentDrawingData & opponent : opponents) {
        participants.push_back(CreateOpponentParticipant(std::move(opponent), index++));
    }
    return participants;
}

}  // namespace quenrel
