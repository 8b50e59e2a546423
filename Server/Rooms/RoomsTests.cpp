/*
 * Drives Rooms from outside: fake players send text frames, and the tests compare the frames that
 * come back. Nothing waits, because the fixture holds the clock and moves it only in Pass, so
 * limits and delays can be tested to the millisecond. Unless told otherwise all players share one
 * address, region and version, and so also the limits counted by address. Most helpers empty a
 * player's frames, so a check sees only what came since the last one. The last test feeds in
 * spoiled frames and checks that sound JSON comes out.
 */
#include "Server/Rooms/Rooms.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <deque>
#include <nlohmann/json.hpp>

#include "Server/Rooms/MutationTests.h"

namespace quenrel::server {
namespace {

using Json = nlohmann::json;
using testing::HasSubstr;

// Keeps frames as raw text, so that tests can also look at the exact spelling of a value. Anything
// sent after Close fails the test at once.
struct Player final : IRoomsPeer {
    void Send(std::string_view frame) override {
        EXPECT_FALSE(closed) << frame;
        frames.emplace_back(frame);
    }
    void Close(CloseCode code, std::string_view reason) override {
        EXPECT_FALSE(reason.empty());
        closed = code;
    }
    // All that has come since the last look.
    Json Heard() {
        // The exchange empties the list, so a second call without new frames gives []. A frame
        // that is not JSON makes parse throw.
        Json heard = Json::array();
        for (const std::string& frame : std::exchange(frames, {})) heard.push_back(Json::parse(frame));
        return heard;
    }

    // Set only when Connect returns, so it is still empty while `welcome` arrives.
    Rooms::Admission admission;
    std::vector<std::string> frames;
    std::optional<CloseCode> closed;
};

// Keys in more replace those given here: {"maxPlayers", 2} makes a room for two, and a "player"
// replaces Ada whole.
std::string Create(const std::string& name, const Json& more = Json::object()) {
    Json frame = {{"type", "create"}, {"name", name}, {"maxPlayers", 4}, {"player", {{"name", "Ada"}}}};
    frame.update(more);
    return frame.dump();
}

std::string Join(const std::string& name, const std::string& password = "") {
    return Json{{"type", "join"}, {"name", name}, {"password", password}, {"player", {{"name", "Bo"}}}}.dump();
}

// Carries no password, since a ticket that the room knows is let in without one.
std::string Return(const std::string& name, const std::string& ticket) {
    return Json{{"type", "join"}, {"name", name}, {"ticket", ticket}, {"player", {{"name", "Bo"}}}}.dump();
}

// Both arguments are JSON text, not values, so a string needs its own quotes. That lets a test
// send 1.0 or [01] exactly so, which a JSON library would rewrite or refuse.
std::string CallWith(const std::string& args, const std::string& to = R"("others")") {
    return fmt::format(R"({{"type":"call","to":{},"method":"M","args":{}}})", to, args);
}

// The keys are "0", "1" and so on. 64 of them are accepted and 65 are too many.
Json ManyProps(int count) {
    Json props = Json::object();
    for (int i = 0; i < count; ++i) props[std::to_string(i)] = i;
    return props;
}

struct RoomsTest : testing::Test {
    // Drops the `welcome`. A refused player is kept as well, with id 0, for which later frames are
    // ignored.
    Player& Connect(const Rooms::Origin& origin = {"eu", "mp-v1", "home"}) {
        Player& player = players.emplace_back();
        player.admission = rooms->Connect(origin, player, now);
        player.frames.clear();
        return player;
    }
    void Say(Player& player, const std::string& frame) { rooms->Receive(player.admission.id, frame, now); }
    // The code of the refusal, else the type of the answer.
    std::string Try(Player& player, const std::string& frame) {
        // Looks at the last frame only, and takes all the others away with it.
        Say(player, frame);
        const Json heard = player.Heard();
        return heard.empty() ? "nothing" : heard.back().value("code", heard.back()["type"].get<std::string>());
    }
    // The first creates the room and the others join without a password, so a locked room works
    // only with a Count of 1. The frames are cleared at the end, when the earlier members have
    // also heard of the later ones.
    template <size_t Count>
    std::array<Player*, Count> Gather(const std::string& name, const Json& more = Json::object()) {
        std::array<Player*, Count> members;
        for (size_t i = 0; i < Count; ++i) Say(*(members[i] = &Connect()), i ? Join(name) : Create(name, more));
        for (Player* member : members) member->frames.clear();
        return members;
    }
    // Each call connects one more watcher, who stays. The list comes at once only while the
    // address has asked for few of them.
    Json Listed() {
        Player& watcher = Connect();
        Say(watcher, R"({"type":"lobby"})");
        return watcher.Heard().at(0).at("rooms");
    }
    // Comes into the room "r", with a ticket or without, and gives the ticket that it gets.
    std::string Enter(Player& player, const std::string& ticket = "") {
        // Keeps the whole answer in joined for Who. After a refusal there is no ticket, and the
        // code is returned instead, such as "full".
        Say(player, ticket.empty() ? Join("r") : Return("r", ticket));
        joined = player.Heard().at(0);
        return joined.value("ticket", joined.value("code", ""));
    }
    // Of whom `joined` tells: number, seat, and * for a guest.
    std::string Who(const char* list) {
        // "1@0 4@2*" means number 1 in seat 0, and number 4 as a guest in seat 2. The number is
        // that of the first entry, not the present actor, so it shows whether somebody was
        // recognised.
        std::string who;
        for (const Json& player : joined.at(list)) {
            who +=
                fmt::format("{}{}@{}", who.empty() ? "" : " ", player["player"].get<int>(), player["seat"].get<int>());
            if (player["guest"]) who += '*';
        }
        return who;
    }
    // The line breaks without a `leave`. The player itself hears nothing.
    void Lose(Player& player) { rooms->Disconnect(player.admission.id, now); }
    // Moves the clock first and then ticks once, however long the time.
    void Pass(UnixMillis time) { rooms->Tick(now += time); }

    // A deque, because Rooms and the tests hold references to players while more are added at the
    // end. It stands before rooms, so the peers are destroyed after the Rooms that refers to them.
    std::deque<Player> players;
    Json joined;
    // Optional, so that a test can replace it by one without limits before anybody connects.
    std::optional<Rooms> rooms{RoomsOptions{.regions = {"eu", "us"}}};
    UnixMillis now = 1'800'000'000'000;
};

TEST_F(RoomsTest, SpeaksTheGamesWordsFromWelcomeToLeft) {
    // Connected by hand, because the fixture's Connect would drop the `welcome` that is checked
    // here.
    Player& ada = players.emplace_back();
    ada.admission = rooms->Connect({"eu", "mp-v1", "home"}, ada, now);
    Say(ada, R"({"type":"ping","id":7})");
    EXPECT_EQ(ada.Heard(), R"([{"type":"welcome","region":"eu","timeMs":1800000000000},{"type":"pong","id":7}])"_json);
    EXPECT_EQ(Try(ada, Create("r\"", {{"password", "pw"}, {"props", {{"a", 1}, {"b", 2}}}})), "joined");

    Say(ada, R"({"type":"room","props":{"\u0062":3,"c":null},"visible":false,"from":9})");
    Say(ada, R"({"type":"player","actor":9,"props":{"rdy":true}})");
    EXPECT_EQ(ada.Heard(), R"([{"type":"room","from":1,"props":{"b":3,"c":null},"visible":false},
                               {"type":"player","actor":1,"props":{"rdy":true}}])"_json);
    Say(ada, CallWith("[]"));  // not kept for those who come later

    Player& bo = Connect();
    Say(bo, Join("r\"", "pw"));
    Json heard = bo.Heard();
    // The ticket is random and cannot be compared, so it is taken out; the 1 shows that it was
    // there.
    EXPECT_EQ(heard[0].erase("ticket"), 1u);
    EXPECT_EQ(heard, R"([{"type":"joined","actor":2,"master":1,
        "room":{"name":"r\"","maxPlayers":4,"open":true,"visible":false,"begun":false,"props":{"a":1,"b":3,"c":null}},
        "players":[{"actor":1,"player":1,"seat":0,"guest":false,"name":"Ada","props":{"rdy":true}},
                   {"actor":2,"player":2,"seat":1,"guest":false,"name":"Bo","props":{}}],
        "away":[]}])"_json);
    EXPECT_EQ(ada.Heard(), R"([{"type":"entered","player":
        {"actor":2,"player":2,"seat":1,"guest":false,"name":"Bo","props":{}}}])"_json);

    // Claims to be from 2 and is told as from 1. When Ada leaves, Bo is next in line and becomes
    // master.
    Say(ada, R"({"type":"call","to":"others","from":2,"method":"Bye","args":[1]})");
    EXPECT_EQ(Try(ada, R"({"type":"leave"})"), "left");
    EXPECT_EQ(bo.Heard(), R"([{"type":"call","from":1,"method":"Bye","args":[1]},
                              {"type":"gone","actor":1,"master":2}])"_json);
}

TEST_F(RoomsTest, ACallReachesThoseMeant) {
    const auto members = Gather<3>("r");
    const auto elsewhere = Gather<2>("other");
    // Sender, target and those reached. Actors count from 1 in each room, so the other room has a
    // 1 and a 2 as well and must hear nothing. No member has number 4, and that call is lost
    // without an error.
    const std::tuple<int, std::string, std::string> cases[] = {
        {2, R"("others")", "13"}, {2, R"("master")", "1"}, {1, R"("master")", "1"}, {1, "3", "3"}, {1, "4", ""}};
    for (const auto& [from, to, expected] : cases) {
        Say(*members[from - 1], CallWith("[]", to));
        std::string reached;
        // Adds a member's digit once for each frame heard, so a call delivered twice to member 3
        // would give "33".
        for (int i = 0; i < 3; ++i) reached += std::string(members[i]->Heard().size(), static_cast<char>('1' + i));
        EXPECT_EQ(reached, expected) << from << " to " << to;
    }
    EXPECT_TRUE(elsewhere[1]->frames.empty());
}

TEST_F(RoomsTest, ValuesArriveAsTheyWereSent) {
    // Values that reading and writing again would alter: the .0, the minus of zero, a number
    // beyond 64 bits, an escaped letter beside a plain one, and keys out of alphabetical order. So
    // the raw frames are searched, not the parsed ones.
    const std::string values = R"([1.0,-0,1E2,12345678901234567890123, "\u00e4ä\ud83d\ude00",{"b":1,"a":2}])";
    const auto [ada, bo] = Gather<2>("r");
    Say(*ada, CallWith(values));
    Say(*ada, R"({"type":"room","props":{"v":)" + values + "}}");
    EXPECT_THAT(bo->frames, testing::ElementsAre(HasSubstr(values), HasSubstr(values)));
    // Gets the value from the stored props, not from a frame passed on, so storing must keep the
    // spelling too.
    Player& late = Connect();
    Say(late, Join("r"));
    EXPECT_THAT(late.frames.at(0), HasSubstr(values));
}

TEST_F(RoomsTest, RefusesWithTheRightCodeAndTheMembersHearNothingOfIt) {
    const auto [ada, bo] = Gather<2>("full", {{"maxPlayers", 2}});
    Gather<1>("closed", {{"open", false}, {"password", "pw"}});
    Gather<1>("started", {{"props", {{"go", true}}}});
    // One stranger sends them all, so each refusal must leave the connection open. The order of
    // checks shows: a wrong password is told before a full or closed room. Both names of 33 bytes
    // are the point of the last player names: 33 times a is too long, while ä with 31 a is 32
    // letters and passes. The cases from the first "joined" on need the stranger to be in a room,
    // so they stand last.
    const std::pair<std::string, std::string> cases[] = {
        {Join("nowhere"), "missing"},
        {Join("full"), "full"},
        {Join("full", "pw"), "password"},
        {Join("closed", "pw"), "closed"},
        {Join("closed"), "password"},
        {Join("closed", "PW"), "password"},
        {R"({"type":"join","name":"started","unless":{"a":1,"go":true},"player":{"name":"Bo"}})", "closed"},
        {R"({"type":"join","name":"started","unless":true,"player":{"name":"Bo"}})", "invalid"},
        {Create("full"), "taken"},
        {R"({"type":"join"})", "invalid"},
        {Create(""), "invalid"},
        {Create(std::string(65, 'n')), "invalid"},
        {Create("n", {{"maxPlayers", 1}}), "invalid"},
        {Create("n", {{"maxPlayers", 5}}), "invalid"},
        {Create("n", {{"open", "yes"}}), "invalid"},
        {Create("n", {{"password", 1234}}), "invalid"},
        {Create("n", {{"props", ManyProps(65)}}), "invalid"},
        {Create("n", {{"lobbyProps", {1}}}), "invalid"},
        {Create("n", {{"lobbyProps", {"a"}}, {"props", {{"a", std::string(1024, 'x')}}}}), "invalid"},
        {Create("n", {{"player", {{"name", std::string(33, 'a')}}}}), "invalid"},
        {Create("n", {{"player", {{"name", "a\nb"}}}}), "invalid"},
        {CallWith("[]"), "nothing"},
        {R"({"type":"room","open":false})", "nothing"},
        {R"({"type":"player","props":{}})", "nothing"},
        {R"({"type":"leave"})", "nothing"},
        {Create(std::string(64, 'n'), {{"props", ManyProps(64)}, {"player", {{"name", "ä" + std::string(31, 'a')}}}}),
         "joined"},
        {Create("second"), "invalid"},
        {Join("closed", "pw"), "invalid"},
    };
    Player& stranger = Connect();
    for (const auto& [frame, answer] : cases) EXPECT_EQ(Try(stranger, frame), answer) << frame;
    // Also holds for the tries at this very room, with and without a password.
    EXPECT_TRUE(ada->frames.empty());
}

TEST_F(RoomsTest, ANameIsFoundInAnyCaseAndStaysAsItsMakerWroteIt) {
    const auto [ada] = Gather<1>("Alpha_ÄÖ", {{"password", "pw"}});
    EXPECT_EQ(Try(Connect(), Create("ALPHA_äö")), "taken");
    Player& bo = Connect();
    Say(bo, Join("alpha_äö", "pw"));
    EXPECT_EQ(bo.Heard().at(0).at("room").at("name"), "Alpha_ÄÖ");
    EXPECT_EQ(Listed().at(0).at("name"), "Alpha_ÄÖ");

    // Nor is there a fresh set of guesses for every way to write it.
    for (int i = 0; i < 10; ++i) {
        // Each try is a different password, as the same one again would not count, and the two
        // spellings take turns. Ten together reach the limit of the room.
        EXPECT_EQ(Try(Connect(), Join(i % 2 ? "ALPHA_ÄÖ" : "alpha_äö", std::to_string(i))), "password");
    }
    // A third spelling with the right password meets the same limit.
    EXPECT_EQ(Try(Connect(), Join("aLPHA_äö", "pw")), "limit");

    // An empty room waits for those who know its password, but keeps nobody from making another.
    for (Player* member : {ada, &bo}) Say(*member, R"({"type":"leave"})");
    // The new room takes the place of the empty one, and a limit on passwords does not hinder
    // making it.
    EXPECT_EQ(Try(*ada, Create("alpha_äö")), "joined");
    EXPECT_EQ(Listed().at(0).at("name"), "alpha_äö");
}

TEST_F(RoomsTest, ABadFrameClosesOnlyItsOwnConnection) {
    // A frame is itself one level, so args may nest 31 deep within the 32 allowed. With nested(32)
    // it is 33.
    const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    const auto props = [](const char* type, const Json& props) {
        return Json{{"type", type}, {"props", props}}.dump();
    };
    // Each gets a fresh connection. The spaces push one frame past kMaxFrameBytes, the other large
    // ones stay below it and fail by their props: 9,000 bytes were fine as the first prop, but not
    // on top of the 9,000 already there.
    const std::pair<std::string, CloseCode> cases[] = {
        {"", CloseCode::BadFrame},
        {"[]", CloseCode::BadFrame},
        {R"({"type":"dance"})", CloseCode::BadFrame},
        {R"({"type":"leave"}{})", CloseCode::BadFrame},
        {R"({"type":"room","open":1})", CloseCode::BadFrame},
        {CallWith("{}"), CloseCode::BadFrame},
        {CallWith("[]", R"("all")"), CloseCode::BadFrame},
        {CallWith("[1e999]"), CloseCode::BadFrame},
        {CallWith("[01]"), CloseCode::BadFrame},
        {CallWith("[\"\xff\"]"), CloseCode::BadFrame},
        {CallWith(R"(["\ud800"])"), CloseCode::BadFrame},
        {CallWith(nested(32)), CloseCode::BadFrame},
        {CallWith("[" + std::string(kMaxFrameBytes, ' ') + "]"), CloseCode::TooBig},
        {props("player", ManyProps(65)), CloseCode::TooBig},
        {props("room", {{"more", std::string(9000, 'x')}}), CloseCode::TooBig},
        {props("room", {{"listed", std::string(1024, 'x')}}), CloseCode::TooBig},
    };
    const Json before = {{"much", std::string(9000, 'x')}};
    const auto [ada] = Gather<1>("r", {{"props", before}, {"lobbyProps", {"listed"}}});
    for (const auto& [frame, code] : cases) {
        Player& villain = Connect();
        Say(villain, Join("r"));
        // The room is the same for all cases, so this also shows that the frame of the one before
        // changed no props.
        EXPECT_EQ(villain.Heard()[0]["room"]["props"], before);
        Say(villain, CallWith(nested(31)));
        Say(villain, frame);
        // Comes after the close and must be ignored: Ada hears one call, the nested one, before
        // `gone`.
        Say(villain, CallWith("[]"));
        EXPECT_EQ(villain.closed, code) << frame.substr(0, 80);
        EXPECT_THAT(std::exchange(ada->frames, {}),
                    testing::ElementsAre(HasSubstr("entered"), HasSubstr("call"), HasSubstr("gone")));
    }
}

TEST_F(RoomsTest, AnEmptyRoomWaitsNinetySecondsAndNeverRepeatsAnActor) {
    const auto [ada] = Gather<1>("r", {{"props", {{"a", 1}}}});
    rooms->Disconnect(ada->admission.id, now);
    // One millisecond short of ninety seconds, so the room is still there with its props. Bo is
    // actor 2, and master, as nobody else is in.
    Pass(89'999);
    Player& bo = Connect();
    Say(bo, Join("r"));
    const Json joined = bo.Heard().at(0);
    EXPECT_EQ(Json::array({joined["actor"], joined["master"], joined["room"]["props"]}), R"([2,2,{"a":1}])"_json);
    // Far longer than the wait, but somebody is inside. The ninety seconds start afresh when Bo
    // leaves.
    Pass(600'000);
    EXPECT_EQ(Try(bo, R"({"type":"leave"})"), "left");
    Pass(89'999);
    // An empty room that still waits is listed like any other.
    EXPECT_EQ(Listed().size(), 1u);
    Pass(1);
    EXPECT_EQ(Try(bo, Join("r")), "missing");
    EXPECT_EQ(Listed().size(), 0u);
}

// --- who is who ------------------------------------------------------------------------------------------------------

constexpr char kBegin[] = R"({"type":"room","begun":true})";

TEST_F(RoomsTest, ATicketGivesNumberAndSeatBackAlsoWhileTheOldConnectionHangs) {
    const auto [ada] = Gather<1>("r", {{"maxPlayers", 2}});
    // The room holds two and is full once Bo is in, so a return must reuse Bo's seat and not look
    // for a free one.
    Player &bo = Connect(), &boAgain = Connect(), &boOnceMore = Connect();
    const std::string ticket = Enter(bo);
    ada->frames.clear();

    EXPECT_EQ(Enter(boAgain, ticket), ticket);
    EXPECT_EQ(Who("players"), "1@0 2@1");
    // The actor is new with each entry, while number 2 and seat 1 stay.
    EXPECT_EQ(joined["actor"], 3);
    EXPECT_EQ(bo.closed, CloseCode::Normal);
    EXPECT_THAT(ada->frames, testing::ElementsAre(HasSubstr(R"("entered","player":{"actor":3,"player":2)"),
                                                  HasSubstr(R"("gone","actor":2)")));
    Say(bo, CallWith("[]"));  // is nobody any more
    Lose(bo);
    // Just the two frames seen above: neither the late call nor the end of the old connection adds
    // a second `gone`.
    EXPECT_EQ(ada->Heard().size(), 2u);

    Lose(boAgain);
    // The room has no password, so each of these is wrong. Ten spend the limit for everybody at
    // this address, yet the ticket below still opens the door.
    for (int i = 0; i < 11; ++i) Try(Connect(), Join("r", std::to_string(i)));
    EXPECT_EQ(Try(Connect(), Join("r")), "limit");
    EXPECT_EQ(Enter(boOnceMore, ticket), ticket);
    EXPECT_EQ(Who("players"), "1@0 2@1");
    EXPECT_EQ(Who("away"), "");
}

TEST_F(RoomsTest, ATicketIsOfNoUseInALaterRoomOfTheSameName) {
    const auto [ada] = Gather<1>("r");
    Player& bo = Connect();
    const std::string ticket = Enter(bo);
    for (Player* player : {ada, &bo}) Say(*player, R"({"type":"leave"})");
    EXPECT_EQ(Try(*ada, Create("r")), "joined");
    // The old ticket does not begin with the new room's id, so it is refused and not taken for a
    // newcomer's. Without a ticket Bo may come in.
    EXPECT_EQ(Try(bo, Return("r", ticket)), "missing");
    EXPECT_EQ(Try(bo, Join("r")), "joined");
}

TEST_F(RoomsTest, AMatchsSeatsAreItsPlayersAndAGuestHasToGo) {
    const auto [ada] = Gather<1>("r", {{"maxPlayers", 3}});
    Player &bo = Connect(), &cy = Connect(), &dan = Connect();
    const std::string bos = Enter(bo), cys = Enter(cy);
    Say(*ada, kBegin);
    // Cy goes first, so seat 2 is first in the queue and Dan gets it before seat 1.
    Lose(cy);
    Lose(bo);

    const std::string dans = Enter(dan);  // where somebody left first
    EXPECT_EQ(Who("players"), "1@0 4@2*");
    EXPECT_EQ(Who("away"), "3@2 2@1");
    // Cy finds Dan in seat 2. Dan is closed and is not put among those away, which is why his
    // ticket is unknown below.
    EXPECT_EQ(Enter(Connect(), cys), cys);
    EXPECT_EQ(Who("players"), "1@0 3@2");
    EXPECT_EQ(dan.closed, CloseCode::Normal);

    // The room did issue this ticket, so it is no reason to refuse. Seat 1 is still Bo's, so the
    // newcomer is a guest there.
    EXPECT_NE(Enter(Connect(), dans), dans);  // forgotten, and so somebody new
    EXPECT_EQ(Who("players"), "1@0 3@2 6@1*");
    EXPECT_EQ(Enter(Connect()), "full");
    // The room is full, but Bo's seat is held by a guest, who has to make way. Bo comes last in
    // the list as the order is by actor.
    EXPECT_EQ(Enter(Connect(), bos), bos);
    EXPECT_EQ(Who("players"), "1@0 3@2 2@1");
    EXPECT_EQ(Who("away"), "");
}

TEST_F(RoomsTest, AStrangerWhoPassedThroughTheLobbyTakesNoFriendsSeat) {
    const auto [ada] = Gather<1>("r", {{"maxPlayers", 2}});
    Player &stranger = Connect(), &bo = Connect();
    const std::string ticket = Enter(stranger);
    // Only the master may begin the match. Were this heard, the stranger would own seat 1, and Bo
    // would be a guest there and be put out.
    Say(stranger, kBegin);
    EXPECT_THAT(ada->frames, testing::Each(testing::Not(HasSubstr("begun"))));
    Lose(stranger);
    Enter(bo);
    // Bo took the seat in the lobby, so the stranger's ticket was forgotten and counts as a
    // newcomer's.
    EXPECT_EQ(Enter(Connect(), ticket), "full");
    EXPECT_FALSE(bo.closed);
}

TEST_F(RoomsTest, ALobbyKeepsNoSeatFreeAndAFinishedPartKeepsItsOwn) {
    const auto [ada] = Gather<1>("r", {{"maxPlayers", 2}});
    Player &bo = Connect(), &cy = Connect();
    const std::string bos = Enter(bo);
    // Must have no effect, or Bo's seat would stay taken and Cy could not enter.
    Say(bo, R"({"type":"player","props":{},"finished":true})");  // there is nothing to finish yet
    Lose(bo);
    Enter(cy);
    EXPECT_EQ(Who("players") + "/" + Who("away"), "1@0 3@1/");
    EXPECT_EQ(Enter(Connect(), bos), "full");

    Say(*ada, kBegin);
    Say(cy, R"({"type":"player","props":{},"finished":true})");
    Lose(cy);
    // Ada is alone in a room for two, but Cy finished after the beginning and the seat is kept.
    EXPECT_EQ(Enter(Connect()), "full");
}

TEST_F(RoomsTest, RegionsAndVersionsNeverMeet) {
    Gather<1>("r");
    EXPECT_EQ(Try(Connect({"us", "mp-v1", "home"}), Join("r")), "missing");
    // The same name is free in another version. Only the first room shows in Listed, which looks
    // at "eu" and "mp-v1".
    EXPECT_EQ(Try(Connect({"eu", "mp-v2", "home"}), Create("r")), "joined");
    EXPECT_EQ(Connect({"moon", "mp-v1", "home"}).admission.status, 404);
    EXPECT_EQ(Listed().size(), 1u);
}

TEST_F(RoomsTest, TheLobbyHearsOfChangesOnceASecondUntilItsPlayerEnters) {
    Player& watcher = Connect();
    Say(watcher, R"({"type":"lobby"})");
    EXPECT_EQ(watcher.Heard(), R"([{"type":"rooms","rooms":[]}])"_json);

    const auto [ada, bo] = Gather<2>("r", {{"props", {{"pub", true}, {"pwd", "x"}}}, {"lobbyProps", {"pub", "go"}}});
    const auto [hidden] = Gather<1>("secret", {{"visible", false}});
    // The first list was sent at this same time, so the next may come after 1,000 ms: not at 999,
    // but at the tick that follows. Entering and creating are gathered into one list.
    Pass(999);
    EXPECT_TRUE(watcher.frames.empty());
    Pass(1);
    // "pwd" is left out because lobbyProps does not name it, and "go" because the room has no such
    // prop. The hidden room is missing.
    EXPECT_EQ(watcher.Heard(), R"([{"type":"rooms","rooms":[
        {"name":"r","playerCount":2,"maxPlayers":4,"props":{"pub":true}}]}])"_json);

    // Neither of these may bring a new list: a room made hidden stays unlisted, and a changed
    // "pwd" is in no entry.
    Say(*hidden, R"({"type":"room","visible":true})");
    Say(*ada, R"({"type":"room","props":{"pwd":"y"}})");
    Pass(5000);
    EXPECT_TRUE(watcher.frames.empty());
    Say(*ada, R"({"type":"room","visible":false})");
    // The last list is more than a second old, so a change is told at the very next tick.
    Pass(100);
    EXPECT_EQ(watcher.Heard(), R"([{"type":"rooms","rooms":[]}])"_json);

    EXPECT_EQ(Try(watcher, Create("mine")), "joined");
    Pass(5000);
    EXPECT_TRUE(watcher.frames.empty());
}

TEST_F(RoomsTest, ALongListForManyHoldsUpNoRoomAndReachesAllInTurn) {
    // Three hundred connections and two hundred rooms are made at once, and limits are not what is
    // tested here.
    rooms.emplace(RoomsOptions{.limits = false});
    const Json listed = {{"props", {{"a", std::string(900, 'x')}}}, {"lobbyProps", {"a"}}};
    for (int i = 0; i < 200; ++i) Gather<1>(std::to_string(i), listed);
    std::vector<Player*> watchers;
    for (int i = 0; i < 100; ++i) Say(*watchers.emplace_back(&Connect()), R"({"type":"lobby"})");
    for (Player* watcher : watchers) watcher->frames.clear();
    // Counts watchers, not frames: whoever has heard once or ten times counts as one.
    const auto haveHeard = [&] { return std::ranges::count_if(watchers, [](auto* w) { return !w->frames.empty(); }); };

    Gather<1>("!");  // is listed first
    Pass(1000);
    // One tick serves a few of the hundred and leaves the rest for later ticks, so a long list
    // does not block everything else.
    EXPECT_THAT(haveHeard(), testing::AllOf(testing::Gt(0), testing::Lt(10)));
    // Fifty ticks of 100 ms are five seconds, in which the early ones are due again several times.
    // They must not push aside those who have heard nothing yet.
    for (int tick = 0; tick < 50; ++tick) {
        Gather<1>("!" + std::to_string(tick));  // who has heard wants to hear again
        Pass(100);
    }
    EXPECT_EQ(haveHeard(), 100);
}

TEST_F(RoomsTest, ACrowdedListHasTwoHundredAndThoseWhoWaitForPlayersFirst) {
    rooms.emplace(RoomsOptions{.limits = false});
    // All closed and all made before the one that waits, so its place at the front cannot come
    // from its age.
    for (int i = 0; i < 400; ++i) Gather<1>(std::to_string(i), {{"open", false}});
    Gather<1>("waiting");
    const Json listed = Listed();
    EXPECT_EQ(listed.size(), 200u);
    EXPECT_EQ(listed[0]["name"], "waiting");
}

TEST_F(RoomsTest, GuessingEndsAtItsLimitEvenForTheRightGuess) {
    Gather<1>("locked", {{"password", "pw"}});
    Gather<1>("other");
    const auto password = [](int i) { return Join("locked", std::to_string(i)); };
    const auto name = [](int i) { return Join("nowhere" + std::to_string(i)); };
    // The guess, its usual answer and how many different ones pass: ten passwords for one room,
    // nine hundred names for the whole address.
    const std::tuple<std::function<std::string(int)>, std::string, int> cases[] = {{password, "password", 10},
                                                                                   {name, "missing", 900}};
    for (const auto& [guess, answer, admitted] : cases) {
        Player& impatient = Connect();
        // Repeats one guess 200 times and uses up only one of those admitted. The loop after it
        // therefore starts at 1 and makes the count full.
        for (int i = 0; i < 200; ++i) ASSERT_EQ(Try(impatient, guess(0)), answer);
        for (int i = 1; i < admitted; ++i) {
            ASSERT_EQ(Try(Connect(), guess(i)), answer);
            // Connections are dropped again, or 900 guessers would reach the limit on open
            // connections of one address first.
            Lose(players.back());
        }
        Player& guesser = Connect();
        EXPECT_EQ(Try(guesser, Join("locked", "pw")), "limit");
        // Wrong passwords lock only the room they were tried on, but missed names lock every way
        // in for the address.
        EXPECT_EQ(Try(Connect(), Join("other")), answer == "password" ? "joined" : "limit");
        Player& neighbour = Connect({"eu", "mp-v1", "next door"});
        EXPECT_EQ(Try(neighbour, Join("locked", "pw")), "joined");
        Say(neighbour, R"({"type":"leave"})");
        // A minute later the count is forgotten, and the connection that was refused needs no new
        // one.
        Pass(60'000);
        EXPECT_EQ(Try(guesser, Join("locked", "pw")), "joined");
    }
}

TEST_F(RoomsTest, ASchoolGetsInAndAScriptDoesNot) {
    std::vector<std::string> tickets;
    // Each child misses one name and makes one room: 300 of each, within the 900 misses and 600
    // creations of a minute.
    for (int i = 0; i < 300; ++i) {
        Player& child = Connect();
        ASSERT_EQ(Try(child, Join("not yet made " + std::to_string(i))), "missing");
        Say(child, Create(std::to_string(i)));
        tickets.push_back(child.Heard().at(0).at("ticket"));
    }
    // All lines break at once, and the server has missed nobody yet when all come back.
    std::vector<Player*> back;
    // The old 300 still count as connected, so the address has 600 open, of 900 allowed. Returns
    // are counted by ticket and not by address.
    for (int i = 0; i < 300; ++i) back.push_back(&Connect());
    for (size_t i = 0; i < 300; ++i) ASSERT_EQ(Try(*back[i], Return(std::to_string(i), tickets[i])), "joined");

    Player& script = Connect();
    std::string answer;
    int status = 0;
    // Goes far past the 600 creations and 3,000 connects of a minute. Each extra connection is
    // ended at once, so the 429 comes from the rate and not from the number open.
    for (int i = 300; i < 4000; ++i) {
        answer = Try(script, Create(std::to_string(i)));
        Say(script, R"({"type":"leave"})");
        status = Connect().admission.status;
        rooms->Disconnect(players.back().admission.id, now);
    }
    EXPECT_EQ(answer, "limit");
    EXPECT_EQ(status, 429);

    Pass(60'000);
    for (int i = 0; i < 900; ++i) status = Connect().admission.status;  // few enough for a minute, but they stay
    EXPECT_EQ(status, 429);
}

TEST_F(RoomsTest, WrongPasswordsLockNoNamesakeInAnotherRegion) {
    Gather<1>("r", {{"password", "pw"}});
    Say(Connect({"us", "mp-v1", "abroad"}), Create("r"));
    for (int i = 0; i < 10; ++i) Say(Connect(), Join("r"));
    EXPECT_EQ(Try(Connect({"us", "mp-v1", "home"}), Join("r")), "joined");
}

TEST_F(RoomsTest, ManyConnectionsOfOneAddressGetNoMoreLargeAnswersThanOne) {
    Gather<1>("r");
    std::map<std::string, int> answers;
    // Makes 2,000 tries of each kind at one moment, against limits of 200 lists and 20 entries a
    // minute. New connections bring no new allowance, as both are counted by address.
    for (int connection = 0; connection < 100; ++connection) {
        Player& script = Connect();
        for (int i = 0; i < 20; ++i) {
            ++answers[Try(script, R"({"type":"lobby"})")];
            ++answers[Try(script, Join("r"))];
            Say(script, R"({"type":"leave"})");
            script.frames.clear();
        }
    }
    EXPECT_LT(answers["rooms"], 1000);
    EXPECT_LT(answers["joined"], 1000);
    EXPECT_GT(answers["limit"], 1000);

    Player& classmate = Connect();  // is not left without its list
    Say(classmate, R"({"type":"lobby"})");
    // A list past the limit is put off, not refused.
    Pass(1000);
    EXPECT_EQ(classmate.Heard().at(0).at("rooms").size(), 1u);
}

TEST_F(RoomsTest, ARushAtTheDoorKeepsNobodyFromComingBack) {
    const auto [ada] = Gather<1>("r");
    Player &bo = Connect(), &boAgain = Connect(), &rusher = Connect();
    const std::string ticket = Enter(bo);
    Say(*ada, kBegin);
    Lose(bo);
    while (Try(rusher, Join("r")) == "joined") Try(rusher, R"({"type":"leave"})");
    EXPECT_EQ(Try(rusher, Join("r")), "limit");
    // Bo shares the rusher's address, but a known ticket has a count of its own.
    EXPECT_EQ(Enter(boAgain, ticket), ticket);
}

TEST_F(RoomsTest, BurstsPassAndALastingFloodIsClosed) {
    const auto [ada, bo] = Gather<2>("r");
    const std::string call = CallWith("[]");
    // 5,000 calls every ten seconds stay under the 20,000 allowed in twenty seconds, while the
    // 25,000 at once below do not.
    for (int burst = 0; burst < 6; ++burst, Pass(10'000)) {
        for (int i = 0; i < 5000; ++i) Say(*ada, call);
        ASSERT_EQ(std::exchange(bo->frames, {}).size(), 5000u);
    }
    for (int i = 0; i < 25'000; ++i) Say(*ada, call);
    EXPECT_EQ(ada->closed, CloseCode::Policy);
    EXPECT_THAT(bo->frames.back(), HasSubstr("gone"));

    Player &cy = Connect(), &cyAgain = Connect();
    const std::string ticket = Enter(cy);
    const std::string large = CallWith(fmt::format(R"(["{}"])", std::string(10'000, 'x')));
    // A frame counts once, and once more for each full 1,024 bytes, so these count 10 each. 1,500
    // make 15,000, which passes; another 1,500 on the new connection make 30,000, because a
    // returning player is counted by ticket.
    for (int i = 0; i < 1500; ++i) Say(cy, large);
    EXPECT_FALSE(cy.closed);
    Enter(cyAgain, ticket);
    for (int i = 0; i < 1500; ++i) Say(cyAgain, large);
    EXPECT_EQ(cyAgain.closed, CloseCode::Policy) << "a return is no new start";
}

TEST_F(RoomsTest, WhateverComesInOnlySoundJsonGoesOut) {
    rooms.emplace(RoomsOptions{.limits = false});
    Mutator mutator;
    std::array<Player*, 5> seats{};
    for (int round = 0; round < 5000; ++round) {
        Player*& player = seats[mutator.Below(seats.size())];
        // A closed connection is replaced, so the rounds go on after an offence.
        if (!player || player->closed) Say(*(player = &Connect()), kSoundFrames[2 + mutator.Below(2)]);
        const std::string& sound = mutator.OneOf(kSoundFrames);
        // Two frames of three are spoiled; the rest go in whole.
        const std::string frame = mutator.Below(3) ? mutator.Spoil(sound) : sound;
        Say(*player, frame);
        // A frame that a second JSON parser refuses must have closed the connection. The reverse
        // is not asked, since sound JSON may offend too.
        ASSERT_TRUE(player->closed || Json::accept(frame)) << frame;
        // Once in about a hundred rounds the time is long enough to clear out an empty room, so
        // that path is tried as well.
        Pass(static_cast<UnixMillis>(mutator.Below(100) ? 50 : 90'000));
        for (Player* seat : seats) {
            if (!seat) continue;
            for (const std::string& sent : std::exchange(seat->frames, {})) ASSERT_TRUE(Json::accept(sent)) << sent;
        }
    }
}

}  // namespace
}  // namespace quenrel::server
