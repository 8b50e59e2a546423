#include "Game/Tools/Replay/MatchReplay.h"

#include <ranges>
#include <regex>

#include "Engine/Data/Json.h"
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Tools/Frame/LookPace.h"
#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

namespace {

constexpr float kSecondsAlive = 2.5f;  // the slowest part of any picture has then moved all its way
constexpr float kFinest = 1 / 250.0f;  // line, of the picture's size: writing in a finer one can't be read
constexpr float kTint = 0.3f;

// None when the path is no part's. A match looks below a part's folder at any depth, so the first one in it counts.
std::shared_ptr<const DrawingTemplate> PartAt(const std::string& path) {
    std::smatch names;
    const bool isFound = std::regex_search(path, names, std::regex(R"(([^/]+)/\1_(\d)/)"));
    return isFound ? DrawingTemplate::LoadPart(names[1], std::stoi(names[2])) : nullptr;
}

bool ComesAliveLike(const DrawingTemplate& part, const RemoteDrawingData& drawing) {
    const auto uploaded = [](const FinalDrawingAnimationPlan& plan) { return JsonTrimmer::TrimFloats(ToJson(plan)); };
    return !drawing.FinalAnimationPlan || uploaded(*drawing.FinalAnimationPlan) == uploaded({.Parts = part.Parts()});
}

// The game draws with full colours only. Fainter ink is overlooked, and brighter ink outshines what is beside it.
bool IsWellSeen(const LineDataForSave& line, const Rect& area) {
    const auto& [r, g, b, a] = line.LineColor;
    return line.LineWidth > std::max(area.width, area.height) * kFinest && std::max({r, g, b}) <= 1 && a == 1;
}

// The shade shows white ink on white paper. It changes little by little, or it would hide a pale word in its pattern.
PreparedReplay InPlainSight(PreparedReplay replay) {
    auto strokes = replay.LinesByStep | std::views::values | std::views::join;
    const float turn = 1 / static_cast<float>(std::ranges::distance(strokes));
    float hue = 0;
    for (LinePlaybackInfo& stroke : strokes) {
        stroke.SecPerPoint /= kLookSpeed;
        stroke.Data.LineColor = Lerp(stroke.Data.LineColor, FromHsv({hue, 1, 0.7f}), kTint);
        hue += turn;
    }
    const auto shorten = [&](float& pause) {
        // One that the replay made up may be longer for another ghost.
        pause = replay.UseTimeline ? LookPause(pause) : kLongestLookPause;
    };
    shorten(replay.InitialDelaySec);
    std::ranges::for_each(replay.LinePauses, shorten);
    std::ranges::for_each(replay.StepPauses, shorten);
    return replay;
}

}  // namespace

void MatchReplay::Play(const RemoteDrawingData& drawing, const std::string& path) {
    Stop();
    const auto part = PartAt(path);
    if (!part) throw std::runtime_error("its folder is that of no picture's part");
    if (!ComesAliveLike(*part, drawing)) throw std::runtime_error("it doesn't come alive like its picture");
    const Rect area = AreaOf(drawing);
    const auto isHidden = [&](const LineDataForSave& line) { return IsDrawable(line) && !IsWellSeen(line, area); };
    if (std::ranges::any_of(drawing.Lines, isHidden))
        throw std::runtime_error("some of it is too fine or too faint to be seen here");
    paper->Show(area, LineDrawnTypeUtility::IsNeon(part->Steps().front().settings.LineType()));
    ghost->Construct(&_playback, &_lineTypeSettingsService);
    _routine = StartRoutine(Show(drawing));
}

void MatchReplay::Stop() {
    StopRoutine(_routine);
    ghost->StopDisplay();
    DevicePerformanceManager::ClearForcedTestingProfile();
}

Routine MatchReplay::Show(RemoteDrawingData drawing) {
    const auto isStamped = [](const LineDataForSave& line) { return LineDrawnTypeUtility::IsStamp(line.LineType); };
    // A middling device shows all that a strong one does, and more: its brushes leave wider gaps.
    for (const PerformanceLevel level : {PerformanceLevel::Low, PerformanceLevel::Medium}) {
        if (level == PerformanceLevel::Low && std::ranges::none_of(drawing.Lines, isStamped)) continue;
        DevicePerformanceManager::ForceLevelForTesting(level);
        ghost->SetPreparedReplay(InPlainSight(PrepareReplay(drawing, 0, level)));
        ghost->StartDisplay(std::make_shared<RemoteDrawingData>(drawing));
        while (!ghost->IsCompleted()) co_await NextFrame{};
        co_await Seconds{kSecondsAlive};
    }
    OnAllShown.Raise();
}

}  // namespace quenrel
