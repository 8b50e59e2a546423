#include "Game/Tools/Replay/MatchReplay.h"

#include <ranges>
#include <regex>

#include "Engine/Base/Random.h"
#include "Engine/Data/Json.h"
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

namespace quenrel {

namespace {

constexpr float kSpeed = 3, kLongestWait = 1, kSecondsAlive = 1;
constexpr float kFinest = 1 / 250.0f;  // line, of the picture's size: writing in a finer one can't be read

Rect AreaOf(const PreparedReplay& replay) {
    Bounds area;
    for (const LinePlaybackInfo& stroke : replay.LinesByStep | std::views::values | std::views::join) {
        for (const Vec3 point : stroke.Points) area.Add(point);
    }
    return Rect::Between(area.min.XY(), area.max.XY());
}

// As all are that the game draws, but for the finest in a large picture.
bool AreWellSeen(const std::vector<LineDataForSave>& lines, const Rect& area) {
    return std::ranges::all_of(lines, [finest = std::max(area.width, area.height) * kFinest](const auto& line) {
        const auto& [r, g, b, a] = line.LineColor;
        return line.LineWidth > finest && std::max({r, g, b}) <= 1 && a == 1;
    });
}

bool ComesAliveLike(const DrawingTemplate& part, const RemoteDrawingData& record) {
    const auto uploaded = [](const FinalDrawingAnimationPlan& plan) { return JsonTrimmer::TrimFloats(ToJson(plan)); };
    return !record.FinalAnimationPlan || uploaded(*record.FinalAnimationPlan) == uploaded({.Parts = part.Parts()});
}

// In another shade no ink hides on its like. Pauses that the replay made up may be long ones in another slot.
PreparedReplay InPlainSight(PreparedReplay replay) {
    for (LinePlaybackInfo& stroke : replay.LinesByStep | std::views::values | std::views::join) {
        stroke.SecPerPoint /= kSpeed;
        stroke.Data.LineColor = Lerp(stroke.Data.LineColor, FromHsv({Random::Range(0.0f, 1.0f), 1, 0.7f}), 0.3f);
    }
    const auto shorten = [&](float& pause) {
        pause = replay.UseTimeline ? std::min(pause / kSpeed, kLongestWait) : kLongestWait;
    };
    shorten(replay.InitialDelaySec);
    std::ranges::for_each(replay.LinePauses, shorten);
    std::ranges::for_each(replay.StepPauses, shorten);
    return replay;
}

}  // namespace

void MatchReplay::Play(const std::string& json, const std::string& path) {
    Stop();
    // A match looks below a part's folder at any depth, so the first one in the path counts.
    std::smatch names;
    const bool hasPart = std::regex_search(path, names, std::regex(R"(([^/]+)/\1_(\d)/)"));
    const auto part = hasPart ? DrawingTemplate::LoadPart(names[1], std::stoi(names[2])) : nullptr;
    if (!part) throw std::runtime_error("its folder is that of no picture's part");
    const auto record = std::make_shared<RemoteDrawingData>(ReadRemoteDrawing(json));
    const PreparedReplay replay = PrepareReplay(*record, 0, PerformanceLevel::High);
    if (replay.LinesByStep.empty()) throw std::runtime_error("no stroke of it is drawn");
    if (!ComesAliveLike(*part, *record)) throw std::runtime_error("it doesn't come alive like its picture");
    if (!AreWellSeen(record->Lines, AreaOf(replay))) throw std::runtime_error("some of it can hardly be seen here");
    record->Neon = LineDrawnTypeUtility::IsNeon(part->Steps().front().settings.LineType());  // not as the file says
    ghost->Construct(&_playback, &_lineTypeSettingsService);
    _routine = StartRoutine(PlayOnce(record));
}

void MatchReplay::Stop() {
    StopRoutine(_routine);
    ghost->StopDisplay();
    DevicePerformanceManager::ClearForcedTestingProfile();
}

Routine MatchReplay::PlayOnce(std::shared_ptr<RemoteDrawingData> record) {
    const auto isStamped = [](const LineDataForSave& line) { return LineDrawnTypeUtility::IsStamp(line.LineType); };
    for (const PerformanceLevel level : {PerformanceLevel::Low, PerformanceLevel::High}) {
        if (level == PerformanceLevel::Low && std::ranges::none_of(record->Lines, isStamped)) continue;
        DevicePerformanceManager::ForceLevelForTesting(level);
        const PreparedReplay replay = PrepareReplay(*record, 0, level);
        paper->Show(AreaOf(replay), record->Neon);
        ghost->SetPreparedReplay(InPlainSight(replay));
        ghost->StartDisplay(std::make_shared<RemoteDrawingData>(*record));
        while (!ghost->IsCompleted()) co_await NextFrame{};
        co_await Seconds{kSecondsAlive};
    }
    OnAllShown.Raise();
}

}  // namespace quenrel
