// A real match against three ghosts with the largest records there can be: they cost the player nothing that is felt.
#include <GLES3/gl3.h>

#include <ctime>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Benchmarks/Strokes.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/Robot.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Social/Inbox/IGameInviteInboxController.h"

namespace quenrel {
namespace {

constexpr int kStrokes = 140;  // of 200 points: just under 1 MiB
constexpr int kStrokeMs = 900, kPauseMs = 100;
constexpr double kRecordedSeconds = kStrokes * (kStrokeMs + kPauseMs) / 1000.0;

// Scribbles over each other, all where the player's camera looks: lines and colours in turn.
std::string RecordOf(int part) {
    RemoteDrawingData record;
    for (int i = 0; i < kStrokes; ++i) {
        const bool isFill = i / 2 % 2 == 1;
        const int start = i * (kStrokeMs + kPauseMs) + 300 * part;
        LineDataForSave line{.LineWidth = isFill ? 0.4f : 0.14f,
                             .LineColor = isFill ? Color{1, static_cast<float>(i % 7) / 7, 0.5f, 1} : kBlack,
                             .LineType = isFill ? LineDrawnType::Fill : LineDrawnType::Contour,
                             .SortingOrder = i / 10 * 100 + i % 10,
                             .SortingLayerName = isFill ? "Fill" : "Contour",
                             .StepIndex = i / 10,
                             .DurationMs = kStrokeMs,
                             .StartMs = start,
                             .EndMs = start + kStrokeMs};
        const Vec2 place{static_cast<float>(3 * part - 11 + i % 3), static_cast<float>(i % 5) - 3};
        for (const Vec2 point : Spiral(200, static_cast<uint32_t>(i))) line.Points.push_back(point + place);
        record.Lines.push_back(std::move(line));
    }
    return JsonTrimmer::TrimFloats(JsonConvertor::SerializeObject(record));
}

struct LargeRecords : IFirebaseMultiplayerService {
    bool IsFirebaseReady() const override { return true; }
    void Init() override {}
    Task<bool> WaitUntilReady(CancelToken) override { return FromResult(true); }
    Task<bool> UploadPlayerDrawing(std::string, int, std::string) override { return FromResult(true); }
    Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string, int part, CancelToken) override {
        return FromResult(std::optional(ApprovedPartJson{std::to_string(part), RecordOf(part)}));
    }
};

template <class Work>
double MillisecondsOf(Work work) {
    glFinish();
    const std::clock_t start = std::clock();
    work();
    glFinish();
    return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// Up to the frame in which all begin. Alone, it is the same match with ghosts that were reported in the countdown.
struct Match {
    enum Company { kAlone, kWithGhosts };
    explicit Match(Company company) {
        game.loop.paintEvery = 30;
        game.loop.StepFor(2);
        const auto* drawing = game.services.Get<IDrawingDataService>().GetMultiplayerDrawingById("AnimalTrain");
        game.services.Get<StateMachine>().Enter<MultiplayerDrawBootstrapState>(
            MultiplayerEntryPayload{.drawingConfig = drawing, .localPartIndex = 0});
        if (!game.loop.StepUntil([] { return Ghosts().size() == 3; }))
            throw std::runtime_error("The ghosts are missing");
        if (company == kAlone) std::ranges::for_each(Ghosts(), &RemoteDrawingDisplay::ReportActions);

        game.loop.paintEvery = 1;
        World::Current().Find<MultiplayerDrawHUD>()->OnCountdownComplete.Subscribe(this,
                                                                                   [this] { begun = Time::Now(); });
        while (begun == 0) startingMilliseconds = MillisecondsOf([&] { game.loop.Step(); });
    }
    static std::vector<RemoteDrawingDisplay*> Ghosts() { return World::Current().FindAll<RemoteDrawingDisplay>(); }

    // Only the last two seconds are all painted: time enough for what dries.
    void SkipTo(double second) {
        game.loop.paintEvery = 60;
        game.loop.StepFor(begun + second - 2 - Time::Now());
        game.loop.paintEvery = 1;
        game.loop.StepFor(begun + second - Time::Now());
    }
    // The player draws, on bare paper. Gives the frames until the middle of that stroke is seen.
    int Draw() {
        int frames = 0, allFrames = 0;
        const Rgba8 paper = FrameLoop::ReadPixel(600, 60);
        robot.beforeStep = [&] {
            ++allFrames;
            frames += FrameLoop::ReadPixel(600, 60) == paper;
        };
        robot.Draw(Robot::Tool::Finger, {{400, 60}, {800, 60}}, 600);
        robot.beforeStep = nullptr;
        if (frames == allFrames) throw std::runtime_error("The player's ink never came");
        return frames;
    }

    NewPlayer player;
    GameApp game{
        OpenOffscreen(1280, 720), [](Container& services) {
            services.Single<IFirebaseMultiplayerService>([](Container&) { return std::make_unique<LargeRecords>(); });
        }};
    Robot robot{game.loop};
    double begun = 0, startingMilliseconds = 0;
};

// One frame is easily disturbed, so it is the best of three.
void GhostsBegin(benchmark::State& state) {
    for (auto _ : state) {
        double best[] = {kNoLimit, kNoLimit}, inkFrames[2] = {};
        for (int round = 0; round < 6; ++round) {
            const auto company = static_cast<Match::Company>(round % 2);
            Match match(company);
            best[company] = std::min(best[company], match.startingMilliseconds);
            if (round >= 2) continue;
            match.SkipTo(3);
            inkFrames[company] = match.Draw();
        }
        state.counters["x"] = best[Match::kWithGhosts] / best[Match::kAlone];
        state.counters["frames"] = inkFrames[Match::kWithGhosts] - inkFrames[Match::kAlone];
        state.counters["MiB"] = static_cast<double>(RecordOf(1).size()) / (1 << 20);
    }
}
BENCHMARK(GhostsBegin)->Iterations(1)->Repetitions(1);

// Four seconds hold all kinds of strokes. The player draws round and round meanwhile.
double MillisecondsAFrame(Match& match, double second) {
    std::vector<Vec2> rounds;
    for (float degrees = 0; degrees < 4 * 360; degrees += 6) {
        rounds.push_back(Vec2{300, 360} + (Quat::AboutZ(degrees) * Vec3{60, 0, 0}).XY());
    }
    match.SkipTo(second);
    const int64_t first = Time::Frame();
    const double all = MillisecondsOf([&] { match.robot.Draw(Robot::Tool::Finger, rounds, 377); });
    if (std::ranges::any_of(Match::Ghosts(), &RemoteDrawingDisplay::IsCompleted))
        throw std::runtime_error("A ghost has stopped drawing");
    return all / static_cast<double>(Time::Frame() - first);
}

// Start and end are seconds apart, in which the machine may get busy: each is the best of three matches.
void WholeGhostMatch(benchmark::State& state) {
    for (auto _ : state) {
        double early = kNoLimit, late = kNoLimit;
        for (int round = 0; round < 3; ++round) {
            Match match(Match::kWithGhosts);
            early = std::min(early, MillisecondsAFrame(match, 3));
            late = std::min(late, MillisecondsAFrame(match, kRecordedSeconds - 9));
        }
        state.counters["ms"] = late;
        state.counters["x"] = late / early;
    }
}
BENCHMARK(WholeGhostMatch)->Iterations(1)->Repetitions(1);

// The frames in which all three are in the middle of a stroke, and the player looks on.
void GhostStrokesGrow(benchmark::State& state) {
    for (auto _ : state) {
        Match match(Match::kWithGhosts);
        // The clock for invitations is not theirs, nor are the progress bars, which move every ten seconds.
        match.SkipTo(9);
        match.game.services.Get<IGameInviteInboxController>().Stop();
        match.SkipTo(12);
        const auto areAllGrowing = [] {
            return std::ranges::all_of(Match::Ghosts(), [](const RemoteDrawingDisplay* ghost) {
                const LineMeshRenderer& last = *ghost->GetNode().GetAllBelow<LineMeshRenderer>().back();
                return !last.autoRebuild && last.PositionCount() > 10;
            });
        };
        double frames = 0, allocations = 0;
        for (int frame = 0; frame < 420; ++frame) {
            const bool wereGrowing = areAllGrowing();
            const int64_t before = AllocationCount();
            match.game.loop.Step();
            const auto asked = static_cast<double>(AllocationCount() - before);
            if (wereGrowing && areAllGrowing()) ++frames, allocations += asked;
        }
        state.counters["allocations"] = allocations / frames;
    }
}
BENCHMARK(GhostStrokesGrow)->Iterations(1)->Repetitions(1);

const std::string kOnce = "/iterations:1/repeats:1";
const Figure kFigures[] = {
    Figure::Counter("ghost-record-size", "GhostsBegin" + kOnce, "MiB", 1),
    Figure::Counter("ghost-starting-frame-vs-alone", "GhostsBegin" + kOnce, "x", 2),
    Figure::Counter("ghost-own-ink-later-than-alone", "GhostsBegin" + kOnce, "frames", 0),
    Figure::Counter("ghost-frame-at-the-end", "WholeGhostMatch" + kOnce, "ms"),
    Figure::Counter("ghost-frame-at-the-end-vs-start", "WholeGhostMatch" + kOnce, "x", 1.3),
    Figure::Counter("ghost-frame-while-strokes-grow", "GhostStrokesGrow" + kOnce, "allocations", 0),
};

}  // namespace
}  // namespace quenrel
