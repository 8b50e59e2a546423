/*
 * Checks the container with a small chain of services: State needs Saver, which needs Clock. The
 * destructors write into gEnded, which shows the order of the end.
 */
#include "Engine/Scene/Container.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

struct ISaver {
    virtual ~ISaver() = default;
    virtual int Save() = 0;
};
struct IClock {
    virtual ~IClock() = default;
};

std::string gEnded;

struct Clock : IClock {
    ~Clock() override { gEnded += "clock "; }
};
struct Unused {
    virtual ~Unused() = default;  // puts the second contract at another address than the object
    int padding = 0;
};
struct Saver : Unused, ISaver {
    explicit Saver(IClock* clock) : clock(clock) {}
    ~Saver() override { gEnded += "saver "; }
    int Save() override { return 42; }
    IClock* clock;
};
// Construct tries no argument, then one, then two, before three fit. The third asks for the class
// itself, which must therefore be a contract too.
struct State {
    State(ISaver* saver, IClock* clock, Saver* same) : saver(saver), clock(clock), same(same) {}
    ISaver* saver;
    IClock* clock;
    Saver* same;
};

TEST(Container, MakesOneObjectForAllItsContractsOnFirstUse) {
    // The string is shared by all tests of the process, and Saver and Clock add to it wherever
    // they end.
    gEnded.clear();
    {
        Container services;
        // Saver comes before the clock it needs, which is fine because nothing is made until Make
        // asks.
        services.Single<ISaver, Saver, Saver>();
        services.Single<IClock, Clock>();
        const std::unique_ptr<State> state = services.Make<State>();
        EXPECT_EQ(state->saver->Save(), 42);
        // The cast moves the pointer to the second base, so this holds only if both contracts lead
        // to one object.
        EXPECT_EQ(state->saver, static_cast<ISaver*>(state->same));
        EXPECT_EQ(state->same->clock, state->clock);
    }
    EXPECT_EQ(gEnded, "saver clock ");  // whoever uses another ends before it
}

TEST(Container, SaysWhatIsMissingAndWhoAskedForIt) {
    auto complaint = [](Container& services) -> std::string {
        try {
            services.Get<ISaver>();
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    Container services;
    services.Single<ISaver, Saver>();
    EXPECT_NE(complaint(services).find("IClock, asked for by "), std::string::npos) << complaint(services);
    // Now the clock asks for the saver that is waiting for it.
    services.Single<IClock>([](Container& c) -> std::unique_ptr<IClock> {
        c.Get<ISaver>();
        return nullptr;
    });
    EXPECT_NE(complaint(services).find("ISaver needs itself"), std::string::npos) << complaint(services);
    Clock clock;
    // Replaces the maker above, which closes the circle no longer.
    services.Use<IClock>(clock);
    EXPECT_EQ(services.Get<ISaver>().Save(), 42);  // earlier failures left nothing behind
}

}  // namespace
}  // namespace quenrel
