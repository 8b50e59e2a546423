// Three players and the real server: what one draws, the others get.
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/TestRoom.h"
#include "Server/Rooms/MutationTests.h"

#include <malloc.h>

namespace quenrel {
namespace {

using namespace testing;
using namespace RealtimeCalls;
using Texts = std::vector<std::string>;

// A line for every drawing event of a player, and the calls as they arrived.
struct Listener : Object {
    explicit Listener(RoomPlayer& player) {
        IRealtimeMultiplayerService& service = player.service;
        Note(service.OnBeginLineReceived, "begin");
        Note(service.OnAppendLineReceived, "append");
        Note(service.OnEndLineReceived, "end");
        // An undo without a stroke is written as number 0, so "remove 0 of 3" means that player 3
        // had nothing to take back.
        service.OnRemoveLineReceived.Subscribe(this, [this](int actor, const FinalStrokeData* stroke) {
            heard.push_back(fmt::format("remove {} of {}", stroke ? stroke->sortingOrder : 0, actor));
        });
        Note(service.OnProgressReceived, "progress");
        Note(service.OnEmojiReceived, "emoji");
        Note(service.OnDrawStatsReceived, "stats");
        Note(service.OnFinalStrokeReceived, "stroke");
        Note(service.OnFinalAnimationPlanReceived, "plan");
        service.OnDrawingSnapshotApplied.Subscribe(this, [this](const RealtimeDrawingSnapshotDto& snapshot) {
            heard.push_back(fmt::format("snapshot {}", snapshot.strokes.size()));
        });
        // The raw calls are kept beside the events, so that a test can tell a message that never
        // came from one that came and was ignored.
        player.client.CallReceived.Subscribe(this, [this](const RoomCall& call) { calls.push_back(call); });
    }
    template <class... Args>
    void Note(Event<Args...>& event, std::string name) {
        // The arguments are added one by one, each after a space: an emoji event with 2 and 5
        // becomes "emoji 2 5".
        event.Subscribe(this, [this, name](Args... args) { heard.push_back((name + ... + (' ' + ToJson(args)))); });
    }

    Texts heard;
    std::vector<RoomCall> calls;
};

// What a stroke looks like after the receiver has filled in who drew it; the numbered strokes have
// no owner of their own.
FinalStrokeData Owned(FinalStrokeData stroke, int actorNumber, std::string playerId) {
    stroke.actorNumber = actorNumber;
    stroke.playerId = std::move(playerId);
    return stroke;
}

FinalDrawingAnimationPlan WavingPlan() {
    FinalDrawingAnimationPlan plan;
    // Each part hangs on the one before: part 0 has the parent -1, part 4 has parent 3 and the
    // steps 4 and 9. Quotes and characters of several bytes in the name have to survive the JSON
    // and the cutting into chunks.
    for (int i = 0; i < 5; ++i) {
        plan.Parts.push_back({.PartName = "Pfötchen \"🐾\"",
                              .ParentPartIndex = i - 1,
                              .StepIndices = {i, i + 5},
                              .PivotLocalPosition = {0.3f, -1.7f, 0},
                              .Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 12.5f}}}});
    }
    return plan;
}

// The numbers of the strokes in a player's store, by who drew them.
std::vector<int> Stored(RoomPlayer& player) {
    std::vector<int> numbers;
    for (const auto& stroke : player.service.BuildDrawingSnapshot().strokes) numbers.push_back(stroke.sortingOrder);
    return numbers;
}

struct DrawingTogether : TestRoom {
    DrawingTogether() {
        // The order gives the numbers that the tests count on: Mia is 1, Tom 2 and Zoe 3.
        Gather({&mia, &tom, &zoe});
        // Without a begun match nobody would ask for snapshots, and strokes would count as
        // scribbles of the lobby.
        mia.service.SetRoomGo(true);
        Settle();
    }

    void Draw(RoomPlayer& player, int number, int points = 10) {
        player.service.SendFinalStroke(NumberedStroke(number, points));
        // Waiting after each stroke makes sure that all have it before the next step of a test.
        Settle();
    }
    void Undo(RoomPlayer& player) {
        player.service.SendRemoveLine();
        Settle();
    }
    // Long enough after its last return to be told everything again.
    void DropAndReturn(RoomPlayer& player) {
        LoseConnection(player);
        // Sixteen seconds exceed both the 15 between requests and the 10 between answers to one
        // seat about one player.
        loop.StepFor(16);
        ComeBack(player);
    }
};

TEST_F(DrawingTogether, EveryMessageArrivesAsItWasSentAndWithinItsLimit) {
    const Listener atMia(mia), atTom(tom), atZoe(zoe);
    const FinalDrawingAnimationPlan plan = WavingPlan();
    tom.service.SendBeginLine({1.5f, -2.1f, 9}, 0.14f, {1, 0.5f, 0.1f, 1}, "Füll", 101, 3, LineDrawnType{4});
    tom.service.SendAppendLine(std::array{0.1f, -1.2345678f}, std::array{1e-7f, 4.0f});
    tom.service.SendEndLine();
    // With 200 points this one needs many chunks, while the next is short; they must still arrive
    // in this order.
    tom.service.SendFinalStroke(NumberedStroke(1, 200));
    tom.service.SendFinalStroke(NumberedStroke(2));
    // One point is no line, so this is never sent, and the undo after it takes stroke 2.
    tom.service.SendFinalStroke(NumberedStroke(3, 1));
    tom.service.SendRemoveLine();
    // Progress is held between 0 and 1: 1.7 arrives as 1 and -0.2 as 0.
    for (const float progress : {0.3f, 1.7f, -0.2f}) tom.service.SendProgress(progress);
    tom.service.SendEmoji(5);
    tom.service.SendFinalAnimationPlan(&plan);
    // No plan means no message; the list below has only one.
    tom.service.SendFinalAnimationPlan(nullptr);
    tom.service.SendDrawStats({.accuracy = 0.87f, .durationSec = 95, .lineCount = 41});
    Settle();

    const Texts sent = {R"(begin {"x":1.5,"y":-2.1,"lineWidth":0.14,"r":1,"g":0.5,"b":0.1,"a":1,"actorNumber":2,)"
                        R"("sortingLayer":"Füll","sortingOrder":101,"stepIndex":3,"lineType":4})",
                        R"(append {"xPoints":[0.1,-1.2345678],"yPoints":[1e-07,4],"actorNumber":2})",
                        "end 2",
                        "stroke " + ToJson(Owned(NumberedStroke(1, 200), 2, "uid:Tom")),
                        "stroke " + ToJson(Owned(NumberedStroke(2), 2, "uid:Tom")),
                        "remove 2 of 2",
                        "progress 2 0.3",
                        "progress 2 1",
                        "progress 2 0",
                        "emoji 2 5",
                        "plan 2 " + ToJson(plan),
                        R"(stats {"accuracy":0.87,"durationSec":95,"lineCount":41,"actorNumber":2})"};
    EXPECT_EQ(atMia.heard, sent);
    EXPECT_EQ(atZoe.heard, sent);
    // The sender's own messages don't come back as events.
    EXPECT_THAT(atTom.heard, IsEmpty());
    for (const RoomCall& call : atMia.calls) {
        // 490 bytes is the hard limit that the warning about dropped messages names.
        if (const auto* text = std::get_if<std::string>(&call.Arguments[0])) EXPECT_LE(text->size(), 490u);
    }
    for (RoomPlayer* player : {&mia, &tom, &zoe}) {
        EXPECT_THAT(Stored(*player), ElementsAre(1));
        EXPECT_THAT(player->service.GetAllStats(), ElementsAre(Pair(2, DrawStatsDTO{0.87f, 95, 41, 2})));
    }
}

TEST_F(DrawingTogether, WhatDoesNotFitOrCannotBeDrawnIsNotSent) {
    const Listener atMia(mia);
    // The size of the record with an empty layer name; whatever the name adds comes on top of it.
    const size_t rest = ToJson(BeginLineData{}).size();
    for (const size_t bytes : {410, 411}) {
        // The "ä" has two bytes, hence the 2 taken off: the text has exactly 410 bytes, which
        // still fits, and then 411, which doesn't. In characters it is one fewer, so the warning
        // says jsonBytes=411 and jsonLen=410.
        tom.service.SendBeginLine({}, 0, {0, 0, 0, 0}, "ä" + std::string(bytes - rest - 2, 'x'), 0, 0, {});
    }
    tom.service.SendAppendLine(std::array{0.0f, 1.0f}, std::array{0.0f, NAN});
    tom.service.SendAppendLine(std::array{0.0f, 1.0f}, std::array{0.0f});
    Settle();
    // Only the record of 410 bytes has arrived.
    EXPECT_THAT(atMia.calls, SizeIs(1));
    EXPECT_EQ(log.Count("[RTM] DROP OnReceiveBeginLine: jsonBytes=411 safeLimit=410 hardLimit=490 jsonLen=410"), 1);
    EXPECT_EQ(log.Count("[RTM] SendAppendLine skipped: invalid float at index=1 x=1 y=nan"), 1);
    EXPECT_EQ(log.Count("[RTM] SendAppendLine skipped: length mismatch xs=2 ys=1"), 1);
}

TEST_F(DrawingTogether, WhatIsDrawnOutsideTheRoomIsToldAfterTheReturn) {
    Draw(tom, 1);
    Draw(tom, 2);
    LoseConnection(tom);
    {
        // Sending without a connection is no mistake, so it must not fill the log.
        const LogCapture quiet;
        tom.service.SendDrawStats({});
        tom.service.SendEmoji(1);
        // Takes stroke 2 out of Tom's own store only; the others still have it until he returns.
        Undo(tom);
        Draw(tom, 3);
        EXPECT_THAT(quiet.Lines(), IsEmpty());
    }
    EXPECT_THAT(Stored(mia), ElementsAre(1, 2));
    ComeBack(tom);
    // His snapshot brings stroke 3 and also makes the others drop stroke 2, so it does more than
    // add what is missing.
    for (RoomPlayer* player : {&mia, &tom, &zoe}) EXPECT_THAT(Stored(*player), ElementsAre(1, 3));
}

TEST_F(DrawingTogether, AStrokeInOneMessageOrWithoutAnOwnerIsItsSenders) {
    const Listener atMia(mia);
    tom.client.CallOthers(FinalStroke, {ToJson(NumberedStroke(1, 100))});
    // A transfer of a single chunk: index 0 of 1, with the whole stroke as its text.
    tom.client.CallOthers(FinalStrokeChunk,
                          {ToJson(RealtimeFinalStrokeChunkDto{2, "t", 0, 1, ToJson(NumberedStroke(2, 2))})});
    // The stats name no player, and are filed under number 2, who sent them.
    tom.client.CallOthers(DrawStats, {ToJson(DrawStatsDTO{})});
    Settle();
    EXPECT_THAT(atMia.heard, ElementsAre("stroke " + ToJson(Owned(NumberedStroke(1, 100), 2, "uid:Tom")),
                                         "stroke " + ToJson(Owned(NumberedStroke(2, 2), 2, "uid:Tom")),
                                         "stats " + ToJson(DrawStatsDTO{.actorNumber = 2})));
    EXPECT_THAT(Stored(mia), ElementsAre(1, 2));
}

// --- coming back -------------------------------------------------------------------------------------------------

TEST_F(DrawingTogether, WhoComesBackGetsAllStrokesOnce) {
    Draw(tom, 1, 200);
    Draw(mia, 2);
    LoseConnection(tom);
    Draw(zoe, 3);
    // Stroke 3 is drawn and taken back while Tom is away, so he must never get to see it.
    Undo(zoe);
    zoe.service.SendDrawStats({.accuracy = 0.5f});

    // The others draw on all the while, and take every fifth stroke back.
    const Listener atTom(tom);
    // Joined without waiting, so that the snapshots arrive in the middle of the new strokes.
    tom.service.JoinStartedRoom(kRoom, kPassword, tom.service.Ticket());
    for (int number = 4; number <= 240; ++number) {
        RoomPlayer& author = number % 2 ? mia : zoe;
        author.service.SendFinalStroke(NumberedStroke(number, 40));
        if (number % 5 == 0) author.service.SendRemoveLine();
        // One frame per stroke mixes live strokes and undos with the chunks of the snapshots.
        loop.Step(1 / 60.0f);
    }
    Settle();
    // Of the 237 strokes from 4 to 240, the 48 that 5 divides are taken back. The remaining 189
    // and strokes 1 and 2 make 191.
    EXPECT_THAT(Stored(mia), AllOf(SizeIs(191), Not(Contains(3)), Not(Contains(240))));
    EXPECT_EQ(Stored(tom), Stored(mia));
    // Compares the whole strokes too, since equal numbers could hide lost points.
    EXPECT_EQ(tom.service.BuildDrawingSnapshot().strokes, mia.service.BuildDrawingSnapshot().strokes);
    // One snapshot each from Mia and Zoe, who were both present. Only Zoe has stats, which she
    // sent while Tom was away.
    EXPECT_THAT(atTom.heard, AllOf(Contains(HasSubstr("snapshot")).Times(2), Contains(HasSubstr("stats")).Times(1)));
    EXPECT_EQ(tom.service.GetAllStats(), zoe.service.GetAllStats());
}

TEST_F(DrawingTogether, WhoComesBackCanUndoWhatWasDrawnBefore) {
    Draw(mia, 1);
    Draw(mia, 2);
    Draw(tom, 3);
    DropAndReturn(mia);
    Draw(mia, 4);
    Undo(mia);
    // The first undo takes stroke 4, this one stroke 2 from before the break. Tom's stroke 3 lies
    // between them but isn't hers.
    Undo(mia);
    // Zoe gets the picture anew, which shows that the undone strokes don't come back with a
    // snapshot either.
    DropAndReturn(zoe);
    for (RoomPlayer* player : {&mia, &tom, &zoe}) EXPECT_THAT(Stored(*player), ElementsAre(1, 3));
}

TEST_F(DrawingTogether, AnUndoTakesNoStrokeInPlaceOfOneThatTheRoomHasNoSpaceFor) {
    int number = 0;
    const auto draw = [&](int points) { return mia.service.SendFinalStroke(NumberedStroke(++number, points)); };
    const auto tomHas = [&](int strokes) {
        // Equal counts alone could hide different strokes, so the stores are compared as well.
        return loop.StepUntil([&] { return std::ssize(Stored(tom)) == strokes; }, 10) && Stored(tom) == Stored(mia);
    };
    while (draw(200)) continue;
    // The last number went to the stroke that was refused, so one fewer is in the store.
    const int kept = number - 1;
    EXPECT_TRUE(draw(2)) << "it is short enough";
    EXPECT_TRUE(tomHas(kept + 1));
    // The first undo takes the short stroke. The second belongs to the refused one and changes
    // nothing. Only the third takes a long stroke that was kept.
    for (const int left : {kept, kept, kept - 1}) {
        Undo(mia);
        EXPECT_TRUE(tomHas(left));
    }
}

TEST_F(DrawingTogether, WhoComesBackTwiceInARowIsToldEverythingALittleLater) {
    LoseConnection(tom);
    ComeBack(tom);
    LoseConnection(tom);
    Draw(mia, 1);
    Draw(tom, 2);
    ComeBack(tom);
    // The second request comes too soon after the first answer and has to wait; eleven seconds are
    // more than the ten between two answers.
    loop.StepFor(11);
    for (RoomPlayer* player : {&mia, &tom, &zoe}) EXPECT_THAT(Stored(*player), ElementsAre(1, 2));
}

TEST_F(DrawingTogether, WhoIsBackTellsAtOnceThoughTheMasterHasJustToldOfThem) {
    LoseConnection(tom);
    LoseConnection(zoe);
    // Drawn without a connection, so only Zoe can tell of it; what the master tells Tom in the
    // meantime lacks this stroke.
    Draw(zoe, 1);
    ComeBack(tom);
    ComeBack(zoe);
    EXPECT_THAT(Stored(tom), ElementsAre(1));
}

TEST_F(DrawingTogether, OfWhoIsAwayTheMasterTellsOrElseTheNextOne) {
    RoomPlayer ben(server, "Ben");
    LoseConnection(tom);
    Draw(zoe, 1);
    ComeBack(ben);  // as somebody new, who is told by Mia and Zoe
    LoseConnection(zoe);
    // Mia is the one to tell of those away, but nothing gets out of her game now, so Tom's
    // question stays without an answer.
    mia.network.state = NetworkState::Silent;
    ComeBack(tom);
    EXPECT_THAT(Stored(tom), IsEmpty());
    loop.StepFor(12);
    // Ben is the only one left who knows Zoe's stroke and can be heard.
    EXPECT_THAT(Stored(tom), ElementsAre(1));
}

TEST_F(DrawingTogether, AnUndoReachesWhoWasAwayThenAlsoFromSomebodyWhoHasBeenAwaySince) {
    for (RoomPlayer* witness : {&tom, &zoe}) {  // who has taken it back, and who has only seen that
        for (const int number : {1, 2}) Draw(tom, number);
        LoseConnection(mia);
        Undo(tom);
        LoseConnection(zoe);
        // Now all three are away, and the room has to last until the witness returns.
        LoseConnection(tom);
        ComeBack(*witness);
        ComeBack(mia);
        // The witness had the undo, so Mia loses stroke 2, which she still had when she left. In
        // the second round stroke 1 is drawn once more, and the single 1 shows that it isn't kept
        // twice.
        EXPECT_THAT(Stored(mia), ElementsAre(1));
        ComeBack(witness == &tom ? zoe : tom);
        loop.StepFor(16);
    }
}

TEST_F(DrawingTogether, ASeatHasItsOwnersStrokesAndOneGuestsAtMost) {
    Draw(zoe, 1);
    LoseConnection(zoe);
    // A deque keeps its elements where they are when it grows, so earlier guests stay valid while
    // later ones come.
    std::deque<RoomPlayer> guests;
    for (int number = 2; number < 12; ++number) {  // in hers and in the one that was free, by turns
        RoomPlayer& guest = guests.emplace_back(server, "Guest");
        ComeBack(guest);
        Draw(guest, number);
        // Two seats, Zoe's and the free one, with strokes of an owner and of one guest each make
        // four at most, however many guests have come.
        EXPECT_THAT(Stored(tom), AllOf(Contains(1), Contains(number), SizeIs(Le(4u))));
        guest.service.LeaveRoom();
        Settle();
    }
    loop.StepFor(11);  // her seat has been told enough
    ComeBack(zoe);
    // Zoe is back in her seat, so her guest's stroke is gone: hers and two of the other seat are
    // left.
    EXPECT_THAT(Stored(tom), AllOf(Contains(1), SizeIs(3)));
    EXPECT_EQ(Stored(zoe), Stored(tom));
}

TEST_F(DrawingTogether, ARoomOfTheSameNameIsAnotherRoom) {
    Draw(tom, 1);
    LoseConnection(tom);
    mia.service.LeaveRoom();
    zoe.service.LeaveRoom();
    Settle();
    News(mia);
    // Mia opens a room of the same name, but it has nothing to do with the one that Tom's ticket
    // is for.
    Gather({&mia});
    tom.service.JoinStartedRoom(kRoom, kPassword, tom.service.Ticket());
    EXPECT_THAT(News(tom), ElementsAre("join failed: Game does not exist"));
    // A refused return costs nothing: his old picture is still there.
    EXPECT_THAT(Stored(tom), ElementsAre(1));
    tom.service.JoinRoom(kRoom, kPassword);
    EXPECT_THAT(News(tom), ElementsAre("joined"));
    // Joining as somebody new brings another ticket, and with it an empty store.
    EXPECT_THAT(Stored(tom), IsEmpty());
}

TEST_F(DrawingTogether, AnAnswerOfTheLargestSizeGetsNobodyShutOut) {
    RealtimeDrawingSnapshotDto huge{.ownerActorNumber = 1};
    for (int i = 1; i <= 400; ++i) huge.strokes.push_back(NumberedStroke(i, 200));
    // Put straight into Mia's store, so that the only big transfer is her answer to Tom.
    mia.service.ApplyDrawingSnapshot(huge);
    // More than 200 strokes make the answer large, fewer than 400 show that the store reached its
    // limit.
    ASSERT_THAT(Stored(mia), SizeIs(AllOf(Gt(200u), Lt(400u))));
    DropAndReturn(tom);
    loop.StepFor(5);
    EXPECT_EQ(Stored(tom), Stored(mia));
    // If the server had shut Mia out for sending too much at once, it would be among her news.
    EXPECT_THAT(mia.news, IsEmpty());
}

// --- Zoe has rebuilt her game ------------------------------------------------------------------------------------

struct AHostileMember : DrawingTogether {
    // Goes straight to the client, past the checks that the service makes before it sends.
    void Say(const char* method, std::vector<RoomValue> arguments) { zoe.client.CallOthers(method, arguments); }
    void SayInChunks(const char* method, const std::string& record, int actorNumber = 3) {
        // The number in the chunk can differ from the one in the record inside, so a test can lie
        // in either place.
        const RealtimeFinalStrokeChunkDto chunk{.actorNumber = actorNumber, .transferId = "t"};
        for (const std::string& text : WriteChunks(chunk, record, 160)) Say(method, {text});
    }
    static void SendSnapshot(RoomPlayer& from, int target, const RealtimeDrawingSnapshotDto& snapshot) {
        const RealtimeDrawingSnapshotChunkDto chunk{.transferId = "t", .targetActorNumber = target};
        for (const std::string& text : WriteChunks(chunk, ToJson(snapshot), 200)) {
            from.client.CallOthers(DrawingSnapshotChunk, {text});
        }
    }
};

TEST_F(AHostileMember, SpeaksForNobodyElse) {
    Draw(tom, 1);
    const Listener atMia(mia), atTom(tom);
    for (const char* method : {EndLine, RemoveLine, Emoji, Progress, DrawingSnapshotRequest}) {
        // Claims to be Tom, nobody, and a number that would become 3, her own, if it were cut to
        // 32 bits.
        for (const int64_t actor : {int64_t{2}, int64_t{0}, (int64_t{1} << 32) + 3}) Say(method, {actor, 1});
    }
    Say(BeginLine, {ToJson(BeginLineData{.actorNumber = 2})});
    Say(AppendLine, {ToJson(AppendLineData{{1}, {1}, 2})});
    Say(DrawStats, {ToJson(DrawStatsDTO{.actorNumber = 2})});
    const std::string toms = ToJson(Owned(NumberedStroke(2), 2, "uid:Tom"));
    Say(FinalStroke, {toms});
    // Here the chunk itself names Tom; in the next call the chunk is honest and only the stroke
    // inside claims to be his. Both have to be refused.
    SayInChunks(FinalStrokeChunk, toms, 2);
    SayInChunks(FinalStrokeChunk, toms, 3);
    SayInChunks(FinalAnimationPlanChunk, ToJson(WavingPlan()), 2);
    zoe.client.SetLocalProperties({{PlayerKeys::PlayerId, "uid:Tom"}});
    Undo(zoe);

    // All that Mia hears is Zoe's own undo, which had no stroke to take.
    EXPECT_THAT(atMia.heard, ElementsAre("remove 0 of 3"));
    // The requests named Tom as the one who asks, yet no answer goes to him, because the sender
    // counts and not the claim.
    EXPECT_THAT(atTom.calls, Not(Contains(Field(&RoomCall::Method, DrawingSnapshotChunk))));
    EXPECT_THAT(Stored(mia), ElementsAre(1));
}

TEST_F(AHostileMember, GetsNoAbsurdNumberThrough) {
    const Listener atMia(mia);
    // The first is too large for a double, the second is a fine double but far out of any useful
    // range, and the third isn't JSON at all.
    for (const std::string absurd : {"1e999", "-1e30", "NaN"}) {
        for (const char* key : {"x", "lineWidth", "g", "stepIndex"}) {
            Say(BeginLine, {fmt::format(R"({{"{}":{}}})", key, absurd)});
        }
        Say(AppendLine, {R"({"xPoints":[1],"yPoints":[)" + absurd + "]}"});
        Say(DrawStats, {R"({"actorNumber":3,"accuracy":)" + absurd + "}"});
        for (const std::string& stroke :
             {R"({"xs":[1,2],"ys":[1,)" + absurd + "]}", R"({"xs":[1,2],"ys":[1,2],"lineWidth":)" + absurd + "}"}) {
            // Each bad stroke is tried whole and in chunks, since the two ways meet only after the
            // chunks are put together.
            Say(FinalStroke, {stroke});
            SayInChunks(FinalStrokeChunk, stroke);
        }
        SayInChunks(FinalAnimationPlanChunk, R"({"Parts":[{"Motions":[{"To":{"z":)" + absurd + "}}]}]}");
        SayInChunks(FinalAnimationPlanChunk, R"({"SpaceRootLocalToWorldMatrix":{"e13":)" + absurd + "}}");
    }
    // Every number in these two plans is harmless; it is the 1200 motions, and then the 1200
    // steps, that are too many.
    const FinalDrawingAnimationPartPlan restless{.Motions = std::vector<FinalDrawingAnimationMotionPlan>(600)};
    SayInChunks(FinalAnimationPlanChunk, ToJson(FinalDrawingAnimationPlan{.Parts = {restless, restless}}));
    const FinalDrawingAnimationPartPlan greedy{.StepIndices = std::vector<int>(600)};
    SayInChunks(FinalAnimationPlanChunk, ToJson(FinalDrawingAnimationPlan{.Parts = {greedy, greedy}}));
    Say(BeginLine, {"null"});
    // Announces two billion chunks, far above the 4096 that a transfer may have, and must not make
    // Mia set aside memory for them.
    Say(FinalStrokeChunk, {ToJson(RealtimeFinalStrokeChunkDto{3, "t", 0, 2'000'000'000, "{"})});
    Settle();
    EXPECT_THAT(atMia.heard, IsEmpty());
    // Revision 0 means that nothing has even touched the store.
    EXPECT_EQ(mia.service.GetDrawingSnapshotRevision(), 0);
}

TEST_F(AHostileMember, TellsNobodyWhatTheOthersHaveDrawn) {
    const RealtimeDrawingSnapshotDto forged{.ownerActorNumber = 1, .strokes = {NumberedStroke(66)}, .stats = {{}}};
    Draw(mia, 1);
    // Tom has no open question at this point, so a snapshot from the right player is ignored too.
    SendSnapshot(mia, 2, forged);  // not even Mia does, unasked
    Settle();
    EXPECT_THAT(Stored(tom), ElementsAre(1));

    // While Tom's question is open, Zoe is quicker than Mia.
    LoseConnection(tom);
    // Holds Mia's true answer back, so that the false ones arrive first.
    mia.network.state = NetworkState::Silent;
    ComeBack(tom);
    // Tom's return is the fourth entry into the room, so his seat is actor 4 now. Zoe was asked
    // neither about Mia nor about Tom himself.
    for (const int owner : {1, 2}) SendSnapshot(zoe, 4, {.ownerActorNumber = owner, .strokes = {NumberedStroke(66)}});
    Settle();
    EXPECT_THAT(Stored(tom), ElementsAre(1));
    // The true answer gets through now and closes the question, so the forged one after it comes
    // too late.
    mia.network.state = NetworkState::On;
    Settle();
    SendSnapshot(mia, 4, forged);  // the question has had its answer
    Settle();
    EXPECT_THAT(Stored(tom), ElementsAre(1));
    EXPECT_THAT(tom.service.GetAllStats(), IsEmpty());
}

TEST_F(AHostileMember, GetsOnlyTheSoundPartOfItsAnswerThrough) {
    LoseConnection(tom);
    // Keeps the honest answer of her game from closing the question before the made-up ones are on
    // their way.
    zoe.network.state = NetworkState::Silent;
    ComeBack(tom);
    RealtimeDrawingSnapshotDto snapshot{.ownerActorNumber = 3,
                                        .strokes = {NumberedStroke(1), NumberedStroke(2)},
                                        .stats = {{.accuracy = 1e9f, .actorNumber = 1}}};
    // Spoils only the second stroke; the first has to survive although its neighbour and the stats
    // are refused.
    snapshot.strokes[1].lineWidth = 1e30f;
    SendSnapshot(zoe, 4, {.ownerActorNumber = 1, .strokes = {NumberedStroke(66)}});  // she was asked only of herself
    SendSnapshot(zoe, 4, snapshot);
    zoe.network.state = NetworkState::On;
    Settle();
    EXPECT_THAT(Stored(tom), ElementsAre(1));
    EXPECT_THAT(tom.service.GetAllStats(), IsEmpty());
}

TEST_F(AHostileMember, KeepsNoAnswerFromArrivingWithAnOddNameOrByDrawingWithoutEnd) {
    RealtimeDrawingSnapshotDto scribbles{.ownerActorNumber = 3};
    for (int i = 1; i <= 6000; ++i) {
        // Numbers from 101 up don't collide with strokes 1 and 2, which the test looks for at the
        // end.
        scribbles.strokes.push_back(NumberedStroke(100 + i, 33));
        scribbles.strokes.back().sortingLayer = std::string(128, i % 2 ? '"' : '\1');
    }
    zoe.service.ApplyDrawingSnapshot(scribbles);
    Draw(tom, 1);
    Draw(mia, 2);
    DropAndReturn(tom);
    loop.StepFor(5);
    EXPECT_THAT(Stored(tom), IsSupersetOf({1, 2}));
    // Tom has as many strokes as Zoe herself, so the answer came through whole despite its size.
    EXPECT_EQ(Stored(tom).size(), Stored(zoe).size());
}

TEST_F(AHostileMember, LeavesNothingHalfToldBehind) {
    const std::string stroke = ToJson(NumberedStroke(1));
    const auto say = [&](int index, const std::string& half) {
        Say(FinalStrokeChunk, {ToJson(RealtimeFinalStrokeChunkDto{3, "t", index, 2, half})});
        Settle();
    };
    say(0, stroke.substr(0, 100));
    DropAndReturn(zoe);
    // The first half was dropped when she left, so the second stays alone, though she has kept
    // number 3 and the transfer its id.
    say(1, stroke.substr(100));
    EXPECT_THAT(Stored(mia), IsEmpty());
    // Completes the transfer together with the second half sent after her return; the order of the
    // chunks doesn't matter.
    say(0, stroke.substr(0, 100));
    EXPECT_THAT(Stored(mia), ElementsAre(1));
}

TEST_F(AHostileMember, GetsOneAnswerHoweverOftenItAsks) {
    Draw(mia, 1, 200);
    const Listener atZoe(zoe);
    for (int i = 0; i < 1000; ++i) {
        // She asks under her own number and wants Mia's drawing, so each single request is a
        // proper one.
        zoe.client.CallMaster(DrawingSnapshotRequest, {3, 1});
        if (i % 100 == 0) Settle();
    }
    const auto first = FromJson<RealtimeDrawingSnapshotChunkDto>(std::get<std::string>(atZoe.calls.at(0).Arguments[0]));
    // Each chunk says how many its transfer has. If the calls are exactly that many, one answer
    // was sent and not a second.
    EXPECT_THAT(atZoe.calls, SizeIs(first.totalChunks));
}

TEST_F(AHostileMember, CostsTheOthersNoStrokeAndNoMemoryWithTenThousandSpoiledMessages) {
    const std::string stroke = ToJson(NumberedStroke(0, 3)), plan = ToJson(WavingPlan());
    const std::pair<const char*, std::string> sound[] = {
        {BeginLine, ToJson(BeginLineData{.x = 1.5f, .lineWidth = 0.1f, .actorNumber = 3, .sortingLayer = "Fill"})},
        {AppendLine, ToJson(AppendLineData{{1, 2.5f}, {3, 4}, 3})},
        {DrawStats, ToJson(DrawStatsDTO{0.5f, 10, 3, 3})},
        {FinalStroke, stroke},
        {FinalStrokeChunk, ToJson(RealtimeFinalStrokeChunkDto{3, "3_1", 0, 1, stroke})},
        {FinalAnimationPlanChunk, ToJson(FinalAnimationPlanChunkDto{3, "3_1", 1, 4000, plan.substr(0, 160)})},
        {DrawingSnapshotChunk, ToJson(RealtimeDrawingSnapshotChunkDto{"3_1_1", 3, 1, 0, 1, "{}"})}};
    // The last name belongs to no method, and such a call has to be ignored.
    const char* withNumbers[] = {EndLine, RemoveLine, Progress, Emoji, DrawingSnapshotRequest, "OnReceiveNothing"};
    const RoomValue odd[] = {{}, true, 3, -1, INT64_MAX, 0.5, 1e300, "3"};
    server::Mutator mutator;
    // The server lets only text through that is text, and of a size.
    const auto spoil = [&](const std::string& text) {
        // Cutting by bytes can split a character, so the text is turned into code points and back
        // only after the cut.
        return ToUtf8(ToCodePoints(mutator.Spoil(text).substr(0, 2000)));
    };

    const auto storm = [&](int number) {
        // Catches what is logged during the storm, so that it can be searched for errors below;
        // warnings are allowed.
        const LogCapture forgotten;
        for (int i = 0; i < 1000; ++i) {
            // Tom draws in the midst of it, and his stroke has to reach the others all the same.
            if (i == 500) tom.service.SendFinalStroke(NumberedStroke(number));
            if (i % 50 == 0) SayInChunks(FinalAnimationPlanChunk, spoil(plan));
            if (i % 5 == 0) Say(withNumbers[mutator.Below(6)], {odd[mutator.Below(8)], odd[mutator.Below(8)]});
            if (i % 5 == 0) {
                // Each has an id of its own and only its first chunk, so a storm leaves 200 such
                // transfers begun.
                const RealtimeFinalStrokeChunkDto begun{3, fmt::format("{}_{}", number, i), 0, 4000, stroke};
                Say(FinalStrokeChunk, {ToJson(begun)});
            }
            const auto& [method, text] = sound[mutator.Below(std::size(sound))];
            Say(method, {spoil(text)});
        }
        loop.StepFor(2);  // slowly enough for the server to let her stay
        for (const LogCapture::Line& line : forgotten.Lines()) ASSERT_NE(line.level, LogLevel::Error) << line.text;
    };
    // Heap blocks in use, plus the large ones that the allocator maps separately.
    const auto bytesInUse = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    // The first storm fills whatever is filled only once, so the measuring starts after it.
    storm(1);
    const size_t before = bytesInUse();
    for (int number = 2; number <= 10; ++number) storm(number);
    // The nine storms begin 1800 transfers like those above. If each left only 112 bytes behind,
    // that would be 201,600, over the limit.
    EXPECT_LT(bytesInUse(), before + 200'000);

    for (RoomPlayer* player : {&mia, &tom, &zoe}) {
        // No news means that nobody, Zoe included, was thrown out of the room.
        EXPECT_THAT(player->news, IsEmpty());
        EXPECT_THAT(Stored(*player), IsSupersetOf({1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
    }
}

}  // namespace
}  // namespace quenrel
