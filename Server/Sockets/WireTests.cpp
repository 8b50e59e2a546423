#include "Server/Sockets/Wire.h"

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <deque>

namespace quenrel::server {
namespace {

// A loop flushes only after its pass, and in one pass many connections can each ask for megabytes.
TEST(Wire, WhatWaitsForItsFirstFlushCountsTowardsTheBoundForAll) {
    Backlog backlog{.mostForOne = 100'000, .mostForAll = 200'000};
    std::deque<Wire> wires;
    const auto fill = [&](int kilobytes) -> Wire& {
        Wire& wire = wires.emplace_back(Descriptor(socket(AF_UNIX, SOCK_STREAM, 0)), -1, backlog);
        while (kilobytes-- > 0) std::ignore = wire.Queue(std::string(1000, 'x'));
        return wire;
    };
    for (int i = 0; i < 64; ++i) fill(90);
    EXPECT_LT(backlog.bytes, 2 * backlog.mostForAll);
    EXPECT_FALSE(fill(2).IsCut());

    wires.clear();
    EXPECT_EQ(backlog.bytes, 0u);
    EXPECT_EQ(backlog.wires, 0u);
}

}  // namespace
}  // namespace quenrel::server
