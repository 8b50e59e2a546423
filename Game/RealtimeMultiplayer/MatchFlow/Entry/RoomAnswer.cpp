/*
 * Turns the service's events into one answer that can be awaited. AskForRoomAsync sets up a
 * Listener, makes the request and waits for an event, the time limit or a cancel. Whichever result
 * is set first stands, as TrySetResult ignores the later ones. Failures and refusals arrive as
 * text, so their outcome is found by looking for known phrases, whatever their case.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomAnswer.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

using Outcome = JoinScanOutcome;

bool Says(const std::string& message, const char* words) {
    return ToLowerInvariant(message).find(ToLowerInvariant(words)) != std::string::npos;
}

Outcome OfFailure(const std::string& message) {
    const bool isMissing = Says(message, "Game does not exist") || Says(message, "No match found");
    return isMissing ? Outcome::NotFound : Outcome::OtherFail;
}

Outcome OfRefusal(const std::string& message) {
    if (Says(message, "Wrong password")) return Outcome::WrongPassword;
    return Says(message, "Room already started") ? Outcome::RoomStarted : Outcome::OtherFail;
}

// It hears the service for as long as it lives.
struct Listener : Object {
    explicit Listener(IRealtimeMultiplayerService& realtime) {
        const auto onFailed = [this](int16_t code, const std::string& message) {
            Hear({OfFailure(message), message, code});
        };
        realtime.OnLocalPlayerJoinedRoomEvent.Subscribe(this, [this] { Hear({Outcome::Success}); });
        realtime.OnJoinRoomFailedEvent.Subscribe(this, onFailed);
        realtime.OnCreateRoomFailedEvent.Subscribe(this, onFailed);
        realtime.OnWrongMessage.Subscribe(this,
                                          [this](const std::string& message) { Hear({OfRefusal(message), message}); });
    }
    void Hear(RoomAnswer answer) const { first.TrySetResult(std::move(answer)); }

    CompletionSource<RoomAnswer> first;
};

}  // namespace

Task<RoomAnswer> AskForRoomAsync(IRealtimeMultiplayerService* realtime, std::function<void()> request,
                                 float timeoutSeconds, CancelToken ct) {
    if (ct.IsCancelled()) co_return {Outcome::Cancelled};
    // The listener has to be there before the request is made, or an answer raised during
    // request() would be lost.
    const Listener listener(*realtime);
    request();
    co_await WhenAny(listener.first.GetTask(), Delay(timeoutSeconds, ct));
    // This has an effect only if nothing was heard. An arrival that coincides with a cancel stays
    // a Success, and the caller has to deal with the room.
    listener.Hear({ct.IsCancelled() ? Outcome::Cancelled : Outcome::Timeout});
    co_return listener.first.GetTask().Result();
}

}  // namespace quenrel
