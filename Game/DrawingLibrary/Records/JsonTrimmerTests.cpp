/*
 * Checks the cutting of decimals against small texts, among them exponents, points without digits
 * on one side and an empty text, and then against one very long number.
 */
#include "Game/DrawingLibrary/Records/JsonTrimmer.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(JsonTrimmer, CutsAfterTheFourthDecimal) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"x":0.33333334,"y":-0.00001234})", R"({"x":0.3333,"y":-0.0000})"},
        {"[1.99999,-1.99999]", "[1.9999,-1.9999]"},
        {"[12,0.1234,5.5]", "[12,0.1234,5.5]"},
        {"1.234567e-05", "1.2345e-05"},
        {"1.2.345678.1234567", "1.2.3456.1234567"},  // after a cut, a number begins with digits of its own
        {".123456 a.123456 7.", ".123456 a.123456 7."},
        {"", ""},
    };
    for (const auto& [text, cut] : cases) EXPECT_EQ(JsonTrimmer::TrimFloats(text), cut);
    // A million decimals go in a single cut, leaving the four that are kept.
    EXPECT_EQ(JsonTrimmer::TrimFloats("0." + std::string(1'000'000, '7')), "0.7777");
}

}  // namespace
}  // namespace quenrel
