/*
 * Checks that one address can take neither all the room nor all the turns. The first request
 * blocks the api thread while "a" asks until refused. Then "b" must still get in, and be answered
 * third at the latest.
 */
#include "Server/Shell/ApiThread.h"

#include <gtest/gtest.h>

#include <future>

namespace quenrel::server {
namespace {

TEST(ApiThread, AddressesTakeTurnsAndNoneTakesAllTheRoom) {
    int answered = 0;
    std::promise<void> release;
    std::promise<int> place;  // of the other address
    ApiThread api({.handle =
                       [&](const Request& request, Reply) {
                           if (answered++ == 0) release.get_future().wait();
                           if (request.address == "b") place.set_value(answered);
                       },
                   .tick = [] {}});
    const auto ask = [&](const std::string& address) {
        return api.Submit({.body = std::string(1 << 20, ' '), .address = address}, {});
    };
    int greedy = 0;
    while (ask("a")) ++greedy;
    // Each request counts 1 MiB and 8 KiB, so 31 fit into an address's 32 MiB.
    EXPECT_GE(greedy, 30);  // a class behind one router may upload at once
    EXPECT_TRUE(ask("b"));
    release.set_value();
    EXPECT_LE(place.get_future().get(), 3);
}

}  // namespace
}  // namespace quenrel::server
