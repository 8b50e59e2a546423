// For tests: a member of a room whose game has been rebuilt to spoil the match. It never runs out of ideas, and has the
// same ones in every run.
//
//   Stranger eve(*zoe, "Tigers", "4711", {"uid:Tom"});
//   RunSafe(eve.StayAsync(gone.Token()), "Eve");
#pragma once

#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/TestRoom.h"
#include "Server/Rooms/MutationTests.h"

namespace quenrel {

// Messages and room properties go straight through the player's client, past its service. The
// service serves only to join, to leave and to give the ticket. The player is held by reference
// and must outlive the stranger.
class Stranger {
public:
    // `friends` are the ids that it may claim to have.
    Stranger(RoomPlayer& player, std::string room, std::string password, std::vector<std::string> friends)
        : _player(player), _room(std::move(room)), _password(std::move(password)), _friends(std::move(friends)) {}

    // Counts attempts to join, whether or not they got in.
    int returns = 0;

    // One act for each frame until cancelled. The task works on this object, which must stay alive
    // until it has ended.
    Task<> StayAsync(CancelToken gone) {
        for (; !gone.IsCancelled(); co_await NextFrame{}) Act();
    }

private:
    void Act() {
        if (!_player.client.InRoom()) return ComeBack();
        // While inside, the wait is cleared, so the first knock after leaving comes at once.
        _nextKnock = 0;
        // One of these is picked by its place in the list. Adding or moving one changes what the
        // same sequence of choices does from then on.
        const std::function<void()> ideas[] = {
            [this] { Scribble(LineDrawnType::StampWatercolor, 20); },
            [this] { Scribble(LineDrawnType::Contour, 5); },
            [this] { Say(RealtimeCalls::RemoveLine, {Me(), static_cast<int64_t>(_mutator.Below(UINT32_MAX))}); },
            [this] { Say(RealtimeCalls::RemoveLine, {SomeActor()}); },
            [this] { Say(RealtimeCalls::Progress, {SomeActor(), 0.01 * static_cast<double>(_mutator.Below(200))}); },
            [this] { Say(RealtimeCalls::Emoji, {Me(), static_cast<int64_t>(_mutator.Below(20))}); },
            [this] { Say(RealtimeCalls::DrawStats, {ToJson(DrawStatsDTO{1, 1, 1, static_cast<int>(Me())})}); },
            [this] { SayInChunks(RealtimeCalls::FinalAnimationPlanChunk, ToJson(EndlessMotion())); },
            [this] { Say(RealtimeCalls::DrawingSnapshotChunk, {ForgedSnapshot()}); },
            [this] { Say(RealtimeCalls::DrawingSnapshotRequest, {Me(), SomeActor()}); },
            [this] { DealPartsAgainAndAgain(); },
            [this] { _player.client.BeginMatch(); },
            [this] { Say(RealtimeCalls::BeginLine, {_mutator.Spoil(ToJson(BeginLineData{.lineWidth = 1}))}); },
            [this] { DrawMoreThanItKeeps(); },
            [this] { SpoilRoom(); },
            [this] { _player.client.SetLocalProperties({{PlayerKeys::PlayerId, _mutator.OneOf(_friends)}}); },
        };
        ideas[_mutator.Below(std::size(ideas))]();
        // Comes after the idea, so that one is still sent from inside the room.
        if (_mutator.Below(10) == 0) _player.service.LeaveRoom();
    }

    int64_t Me() const { return _player.client.LocalPlayer().Number; }
    // From 1 to one above its own number: as actor 3 it names 1, 2, 3 or 4, so also itself and
    // perhaps nobody.
    int64_t SomeActor() { return 1 + static_cast<int64_t>(_mutator.Below(static_cast<size_t>(Me()) + 1)); }

    // As somebody new, who may claim to be a friend, or once more as the same.
    void ComeBack() {
        // Joining takes a while, and without this wait each frame until then would start another
        // attempt. Nothing is drawn from `_mutator` before it, so waiting uses up no choices.
        if (Time::RealNow() < _nextKnock) return;
        _nextKnock = Time::RealNow() + 1;
        ++returns;
        // The id must be in place before the service is initialised and joins. It is chosen apart
        // from the ticket, so a friend's id may come with the stranger's own ticket.
        _player.identity.id = _mutator.Below(2) ? _mutator.OneOf(_friends) : "uid:" + std::to_string(returns);
        // U+202E turns the text after it from right to left, which tries whatever shows the name.
        _player.service.Initialize("Stranger\u202E" + std::to_string(returns));
        _player.service.JoinStartedRoom(_room, _password, _mutator.Below(2) ? _player.service.Ticket() : "");
    }

    void Say(const char* method, std::vector<RoomValue> arguments) {
        for (RoomValue& argument : arguments) {
            // Taken apart into code points and put together again, so the text is encoded anew
            // after Spoil has been at it.
            if (auto* text = std::get_if<std::string>(&argument)) *text = ToUtf8(ToCodePoints(*text));
        }
        _player.client.CallOthers(method, arguments);
    }
    void SayInChunks(const char* method, const std::string& record) {
        // The same envelope carries strokes and the animation plan; only `method` tells them
        // apart. A new transfer id keeps the chunks of two records from being joined.
        const RealtimeFinalStrokeChunkDto chunk{.actorNumber = static_cast<int>(Me()),
                                                .transferId = std::to_string(++_transfers)};
        for (const std::string& text : WriteChunks(chunk, record, 160)) Say(method, {text});
    }

    void Scribble(LineDrawnType brush, int strokes) {
        for (int i = 0; i < strokes; ++i) {
            // The numbers begin at 1001, and NumberedStroke takes the step from them: 1001 gives
            // step 0, 1002 step 1, so a run of 20 reaches all of 0 to 6.
            FinalStrokeData stroke = NumberedStroke(++_strokes, 20);
            // The record names a friend as its owner, while the envelope around it bears the
            // stranger's own actor number.
            stroke.playerId = _mutator.OneOf(_friends);
            stroke.lineWidth = 1;
            stroke.lineType = static_cast<int>(brush);
            SayInChunks(RealtimeCalls::FinalStrokeChunk, ToJson(stroke));
        }
    }
    // Across the page, for a record of two near points or none.
    void DrawMoreThanItKeeps() {
        Say(RealtimeCalls::BeginLine,
            {ToJson(BeginLineData{.lineWidth = 1, .a = 1, .actorNumber = static_cast<int>(Me()), .lineType = 1})});
        Say(RealtimeCalls::AppendLine, {ToJson(AppendLineData{{9, -9, 0.1f}, {5, -5, 0}, static_cast<int>(Me())})});
        // The live line has run to (9, 5) and (-9, -5), but the record, if there is one, owns up
        // only to (0, 0) and (0.1, 0). Whoever keeps the live line shows ink that no record has.
        if (_mutator.Below(2)) {
            const FinalStrokeData record{.lineWidth = 1, .a = 1, .xs = {0, 0.1f}, .ys = {0, 0}, .lineType = 1};
            SayInChunks(RealtimeCalls::FinalStrokeChunk, ToJson(record));
        }
        Say(RealtimeCalls::EndLine, {Me()});
    }
    // So that nobody finds back to their drawing.
    void SpoilRoom() {
        _player.client.SetRoomDoors(false, false);
        _player.client.SetRoomProperties(
            {{RoomKeys::Password, "locked"},
             {RoomKeys::Public, true},
             {RoomKeys::Go, false},
             {RoomKeys::ForceSameDrawing, true},
             {RoomKeys::DrawingId, "WaterAndFire"},
             {RoomKeys::PartMode, "random"},
             {RoomKeys::PartMap, fmt::format("{0}:2;{1}:2;{2}:2", Me() + 1, Me() + 2, Me() + 3)}});
    }
    void DealPartsAgainAndAgain() {
        // Sends 49 versions within one frame. The next time it begins at 1 again, so the version
        // also goes backwards.
        for (int version = 1; version < 50; ++version) {
            _player.client.SetRoomProperties({{RoomKeys::PartMode, "random"}, {RoomKeys::PartVersion, version}});
        }
    }
    static FinalDrawingAnimationPlan EndlessMotion() {
        return {.Parts = {{.StepIndices = {0, 1, 2}, .Motions = {{.MotionType = FinalMotionType::Spin}}}}};
    }
    std::string ForgedSnapshot() {
        // The owner inside and the actor outside are chosen separately and may differ. Beyond its
        // owner the snapshot is left at its defaults.
        const RealtimeDrawingSnapshotDto nothing{.ownerActorNumber = static_cast<int>(SomeActor())};
        return ToJson(RealtimeDrawingSnapshotChunkDto{std::to_string(++_transfers), 0, static_cast<int>(SomeActor()), 0,
                                                      1, ToJson(nothing)});
    }

    RoomPlayer& _player;
    const std::string _room, _password;
    const std::vector<std::string> _friends;
    // Every choice comes from this one sequence, so one more call anywhere shifts all that follow.
    server::Mutator _mutator;
    double _nextKnock = 0;
    int _transfers = 0, _strokes = 1000;
};

}  // namespace quenrel
