/*
 * Plays a script with one or several games, each an Actor, around a server that it runs itself or
 * one it reaches over sockets. Every line goes through Run, which handles what concerns the
 * server, the clock or all at once, and leaves the rest to Direct and Act for the actors it names.
 * Time passes only in NextTurn: the actors finish their turn, the clock moves by a fixed step, and
 * the server takes its turn. So players stay in step however fast the machine is. The actors are
 * cast by the first line and none joins later.
 */
#include "Game/Robot/Stage.h"

#include <cstdio>
#include <thread>

#include "Engine/Base/Hash.h"
#include "Engine/Platform/Robot.h"
#include "Game/Robot/Monkey/MonkeyRun.h"
#include "Game/Robot/ShippedRecording.h"

namespace quenrel {

namespace {

constexpr const char* kSharedServer = "http://quenrel.test";  // what several players have in their settings
// Twenty minutes before midnight.
constexpr const char* kMonkeysDay = "2026-05-31T23:40";       // always the same, and a long run sees the date change

// "+25h", or a local time such as "2027-01-01T15:59".
Ticks MomentOf(const std::string& word) {
    // "+25h" is 25 * 3600 = 90000 seconds from the present moment of this process, which may
    // itself be a pretended one; "-30m" goes back.
    static const std::map<char, double> kUnits = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
    if ((word.starts_with('+') || word.starts_with('-')) && kUnits.contains(word.back())) {
        const double seconds = RobotScript::Number(word.substr(0, word.size() - 1)) * kUnits.at(word.back());
        return WallClock::UtcNow() + std::llround(seconds * kTicksPerSecond);
    }
    Date date;
    TimeOfDay time;
    // The seconds may be left out, so five fields are enough.
    if (std::sscanf(word.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d", &date.year, &date.month, &date.day, &time.hour,
                    &time.minute, &time.second) < 5) {
        throw RobotError("clock +25h | 2027-01-01T15:59");
    }
    // From local time to UTC: 15:59 at an offset of 60 minutes is 959 - 60 = 899, or 14:59. The
    // result may be negative, as for 00:30 at an offset of 120, and then falls on the day before.
    const int minutes = time.hour * 60 + time.minute - WallClock::LocalOffsetMinutes();
    return date.ToTicks() + (minutes * 60 + time.second) * kTicksPerSecond;
}

}  // namespace

// Some of these commands are carried out by Run and Direct here, others, such as read and verdict,
// by the game's own robot; a change to either has to be repeated in this text.
const char* const Stage::Help =
    R"(  trace [HAND]               follows the present step's hint
  draw [HAND]                traces every step that is left, and taps Next after each
  cast [HAND]                follows a battle's figure; fight [HAND] does so until the battle is over
                             A HAND is up to seven numbers: the share of each stroke (1), its wobble in world units
                             (0), pixels a second (1000), seconds of a pause (0); and for drawings: strokes taken back
                             (0), degrees of hue off the hint's colour (0), world units beside the hint (0)
  match DRAWING PART         from the main menu straight into a match, with this part; the first is 0
  unfinished GROUP           it is still in development; to be said before the menu opens
  network off | lost | silent | on
                             off: refused; lost: the same, and the server misses the player 10 s later; silent: nothing
                             moves
  kill                       the game's process; also: start [URL], on the same folder
  address URL [moved]        where the game finds the server from its next start; "moved" is for --moved
  introduce WORD "name"      publishes this name, and remembers the own friend code as $WORD
  befriend CODE              sends a friend request; two who ask each other are friends
  invite CODE DRAWING "room" sends that friend an invitation, without making the room
  saved PARTS [WORD]         the sketchbook's newest drawing has so many players' parts; $WORD is its file
  compare FILE               it has the same strokes in the same colours as that one, whoever drew them
  blind                      from here on nothing is painted but shots, which is much quicker
  read PLACE                 notes what is wrong with the texts on the screen, at 4:3 and at 20:9
  try NAME KEY ...           the same for that label with each of these texts in it; a KEY may have a *
  foreign WORD ...           words that need no translation, beside those with a digit or only capitals
  verdict [TEMPLATE ...]     fails with all that was noted, and if a template with a label wasn't read, but for these

For all at once:
  players A B:ar_SA          as the first line: each has a process, folder, seed, clipboard and language
  A: ...   A,B: ...   all: ...   who does the rest of the line; several do it at the same time, the others idle.
                             The shots of several are named A-FILE, B-FILE
  server stop | start [DIR]  it keeps its data, or has that of another folder
  approve                    moves all uploads to where opponents come from
  keep FILE ["name"]         makes the one uploaded part of a picture a recording that ships, under this name or none
  clock +25h                 also s, m and d, or 2027-01-01T15:59: the wall clock. "A: clock +1h" makes only A's fast
  monkey SEED SECONDS        all tap, draw, type and follow links at random, while network and server come and go, and
                             again and again find back to the main menu. Prints the states visited and the memory held
)";

// Each member is made from those before it, so they have to be declared in this order in the
// class, with the scratch folder ahead of the data.
Stage::Stage(PlayerSetup setup)
    : _setup(std::move(setup)),
      _data(_setup.data.empty() ? _scratch / "data" : Path(_setup.data)),
      _server(_data / "server") {}

// Without a line for players, one nameless actor is cast, and its game starts before the first
// line is carried out. At the end only games that still run are asked to quit; a line that fails
// throws past that.
void Stage::Play(std::string_view script) {
    RobotScript::Play(script, _memory, [this](const Words& words) {
        if (words[0] == "players") return CastPlayers(words);
        if (_actors.empty()) CastOne();
        Run(words);
    });
    for (Actor* actor : Whom("all", true)) actor->Quit();
}

void Stage::CastOne() {
    PlayerSetup setup = _setup;
    setup.data = _data;
    setup.cache = _scratch / "cache";
    _actors.emplace_back("", setup, _server, _memory).Start("", PretendedTime());
}

// The names become folders, suffixes of files and prefixes of lines. Hence no comma, slash or dot,
// and neither "all", which addresses everyone, nor "server", whose folder lies beside theirs.
void Stage::CastPlayers(const Words& words) {
    if (!_actors.empty() || words.size() < 2) throw RobotError("a script may begin with: players A B");
    // Before the first game starts, so that each of them gets this clock from PretendedTime.
    if (!_setup.usesSockets) SetClock(WallClock::UtcNow());  // it moves with the turns, the same for all
    for (const std::string& word : std::span(words).subspan(1)) {
        const size_t colon = word.find(':');
        const std::string name = word.substr(0, colon);
        if (name.empty() || name == "all" || name == "server" || name.find_first_of(",/.") != std::string::npos ||
            std::ranges::count(_actors, name, &Actor::name) > 0) {
            throw RobotError("a player can't be called '" + name + "'");
        }
        PlayerSetup setup = _setup;
        if (colon != std::string::npos) setup.language = word.substr(colon + 1);
        setup.data = _data / name;
        setup.cache = _scratch / "cache" / name;
        if (!setup.frames.empty()) setup.frames += "." + name;
        if (!setup.usesSockets) {
            setup.server = kSharedServer;
            // Depends on the name alone, so a player has the same seed in every run, and two
            // players differ.
            setup.seed = Fnv1a32(name);  // on a real server the last run's rooms would have the same names
        }
        _actors.emplace_back(name, setup, _server, _memory).Start("", PretendedTime());
    }
}

// The first match decides. A line with a name in front goes straight to Direct, so "A: clock +1h"
// reaches only A, while a plain "clock" sets the time for all.
void Stage::Run(const Words& words) {
    const std::string& command = words[0];
    if (command.ends_with(':') && words.size() > 1) {
        // With "all:", start is for the games that don't run and anything else for those that do.
        Direct(Whom(command.substr(0, command.size() - 1), words[1] != "start"), {words.begin() + 1, words.end()});
    } else if (words == Words{"server", "stop"}) {
        Server().Stop();
    } else if (command == "server" && words.size() > 1 && words[1] == "start") {
        Server().options.data = _data / (words.size() > 2 ? words[2] : "server");
        Server().Start();
    } else if (command == "approve") {
        Server().ApproveUploads();
    } else if (command == "keep" && words.size() > 1) {
        KeepUploadedPart(_data / "server", words[1], words.size() > 2 ? words[2] : "");
    } else if (command == "monkey" && words.size() == 3) {
        // The clock comes first, so that a run with the same seed also sees the same dates.
        SetClock(MomentOf(kMonkeysDay));
        MonkeyRun(Whom("all", true), Server(), _memory, std::stoul(words[1]), RobotScript::Number(words[2]))
            .Play([this] { NextTurn(); });
    } else if (command == "clock") {
        SetClock(MomentOf(words.back()));
    } else {
        Direct(Whom("all", command != "start"), words);
    }
}

// "all" are those whose game runs, or doesn't.
Stage::Actors Stage::Whom(const std::string& names, bool areRunning) {
    Actors actors;
    for (Actor& actor : _actors) {
        // Commas on both sides make it a match of whole names: A isn't found in "AB,C".
        const bool isNamed = ("," + names + ",").find("," + actor.name + ",") != std::string::npos;
        if (names == "all" ? actor.IsRunning() == areRunning : isNamed) actors.push_back(&actor);
    }
    // As many actors as names are expected. This refuses an unknown name, and also "A,A", which
    // asks for two and finds one.
    if (names != "all" && std::ssize(actors) != std::ranges::count(names, ',') + 1) {
        throw RobotError("who is '" + names + "'?");
    }
    return actors;
}

void Stage::Direct(const Actors& actors, const Words& line) {
    const std::string& command = line[0];
    if (command == "sleep" && actors.empty()) {
        // With no game running, the turns still pass for the clock and the server. The slack keeps
        // a remainder from the repeated subtraction from adding one more turn.
        for (double left = RobotScript::Number(line.back()); left > kTimeSlack; left -= kTurnSeconds) NextTurn();
    } else if (actors.empty()) {
        throw RobotError(command == "start" ? "the game runs already" : "no game is running");
    } else if (command == "start") {
        for (Actor* actor : actors) actor->Start(line.size() > 1 ? line[1] : "", PretendedTime());
    } else if (command == "kill") {
        for (Actor* actor : actors) actor->Kill();
    } else if (command == "address" && line.size() > 1) {
        for (Actor* actor : actors) actor->SetServer(line[1], line.back() == "moved");
    } else if (command == "clock") {
        // Counted from the clock of the stage, not the actor's own: "A: clock +1h" said twice in a
        // row leaves A one hour ahead, not two.
        for (Actor* actor : actors) actor->SetWallClock(MomentOf(line.back()));
    } else if (command == "quit") {
        for (Actor* actor : actors) actor->Quit();
    } else {
        Act(actors, line);
    }
}

// All begin before the first turn is taken, so they do the line at the same time. It ends when the
// last is no longer busy; actors that aren't named here take part in the turns all the while.
void Stage::Act(const Actors& actors, const Words& line) {
    for (Actor* actor : actors) {
        Words own = line;
        if (own.size() > 1 && own[0] == "shot" && actors.size() > 1) {
            const Path file = own[1];
            // A's shot of "menu/start.png" becomes "menu/A-start.png", or the players would
            // overwrite each other's pictures.
            own[1] = file.parent_path() / (actor->name + "-" + file.filename().string());
        }
        actor->Begin(own);
    }
    while (std::ranges::any_of(actors, &Actor::IsBusy)) {
        NextTurn();
        for (Actor* actor : actors) actor->GoOn();
    }
}

void Stage::NextTurn() {
    // Every actor has to be done before time moves, or one could still be in the old turn when the
    // server is already in the next.
    for (Actor& actor : _actors) actor.FinishTurn();
    Time::BeginFrame(kTurnSeconds, kTurnSeconds);
    _server.Turn();
    // With the server in this process nothing has to be waited for, and the script runs as fast as
    // the machine can.
    if (!_setup.usesSockets) return;
    // Who is late catches up a little, but not so fast that the real server has no time to answer.
    using namespace std::chrono;
    const auto turn = duration_cast<steady_clock::duration>(duration<double>(kTurnSeconds));
    // Whoever is 10 turns late is set to 4 turns late: about that many follow without a pause, and
    // then the sleep takes hold again. The rest of the delay is dropped.
    _turnEnds = std::max(_turnEnds + turn, steady_clock::now() - 4 * turn);
    std::this_thread::sleep_until(_turnEnds);
}

// Sets the clock of this process, which MomentOf reads, as well as that of each actor cast so far.
// Those started later get it from PretendedTime.
void Stage::SetClock(Ticks utc) {
    _isClockSet = true;
    WallClock::Pretend(utc, WallClock::LocalOffsetMinutes());
    for (Actor& actor : _actors) actor.SetWallClock(utc);
}

// Nothing until a clock was set, so that a game started before then isn't given a pretended time.
std::optional<Ticks> Stage::PretendedTime() const {
    return _isClockSet ? std::optional(WallClock::UtcNow()) : std::nullopt;
}

// Commands for the server go through here, so that they fail with --server instead of acting on a
// local one that no player is connected to.
LocalServer& Stage::Server() {
    if (_setup.usesSockets) throw RobotError("with --server, the server is not the robot's to command");
    return _server;
}

}  // namespace quenrel
