// A child starts the game, looks at the menu and draws alone: quenrel-solo online|offline
// It says what that has cost, in one line of JSON. It is a program of its own, since only a new process pays for all
// that happens once, and has a peak of memory that is the game's.
#include <cstdio>
#include <fstream>
#include <thread>

#include "Benchmarks/NewPlayer.h"
#include "Benchmarks/Solo/SoloCosts.h"
#include "Engine/Data/Json.h"
#include "Engine/Platform/Robot.h"
#include "Game/App/BootstrapInstaller.h"
#include "Game/App/GameApp.h"
#include "Game/Social/Cloud/IAuthService.h"

namespace quenrel {
namespace {

// The clock on the wall, but it stands while other programs keep this thread from a processor. Unlike processor time
// it goes on while the thread waits for a lock, a pipe or a socket, which is how a network would make it late.
double Milliseconds() {
    double running = 0, keptWaiting = 0;
    std::ifstream("/proc/thread-self/schedstat") >> running >> keptWaiting;
    const std::chrono::duration<double, std::nano> now = std::chrono::steady_clock::now().time_since_epoch();
    return (now.count() - keptWaiting) / 1e6;
}

double PeakMebibytesOf(const std::string& process) {
    std::ifstream words("/proc/" + process + "/status");
    for (std::string word; words >> word;) {
        if (word == "VmHWM:" && words >> word) return std::stod(word) / 1024;
    }
    throw std::runtime_error("The system doesn't tell the peak of memory");
}

// With all that its server holds, even the libraries that the two share.
double PeakMebibytes() {
    double peak = PeakMebibytesOf("self");
    std::ifstream children("/proc/thread-self/children");
    for (std::string child; children >> child;) peak += PeakMebibytesOf(child);
    return peak;
}

// Game time runs ahead of the clock, but not so far that the server's answers would come too late.
void LetTheServerAnswer() { std::this_thread::sleep_for(std::chrono::milliseconds(2)); }

// From each place of the finger until ink is painted there, a beat more if that isn't in the same frame. The strokes
// take longer than lies between two polls for invitations, and it is the mean, so that those frames count as well.
double InkMilliseconds(Robot& robot) {
    double sum = 0, touchedAt = 0;
    int places = 0, inTime = 0;
    Vec2 place;
    Rgba8 paper;
    const auto pixel = [&] { return FrameLoop::ReadPixel(static_cast<int>(place.x) - 2, static_cast<int>(place.y)); };
    robot.beforeStep = [&] {
        const bool isInked = pixel() != paper;
        if (touchedAt != 0) {
            sum += Milliseconds() - touchedAt + (isInked ? 0 : 1000 * Robot::FrameSeconds);
            ++places;
            inTime += isInked;
        }
        LetTheServerAnswer();
        const Touch& finger = Devices::Current().touches.at(0);
        const float way = finger.position.x - std::exchange(place, finger.position).x;
        paper = pixel();
        touchedAt = finger.phase == TouchPhase::Moved && way > 10 ? Milliseconds() : 0;
    };
    for (float y = 160; y < 560; y += 40) robot.Draw(Robot::Tool::Finger, {{280, y}, {1000, y}}, 720);
    robot.beforeStep = nullptr;
    if (inTime < places / 2) throw std::runtime_error("The ink doesn't follow the finger");
    return sum / places;
}

SoloCosts Play(bool isOnline) {
    SoloCosts costs;
    const NewPlayer player;
    const double start = Milliseconds();
    GameApp game(OpenOffscreen(1280, 720), [&](Container& services) {
        if (isOnline) BootstrapInstaller::GoOnline(services);
    });
    if (!game.loop.StepUntil([] { return World::Current().FindNode("GroupView_Cats"); })) {
        throw std::runtime_error("There is no menu");
    }
    FrameLoop::ReadPixel(0, 0);  // the device has finished it
    costs.startMilliseconds = Milliseconds() - start;

    Robot robot(game.loop);
    robot.beforeStep = LetTheServerAnswer;
    robot.Sleep(10);  // until all that the start has put off is done
    if (game.services.Get<IAuthService>().IsSignedIn() != isOnline) throw std::runtime_error("The server is missing");
    costs.menuMebibytes = PeakMebibytes();

    robot.Play("tap GroupView_Cats\ntap PreviewItem_GingerCat\nwait NextButton\nsleep 1");
    costs.inkMilliseconds = InkMilliseconds(robot);
    return costs;
}

}  // namespace
}  // namespace quenrel

int main(int argc, char** argv) {
    setenv("LP_NUM_THREADS", "0", 1);  // where the processor paints, the thread whose clock we read does it
    try {
        std::puts(quenrel::ToJson(quenrel::Play(argc > 1 && argv[1] == std::string_view("online"))).c_str());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
