// Players of a room, through the server's program and real sockets, at 60 frames a second.
#pragma once

#include <ctime>
#include <thread>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"
#include "Game/Social/Cloud/GameServer.h"
#include "Game/Social/Cloud/OwnServer.h"

namespace quenrel {

// Sets up a networked game to measure: a Loopback holds the server, network and frame loop, and
// each LoopbackPlayer stacks its own connection, sign-in and room client on them. PlayUntil steps
// the shared loop until a condition holds. Players borrow the network and server by reference, so
// the Loopback must be created first and destroyed last.
struct Loopback {
    Loopback() { Files::UseFolders(folder, folder); }
    ~Loopback() { Files::UseFolders("", ""); }

    const LogCapture quiet;
    const TemporaryFolder folder;
    FrameLoop loop;
    const std::unique_ptr<INetwork> network = OpenNetwork();
    OwnServer server{ChildProcess::OwnProgram().parent_path() / "quenrel-server", folder / "server"};
};

// Members are built from those declared above them, so their order matters.
struct LoopbackPlayer {
    LoopbackPlayer(INetwork& network, IServerAddress& address)
        : connection(&network, &address),
          auth(&connection, &address, folder),
          server(&address, &connection, &auth),
          client(&network, &server) {}

    TemporaryFolder folder;
    ServerConnection connection;
    FirebaseAnonymousAuthService auth;
    GameServer server;
    RoomClient client;
    RealtimeMultiplayerService service{&client, nullptr, nullptr};
};

// Counts the calling thread alone, so sleeping adds nothing; 2 s and 500,000,000 ns give 2500.
inline double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// The processor time of the longest frame, which has both players' work in it.
inline double PlayUntil(FrameLoop& loop, const std::function<bool()>& condition) {
    double longest = 0;
    for (int frames = 0; !condition(); ++frames) {
        // 1200 frames of 16,667 µs are about 20 seconds.
        if (frames == 1200) throw std::runtime_error("It takes too long");
        const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16'667);
        const double before = ThreadMilliseconds();
        loop.Step();
        longest = std::max(longest, ThreadMilliseconds() - before);
        // Once the condition holds, it returns without waiting out the frame, which would lengthen
        // a caller's own timing.
        if (!condition()) std::this_thread::sleep_until(next);
    }
    return longest;
}

}  // namespace quenrel
