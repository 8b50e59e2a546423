// What the strokes of a live match cost: keeping one more, and telling a returning player all of them.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Network/Loopback.h"
#include "Game/Testing/RoomStrokes.h"

namespace quenrel {
namespace {

constexpr int kPoints = 120;  // 240 such strokes are 0.65 MB of text

// Takes it away again each time, so that it is always the same one in line.
void StoreStrokeNumber(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    RealtimeDrawingStateStore store;
    for (int i = 1; i < count; ++i) store.AddFinalStroke(i % 4 + 1, NumberedStroke(i));
    const FinalStrokeData stroke = NumberedStroke(count);
    for (auto _ : state) {
        store.AddFinalStroke(1, stroke);
        if (store.StrokeCount() != count) state.SkipWithError("It wasn't stored");
        store.RemoveLatestStroke(1);
    }
}
BENCHMARK(StoreStrokeNumber)->Arg(50)->Arg(5000);

const Figure kStore =
    Figure::Ratio("room-stroke-5000th-vs-50th", "StoreStrokeNumber/5000", "StoreStrokeNumber/50", 1.5);

// --- through the server's program and real sockets, at 60 frames a second --------------------------------------------

void SnapshotOf240Strokes(benchmark::State& state) {
    Loopback loopback;
    FrameLoop& loop = loopback.loop;
    LoopbackPlayer master(*loopback.network, loopback.server);
    master.service.CreateRoom("Tigers", 4, "", false, "Tiger", true);
    PlayUntil(loop, [&] { return master.client.InRoom(); });
    master.service.SetRoomGo(true);
    PlayUntil(loop, [&] { return master.client.CurrentRoom()->HasBegun; });  // only what comes later is in the picture
    RealtimeDrawingSnapshotDto drawn{.ownerActorNumber = 1};
    for (int i = 1; i <= 240; ++i) drawn.strokes.push_back(NumberedStroke(i, kPoints));
    master.service.ApplyDrawingSnapshot(drawn);

    std::vector<double> seconds, frames;
    for (auto _ : state) {
        LoopbackPlayer returning(*loopback.network, loopback.server);
        returning.service.JoinStartedRoom("Tigers", "", "");
        PlayUntil(loop, [&] { return returning.client.InRoom(); });  // the request has left in this frame
        const auto asked = std::chrono::steady_clock::now();
        frames.push_back(PlayUntil(loop, [&] { return returning.service.GetDrawingSnapshotRevision() > 0; }));
        seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - asked).count());
        if (returning.service.BuildDrawingSnapshot().strokes.size() != 240) state.SkipWithError("Strokes are missing");
    }
    state.counters["s"] = std::ranges::min(seconds);
    state.counters["ms"] = std::ranges::min(frames);
}
BENCHMARK(SnapshotOf240Strokes)->Iterations(3);

constexpr char kSnapshot[] = "SnapshotOf240Strokes/iterations:3";
const Figure kSnapshotTime = Figure::Counter("room-snapshot-240-strokes", kSnapshot, "s", 0.3);
const Figure kSnapshotFrame = Figure::Counter("room-snapshot-240-strokes-longest-frame", kSnapshot, "ms", 16);

// No frame runs while the message travels: one that waited for a frame at either end would need a second one.
void MessageBetweenTwoFrames(benchmark::State& state) {
    Loopback loopback;
    FrameLoop& loop = loopback.loop;
    LoopbackPlayer sender(*loopback.network, loopback.server), receiver(*loopback.network, loopback.server);
    sender.service.CreateRoom("Tigers", 2, "", false, "Tiger", true);
    PlayUntil(loop, [&] { return sender.client.InRoom(); });
    receiver.service.JoinRoom("Tigers", "");
    PlayUntil(loop, [&] { return receiver.client.InRoom(); });
    int64_t heardIn = 0;
    receiver.service.OnEmojiReceived.Subscribe(&state, [&](int, int) { heardIn = Time::Frame(); });

    std::vector<int64_t> frames;
    for (auto _ : state) {
        const int64_t sentIn = Time::Frame();
        sender.service.SendEmoji(1);
        std::this_thread::sleep_for(std::chrono::microseconds(16'667));
        PlayUntil(loop, [&] { return heardIn > sentIn; });
        frames.push_back(heardIn - sentIn);
    }
    std::ranges::sort(frames);
    state.counters["frames"] = static_cast<double>(frames[frames.size() / 2]);
}
BENCHMARK(MessageBetweenTwoFrames)->Iterations(60);

const Figure kMessage =
    Figure::Counter("room-message-sent-to-handed-over", "MessageBetweenTwoFrames/iterations:60", "frames", 1);

}  // namespace
}  // namespace quenrel
