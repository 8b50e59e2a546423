/*
 * Checks that colours survive the way from text to bytes and from bytes through HSV and back.
 * Comparing as Rgba8 keeps tiny float errors out of the result.
 */
#include "Engine/Base/Color.h"

#include <gtest/gtest.h>

#include <cmath>

namespace quenrel {
namespace {

TEST(Color, ReadsEveryWayToWriteOneAndRefusesTheRest) {
    const std::pair<const char*, Rgba8> good[] = {{"#FFC933", {255, 201, 51, 255}},
                                                  {"#ffc93380", {255, 201, 51, 128}},
                                                  {"#F0a", {255, 0, 170, 255}},
                                                  {"#F0a8", {255, 0, 170, 136}},
                                                  {"navy", {0, 0, 128, 255}}};
    for (const auto& [text, color] : good) {
        ASSERT_TRUE(ParseColor(text)) << text;
        EXPECT_EQ(Rgba8::From(*ParseColor(text)), color) << text;
    }
    // Wrong lengths, a digit that isn't hex and an unknown name are refused. "FFC933" lacks its #,
    // so it is looked up as a name.
    for (const char* text : {"", "#", "#12", "#12345", "#GG0000", "nosuchcolour", "FFC933"}) {
        EXPECT_FALSE(ParseColor(text)) << text;
    }
}

TEST(Color, HueSaturationAndValueLeadBack) {
    // Steps of 51 give six levels per channel, 216 colours with greys and both ends included.
    for (int r = 0; r <= 255; r += 51) {
        for (int g = 0; g <= 255; g += 51) {
            for (int b = 0; b <= 255; b += 51) {
                const Rgba8 color{static_cast<uint8_t>(r), static_cast<uint8_t>(g), static_cast<uint8_t>(b), 255};
                EXPECT_EQ(Rgba8::From(FromHsv(ToHsv(color.ToColor()))), color);
            }
        }
    }
    // NaN becomes 0, 2 and -1 are clamped, and 0.5 gives 127.5, which rounds to the even 128.
    EXPECT_EQ(Rgba8::From({NAN, 2, -1, 0.5f}), (Rgba8{0, 255, 0, 128}));
}

}  // namespace
}  // namespace quenrel
