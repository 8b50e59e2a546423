/*
 * Runs one game as a stage dictates: every Report written is answered by one Order read.
 * PlayAsTold prepares the process-wide settings, then Player builds the game and its robot and
 * alternates between running lines and idling. Turns end by game time, also in the middle of a
 * line, when the robot's beforeStep hook talks to the stage. A Dismissed thrown from Tell unwinds
 * the whole of it.
 */
#include "Game/Robot/PlayerProcess.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <csignal>

#include "Engine/Base/Random.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Sandbox.h"
#include "Engine/Platform/System.h"
#include "Engine/Services/ChildProcess.h"
#include "Game/App/BootstrapInstaller.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/Robot/FriendWords.h"
#include "Game/Robot/Monkey/MonkeyWords.h"
#include "Game/Robot/Orders.h"
#include "Game/Robot/ParcelNetwork.h"
#include "Game/Robot/PictureWords.h"
#include "Game/Robot/Reading/ReadingWords.h"
#include "Game/Robot/SwitchedNetwork.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Robot/UnfinishedGroups.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Social/Cloud/KeptAccounts.h"

namespace quenrel {

namespace {

Hand HandOf(const Robot::Words& words) {
    Hand hand;
    const std::array values = {&hand.share, &hand.wobble, &hand.speed, &hand.pause,
                               &hand.slips, &hand.taste,  &hand.drift};
    for (size_t i = 0; i < values.size() && i + 1 < words.size(); ++i) *values[i] = std::stof(words[i + 1]);
    return hand;
}

// A crash that comes once in a thousand runs has to say where it was. The sanitizers' own handlers say more.
void TellOfCrashes() {
    void* frames[64];
    backtrace(frames, 1);  // loads what it needs, for which it is too late in a crash
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction before;
        sigaction(signal, nullptr, &before);
        if (before.sa_handler != SIG_DFL) continue;
        struct sigaction telling = {};
        // The default action is back before the handler runs, so raising the signal again ends the
        // process with it instead of looping.
        telling.sa_flags = static_cast<int>(SA_RESETHAND);
        telling.sa_handler = [](int crash) {
            void* stack[64];
            // This variant writes straight to the descriptor without malloc, which matters when
            // the heap may be what broke.
            backtrace_symbols_fd(stack, backtrace(stack, 64), STDERR_FILENO);
            raise(crash);
        };
        sigaction(signal, &telling, nullptr);
    }
}

// Ends the game in good order, also in the middle of a line. No failure, so no std::exception.
struct Dismissed {};

template <class T>
T Named(const std::string& name, std::initializer_list<std::pair<const char*, T>> choices) {
    std::string names;
    for (const auto& [known, choice] : choices) {
        if (name == known) return choice;
        names += std::string(" ") + known;
    }
    throw RobotError("'" + name + "' is none of:" + names);
}

class Player {
public:
    Player(TextPipe& stage, const PlayerSetup& setup, const TeachRobot& teach)
        : _stage(stage),
          _sockets(OpenNetwork()),
          _network(setup.usesSockets ? _sockets.get() : &_parcels),
          _game(OpenOffscreen(setup.width, setup.height), [&](Container& services) { Adapt(services, setup); }),
          _robot(_game.loop) {
        _robot.shotFolder = setup.shots;
        if (!setup.frames.empty()) _robot.WriteFrameTimes(setup.frames);
        _robot.SetFrameRate(setup.rate);
        // Lets a line that takes many steps span several turns. It is a loop because one step may
        // pass more than one end: at 0.12 with the turn ending at 0.05, two reports go out and the
        // next end is 0.15. The line in these answers is dropped, since one is still running.
        _robot.beforeStep = [this] {
            while (IsTurnOver()) EndTurn();
        };
        AddWords();
        AddFriendWords(_robot, _game.services);
        AddPictureWords(_robot, _game.services);
        AddMonkeyWords(_robot, _game.services);
        AddReadingWords(_robot, _game);
        if (teach) teach(_robot, _game);
    }

    [[noreturn]] void Play() {
        // The first, empty report says that the player is ready. After that an empty line means
        // idling to the end of the turn, and any other is run and reported. Only an exception
        // leaves this loop.
        for (Robot::Words line = Tell({});;) line = line.empty() ? Idle() : Tell(Run(line));
    }

private:
    // Called while _game is being constructed, so it may use only members declared before _game.
    void Adapt(Container& services, const PlayerSetup& setup) {
        if (setup.wallClock) WallClock::Pretend(*setup.wallClock, WallClock::LocalOffsetMinutes());
        if (setup.usesSockets) BootstrapInstaller::GoOnline(services);
        services.Use<INetwork>(_network);
        services.Single<IAssetProvider>([this](Container& made) {
            return std::make_unique<UnfinishedGroups>(&made.Get<IContentCatalog>(), _unfinishedGroups);
        });
    }

    void AddWords() {
        _robot.AddCommand("trace", [this](const Robot::Words& words) { Trace(_robot, HandOf(words)); });
        _robot.AddCommand("draw", [this](const Robot::Words& words) { DrawAllSteps(_robot, HandOf(words)); });
        _robot.AddCommand("match", [this](const Robot::Words& words) { BeginMatch(words); });
        _robot.AddCommand("cast", [this](const Robot::Words& words) { CastFigure(_robot, HandOf(words)); });
        _robot.AddCommand("fight", [this](const Robot::Words& words) { FightBattle(_robot, HandOf(words)); });
        _robot.AddCommand("unfinished", [this](const Robot::Words& words) { _unfinishedGroups.insert(words.back()); });
        _robot.AddCommand("network", [this](const Robot::Words& words) {
            using enum NetworkState;
            _network.state =
                Named<NetworkState>(words.back(), {{"on", On}, {"off", Off}, {"lost", Lost}, {"silent", Silent}});
            // One step passes in the new state before the line ends.
            _robot.Step();
        });
    }

    // Past the list, which leaves the part to chance.
    void BeginMatch(const Robot::Words& words) {
        if (words.size() != 3) throw RobotError("match DRAWING PART");
        _robot.WaitFor("GroupView_art_battle");
        const auto* drawing = _game.services.Get<IDrawingDataService>().GetMultiplayerDrawingById(words[1]);
        const int part = std::stoi(words[2]);
        // Parts count from zero: a drawing of two parts accepts 0 and 1 and refuses 2.
        if (!drawing || part < 0 || part >= drawing->totalParts) throw RobotError("there is no such part");
        _game.services.Get<StateMachine>().Enter<MultiplayerDrawBootstrapState>(
            MultiplayerEntryPayload{.drawingConfig = drawing, .localPartIndex = part});
    }

    // A failing line is reported and the game goes on. Dismissed is no std::exception, so it
    // passes through here and ends Play.
    Report Run(const Robot::Words& line) {
        Report report;
        try {
            _robot.Run(line);
        } catch (const std::exception& error) {
            report.failure = error.what();
        }
        // Moved out even after a failure, so the next report does not repeat what this line
        // remembered.
        report.remembered = std::exchange(_robot.memory, {});
        return report;
    }

    // Checks the time before every step, so that beforeStep finds no finished turn and drops no
    // order. The line that answers EndTurn thus gets back to Play.
    Robot::Words Idle() {
        while (!IsTurnOver()) _robot.Step();
        return EndTurn();
    }

    // The slack absorbs rounding, as both sides are sums of small fractions.
    bool IsTurnOver() const { return Time::Now() >= _turnEnds - kTimeSlack; }

    Robot::Words EndTurn() {
        // Counted from the previous end and not from now, so a late step does not shift the turns
        // that follow.
        _turnEnds += kTurnSeconds;
        return Tell({.isTurnOver = true});
    }

    // Gives the next line, if the stage has one.
    Robot::Words Tell(Report report) {
        report.parcels = _parcels.TakeSent();
        report.clipboard = Clipboard::GetText();
        _stage.WriteLine(ToJson(report));
        const std::optional<std::string> text = _stage.ReadLine();
        // A closed pipe reads as an empty order and then ends the game just as "quit" does.
        Order order = FromJson<Order>(text.value_or("{}"));
        if (!text || order.line == Robot::Words{"quit"}) throw Dismissed();
        // Delivered before the line is returned, so what the network brings is queued before that
        // line starts.
        _parcels.Deliver(std::move(order.parcels));
        if (order.wallClock) WallClock::Pretend(*order.wallClock, WallClock::LocalOffsetMinutes());
        return order.line;
    }

    // The order of these members matters. _network is built from _sockets or _parcels, and the
    // game's constructor uses _network through Adapt. The robot and then the game are destroyed
    // first, while the networks they use still exist.
    TextPipe& _stage;
    double _turnEnds = kTurnSeconds;
    ParcelNetwork _parcels;
    const std::unique_ptr<INetwork> _sockets;
    SwitchedNetwork _network;
    std::set<std::string> _unfinishedGroups;
    GameApp _game;
    Robot _robot;
};

}  // namespace

void PlayAsTold(const TeachRobot& teach) {
    // The stage's pipe is read and written through this one duplicate of standard input.
    // Close-on-exec keeps it out of programs that the game starts.
    TextPipe stage(fcntl(STDIN_FILENO, F_DUPFD_CLOEXEC, 0));
    dup2(STDERR_FILENO, STDOUT_FILENO);  // whatever is printed is not meant for the stage
    TellOfCrashes();
    const auto setup = FromJson<PlayerSetup>(stage.ReadLine().value_or(""));

    // Everything from here to the Player has to be in place before it is made, because its
    // constructor already opens the game. The sandbox is a local, so it lasts until the player is
    // gone.
    const Sandbox sandbox(setup.language);
    Files::UseFolders(setup.data, setup.cache);
    if (!setup.server.empty()) setenv("QUENREL_SERVER", setup.server.c_str(), 1);
    if (setup.hasMoved) BringAccounts(setup.data, "", setup.server);
    if (setup.seed) Random::Seed(*setup.seed);
    Links::SetLaunchUrl(setup.launchUrl);
    Clipboard::SetText(setup.clipboard);
    using enum PerformanceLevel;
    DevicePerformanceManager::ForceLevelForTesting(
        Named<PerformanceLevel>(setup.level, {{"Low", Low}, {"Medium", Medium}, {"High", High}, {"Ultra", Ultra}}));
    try {
        // The player is a temporary, so by the time Dismissed is caught its destructors have run,
        // which an uncaught exception would not guarantee.
        Player(stage, setup, teach).Play();
    } catch (const Dismissed&) {
    }
}

}  // namespace quenrel
