#include "Engine/Base/Text.h"

#include <gtest/gtest.h>

#include "Engine/Base/PlainLine.h"

namespace quenrel {
namespace {

using namespace std::string_literals;

TEST(Text, BrokenBytesBecomeReplacementsAndNothingElseIsLost) {
    const std::pair<std::string, std::u32string> cases[] = {
        {"aé€😀", U"aé€😀"},
        {"a\xFF"
         "b",
         U"a\uFFFDb"},
        {"\xF0\x9F\x98", U"\uFFFD\uFFFD\uFFFD"},  // cut off in the middle of an emoji
        {"a\0b"s, U"a\uFFFDb"},
        {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},  // half a surrogate pair
    };
    for (const auto& [text, codePoints] : cases) EXPECT_EQ(ToCodePoints(text), codePoints) << text;
    EXPECT_EQ(ToUtf8(U"aé€😀"), "aé€😀");
    EXPECT_EQ(Utf16Length("aé😀"), 4u);
}

TEST(Text, TrimsEveryKindOfWhiteSpaceButNotInside) {
    EXPECT_EQ(Trim("\u00A0\t Ana  Maria \u3000\n"), "Ana  Maria");
    EXPECT_EQ(Trim(" \u2003 "), "");
    EXPECT_TRUE(IsBlank(""));
    EXPECT_FALSE(IsBlank("\u200B"));  // zero width, but no space
}

TEST(Text, KnowsWhatCannotBeSeen) {
    for (const char* text : {"", " \u3000", "\u200B\u2060", "\u00AD", "\uFE0F", "\u0301", "\u115F\u1160",
                             "\u3164 \u3164", "\uFFA0", "\u2800", "\uFFFC", "\U000E0041"}) {
        EXPECT_FALSE(CanBeSeen(text)) << text;
        EXPECT_EQ(PlainLine(text), "");
    }
    for (const char* text : {"a", "\u3164Mia", "e\u0301", "ㅎ", "⠁", "❤\uFE0F", "👩\u200D🎨", "-"}) {
        EXPECT_TRUE(CanBeSeen(text)) << text;
    }
}

TEST(Text, ChangesCaseAndComposesWithoutALanguage) {
    EXPECT_EQ(ToLowerInvariant("ÀIÜ"), "àiü");
    EXPECT_EQ(ToUpperInvariant("àiüß"), "ÀIÜß");
    EXPECT_EQ(ToComposed("e\u0301"), "é");
    EXPECT_EQ(ToComposed("\xFF"), "\xFF");
    EXPECT_EQ(ReplaceAll("a{0}b{0}", "{0}", "{0}!"), "a{0}!b{0}!");
}

}  // namespace
}  // namespace quenrel
