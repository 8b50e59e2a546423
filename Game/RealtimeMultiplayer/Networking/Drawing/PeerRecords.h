// Records that other players send are read and judged here, once. What passes can be drawn, stored and saved.
#pragma once

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"

namespace quenrel {

struct BeginLineData;
struct DrawStatsDTO;
struct FinalDrawingAnimationPlan;
struct FinalStrokeData;

inline constexpr size_t kLongestPeerName = 128;  // bytes of a player's id or a layer's name

// None for an empty text and for null; for one that can't be read also a warning, which begins with `complaint`.
template <class Record>
std::optional<Record> ReadPeerRecord(std::string_view json, std::string_view complaint) {
    if (json.empty()) return std::nullopt;
    try {
        return FromJson<std::optional<Record>>(json);
    } catch (const JsonError& error) {
        LogWarning(std::string(complaint) + error.what());
        return std::nullopt;
    }
}

// No number in it is infinite or absurd, and no text or list longer than any game would make it.
bool IsSound(const BeginLineData& line);
bool IsSound(const FinalStrokeData& stroke);
bool IsSound(const DrawStatsDTO& stats);
bool IsSound(const FinalDrawingAnimationPlan& plan);
bool IsSoundCoordinate(float value);

// One that its sender tells of themselves, and that is sound. None when it speaks for another player.
template <class Record>
std::optional<Record> ReadOwn(std::string_view json, int sender, std::string_view complaint) {
    std::optional<Record> record = ReadPeerRecord<Record>(json, complaint);
    if (!record || (record->actorNumber != 0 && record->actorNumber != sender) || !IsSound(*record))
        return std::nullopt;
    record->actorNumber = sender;
    return record;
}

}  // namespace quenrel
