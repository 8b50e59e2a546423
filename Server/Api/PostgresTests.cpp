// Several servers on one database, and a database that fails them.
#include <gmock/gmock.h>

#include <barrier>

#include "Engine/Base/Log.h"
#include "Server/Testing/TestPostgres.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

const std::string kDevice(32, 'd');

class PostgresTogether : public testing::Test {
protected:
    void ExpectAPushToCross() {
        there.Call(ben, "friends_registerPushToken", {{"token", kDevice}});
        const auto poll = there.Poll(kDevice);
        EXPECT_EQ(here.Invite(anna, ben), "ok");
        ASSERT_TRUE(Eventually([&] { return there.Pass(0), poll->has_value(); }));
        EXPECT_THAT(poll->value().body, HasSubstr("game_invite"));
        EXPECT_FALSE(*here.Poll(kDevice));
    }
    static bool Recovers(TestServer& server) {
        return Eventually([&] { return server.Pass(100), server.Get("/v1/health").status == 200; });
    }

    LogCapture log;
    TestPostgres& postgres = TestPostgres::Emptied();
    TestServer here{postgres.Url()}, there{postgres.Url()};
    Account anna = here.SignUp(), ben = here.SignUp();
};

TEST_F(PostgresTogether, ARequestMadeOnOneServerIsAcceptedOnTheOtherAndAPushCrosses) {
    EXPECT_EQ(here.Do(anna, "sendRequest", ben), "ok");
    EXPECT_EQ(there.Do(ben, "acceptIncoming", anna), "ok");
    EXPECT_EQ(here.Sees(anna, ben), "friends");
    ExpectAPushToCross();
}

TEST_F(PostgresTogether, WhatTwoServersDoToOnePairAtOnceComesOneAfterTheOther) {
    for (int round = 0; round < 60; ++round) {
        const bool blocks = round % 2;
        std::barrier start(2);
        std::jthread other([&] {
            start.arrive_and_wait();
            EXPECT_EQ(there.Do(ben, blocks ? "block" : "sendRequest", anna), "ok");
        });
        start.arrive_and_wait();
        EXPECT_NE(here.Do(anna, "sendRequest", ben), "503 unavailable");
        other.join();
        ASSERT_EQ(here.Sees(anna, ben) + "," + here.Sees(ben, anna), blocks ? ",blocked" : "friends,friends");
        here.Do(ben, blocks ? "unblock" : "removeFriend", anna);
    }
}

TEST_F(PostgresTogether, ServersMayStartAtOnceOnAnEmptyDatabase) {
    TestPostgres::Emptied();
    std::vector<std::jthread> starts;
    for (int i = 0; i < 4; ++i) starts.emplace_back([&] { EXPECT_NO_THROW(TestServer(postgres.Url()).SignUp()); });
}

TEST_F(PostgresTogether, WhileTheDatabaseIsAwayItIs503AndThenAsBefore) {
    here.Befriend(anna, ben);
    postgres.Stop();
    for (int i = 0; i < 10; ++i, here.Pass(100)) {
        EXPECT_EQ(here.Do(anna, "removeFriend", ben), "503 unavailable");
        EXPECT_EQ(here.Get("/v1/health").Outcome(), "503 unavailable");
        EXPECT_EQ(here.Post("/v1/auth/token", json{{"refreshToken", anna.refreshToken}}.dump()).status, 503);
        EXPECT_EQ(here.Get("/v1/regions").Outcome(), "ok");
        EXPECT_EQ(here.Get("/v0/b/quenrel/o?prefix=Drawings").Outcome(), "ok");
    }
    postgres.Start();
    ASSERT_TRUE(Recovers(here) && Recovers(there));
    EXPECT_EQ(here.Sees(anna, ben), "friends");
    ExpectAPushToCross();
}

TEST_F(PostgresTogether, OnlyOneRequestWaitsForADatabaseThatHasFallenSilent) {
    const auto silenced = static_cast<pid_t>(
        *OpenPostgres(postgres.Url())
             ->Number(
                 "SELECT pid FROM pg_stat_activity WHERE query LIKE 'LISTEN%' ORDER BY backend_start DESC LIMIT 1"));
    kill(silenced, SIGSTOP);
    for (int i = 0; i < 20; ++i) EXPECT_EQ(there.Do(anna, "sendRequest", ben), "503 unavailable");
    EXPECT_EQ(log.Count("doesn't answer"), 1);
    EXPECT_TRUE(Recovers(there));
    kill(silenced, SIGCONT);
    EXPECT_EQ(there.Do(anna, "sendRequest", ben), "ok");
}

TEST(Start, ADatabaseThatIsNotThereIsOneLineWithoutThePassword) {
    for (const char* url : {"postgresql://me:hush@/none?host=/nowhere", "postgresql://me:hush@[broken", "hush",
                            "postgresql://me:hush/x@127.0.0.1:1/none", "postgresql://me:x@hush@127.0.0.1:1/none"}) {
        EXPECT_THAT([&] { TestServer{url}; },
                    testing::ThrowsMessage<std::runtime_error>(
                        AllOf(HasSubstr("database"), Not(HasSubstr("hush")), Not(HasSubstr("\n")))));
    }
}

}  // namespace
}  // namespace quenrel::server
