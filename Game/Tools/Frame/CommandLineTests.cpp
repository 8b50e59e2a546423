#include <gtest/gtest.h>

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {
namespace {

using Words = std::vector<std::string>;

struct CommandLineTests : testing::Test {
    Words Read(Words words) {
        CommandLine line(std::move(words));
        line.Option("share", share, "how much");
        line.Option("play", plays, "at once");
        return line.Read(1, 2);
    }

    float share = 0.2f;
    bool plays = true;
};

TEST_F(CommandLineTests, OptionsAndFilesMayStandInAnyOrder) {
    EXPECT_EQ(Read({"a", "--no-play", "b", "--share", "-0.5"}), (Words{"a", "b"}));
    EXPECT_EQ(share, -0.5f);
    EXPECT_FALSE(plays);
}

TEST_F(CommandLineTests, WhatMakesNoSenseIsRefused) {
    for (const Words& words : std::vector<Words>{{},
                                                 {"a", "b", "c"},
                                                 {"a", "--share"},
                                                 {"a", "--share", "much"},
                                                 {"a", "--no-share"},
                                                 {"a", "--shar", "1"}}) {
        EXPECT_THROW(Read(words), ToolError);
    }
}

}  // namespace
}  // namespace quenrel
