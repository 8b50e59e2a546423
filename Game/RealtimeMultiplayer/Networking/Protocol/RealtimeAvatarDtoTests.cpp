/*
 * Sends an avatar through its text and back, then reads texts that are untidy, broken or too long.
 */
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"

#include <gtest/gtest.h>

#include "Game/Avatar/Layers/AvatarConfig.h"

namespace quenrel {
namespace {

TEST(RealtimeAvatar, ArrivesAsItWasSent) {
    const AvatarConfig sent{2, {{"Hair", "Curls", "Red"}, {"Eyes", "Round", ""}}};
    EXPECT_EQ(ReadRealtimeAvatar(RealtimeAvatarText(sent)), sent);
}

TEST(RealtimeAvatar, OfAStrangerIsTidiedOrLeftOut) {
    const std::string untidy =
        R"({"schemaVersion":-3,"layers":[{"alias":" Hair ","optionId":" A "},{"alias":"Hair","optionId":"B"},{}]})";
    // Spaces after the JSON change nothing but its length, so 1800 and 1801 characters test the
    // limit alone.
    const auto padded = [&](size_t length) { return untidy + std::string(length - untidy.size(), ' '); };
    EXPECT_EQ(ReadRealtimeAvatar(padded(1800)), (AvatarConfig{1, {{"Hair", "A", ""}}}));
    for (const std::string& text :
         std::vector<std::string>{padded(1801), "", "7", "{", "{}", R"({"layers":[{"alias":" "}]})"}) {
        // Valid JSON without a usable layer has to come out as empty as broken JSON.
        EXPECT_TRUE(ReadRealtimeAvatar(text).IsEmpty()) << text;
    }
}

}  // namespace
}  // namespace quenrel
