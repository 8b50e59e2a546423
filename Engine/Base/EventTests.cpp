/*
 * Checks who is called, and in which order, when handlers are replaced, removed, destroyed or
 * throw, also in the middle of a Raise. Handlers append to a string or set one, so a single
 * comparison shows both the calls and their order. Listener derives from Object, which lets an
 * event notice that its owner has been destroyed; the plain int owners have only their address as
 * identity.
 */
#include "Engine/Base/Event.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace quenrel {
namespace {

struct Listener : Object {
    std::string heard;
    void OnA(int value) { heard += "a" + std::to_string(value); }
    void OnB(int value) { heard += "b" + std::to_string(value); }
};

TEST(Event, SubscribingAgainReplacesAndKeepsOneHandlerForEachSlot) {
    Event<int> event;
    Listener listener;
    event.Subscribe(&listener, &Listener::OnA);
    event.Subscribe(&listener, &Listener::OnB);
    // Replacing removes the old entry and appends the new one, so OnA now runs after OnB.
    event.Subscribe(&listener, &Listener::OnA);
    event.Subscribe(&listener, [&](int) { listener.heard += "old"; });
    // Both lambdas use the default slot 0, so this one takes the place of "old".
    event.Subscribe(&listener, [&](int) { listener.heard += "new"; });
    event.Raise(1);
    EXPECT_EQ(listener.heard, "b1a1new");

    event.Unsubscribe(&listener, &Listener::OnB);
    // Without a method this removes slot 0, the lambda; OnA stays.
    event.Unsubscribe(&listener);
    event.Raise(2);
    EXPECT_EQ(listener.heard, "b1a1newa2");
    event.UnsubscribeAll(&listener);
    EXPECT_FALSE(event.HasSubscribers());
}

TEST(Event, RaisesOverASnapshotAndSkipsWhoeverHasGone) {
    Event<> event;
    std::string heard;
    int first = 0, second = 0, late = 0;
    auto dying = std::make_unique<Listener>();
    event.Subscribe(&first, [&] {
        heard += "1";
        event.Unsubscribe(&second);
        // The new entry goes into a copy of the list, so the running Raise doesn't reach it. In
        // the second Raise dying is null: subscribing once more would replace the entry and
        // silence it for that pass too.
        if (dying) event.Subscribe(&late, [&] { heard += "late"; });
        dying.reset();
    });
    event.Subscribe(&second, [&] { heard += "2"; });
    event.Subscribe(dying.get(), [&] { heard += "dead"; });
    event.Raise();
    EXPECT_EQ(heard, "1");
    event.Raise();
    EXPECT_EQ(heard, "11late");
}

TEST(Event, MayBeDestroyedWhileItIsRaised) {
    auto event = std::make_unique<Event<>>();
    std::string heard;
    int first = 0, second = 0;
    event->Subscribe(&first, [&] {
        // The event's destructor marks its entries as removed, while the snapshot in Raise keeps
        // this running lambda and its captures alive.
        event.reset();
        heard += "1";
    });
    event->Subscribe(&second, [&] { heard += "2"; });  // its owner may have gone with the event
    event->Raise();
    EXPECT_EQ(heard, "1");
}

TEST(Event, AFailingHandlerIsLoggedAndTheOthersRun) {
    Event<> event;
    Listener listener, other;
    // The temporary owner is destroyed at the end of this statement, so the Ref is left without
    // its object and using it throws.
    const Ref<Listener> gone = std::make_unique<Listener>().get();
    event.Subscribe(&listener, [&] { gone->heard = "never"; });
    event.Subscribe(&other, [&] { other.heard = "yes"; });
    const LogCapture log;
    event.Raise();
    EXPECT_EQ(other.heard, "yes");
    // Count looks for part of a line, so a namespace written before Listener doesn't matter.
    EXPECT_EQ(log.Count("Listener failed: used an object that is missing or destroyed"), 1);
}

}  // namespace
}  // namespace quenrel
