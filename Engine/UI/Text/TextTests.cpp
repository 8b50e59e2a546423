#include <gmock/gmock.h>

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/UI/Text/TextLayout.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

std::vector<std::string> LinesOf(const TextLayout& layout) {
    std::vector<std::string> lines;
    for (const TextLayout::Line& line : layout.Lines()) {
        const auto start = static_cast<size_t>(line.line->start_index), length = static_cast<size_t>(line.line->length);
        lines.push_back(std::string(Trim(ReplaceAll(layout.Text().text.substr(start, length), "\u202D", ""))));
    }
    return lines;
}

TEST(Text, ALongHeadingDoesNotShrinkWhatStandsBelowIt) {
    const auto below = [](std::string_view text) {
        const TextLayout layout(RichText::Parse(text, false), {.size = 60, .wraps = false, .heading = 34}, {190, 180});
        EXPECT_LE(layout.Size().x, 190.5f);
        return layout.Lines().back().width;
    };
    EXPECT_EQ(below("Genauigkeit:\n97%"), below("Zeit:\n97%"));
}

TEST(Text, TagsBecomeSpans) {
    const auto describe = [](std::string_view source, bool markup = true) {
        const RichText rich = RichText::Parse(source, markup);
        std::string all = rich.text;
        for (const RichText::Span& span : rich.spans) {
            all += std::string(" |") + (span.bold ? "b" : "") + (span.italic ? "i" : "") + (span.color ? "c" : "") +
                   ":" + rich.text.substr(span.start, span.end - span.start);
        }
        return all;
    };
    EXPECT_EQ(describe("a <b>bold <i>both</i></b> z"), "a bold both z |i:both |b:bold both");
    EXPECT_EQ(describe("<color=#FF0000>r</color><color=red>s"), "rs |c:r |c:s");
    EXPECT_EQ(describe("1 < 2 <3 </b> <u>x</u>"), "1 < 2 <3  <u>x</u>")
        << "what is no tag is text, a stray end is nothing";
    EXPECT_EQ(describe("<b>Tom</b>", false), "<b>Tom</b>") << "names of other players are shown letter by letter";
    EXPECT_EQ(describe("\uFF1Cb\uFF1ETom"), "<b>Tom");
    EXPECT_EQ(describe("\uFE8D </b>Tom<b> \uFE8D"), "\uFE8D Tom \uFE8D |b:Tom") << "display order swapped the pair";
}

TEST(Text, OfAnEndlessOneOnlyTheBeginningIsLaidOut) {
    std::string endless;
    while (endless.size() < 1 << 20) endless += "<b>€</b> ";
    const RichText rich = RichText::Parse(endless, true);
    EXPECT_GT(rich.text.size(), 2000u) << "more than a screen holds";
    EXPECT_LT(rich.text.size(), 5000u);
    EXPECT_EQ(ReplaceAll(ReplaceAll(rich.text, "€", ""), " ", ""), "") << "no letter or tag is cut in two";
}

TEST(Text, ShrinksAsFarAsItMayAndThenEndsInDots) {
    const std::string title = "A title that is too long";
    const auto layout = [&](float width, float height, bool wraps, std::string text) {
        return std::make_unique<TextLayout>(RichText::Parse(text, true), TextStyle{40, 28, true, wraps, false},
                                            Vec2{width, height});
    };
    const float full = layout(2000, 60, false, title)->Size().x;
    EXPECT_NEAR(layout(full * 0.8f, 60, false, title)->Size().x, full * 0.8f, 1);
    const auto cut = layout(full / 2, 60, false, title);
    EXPECT_LE(cut->Size().x, full / 2);
    EXPECT_EQ(cut->Size().y, 28 * 1.35f);

    EXPECT_THAT(LinesOf(*layout(full * 0.6f, 120, true, title)), ElementsAre("A title that", "is too long"));
    EXPECT_EQ(LinesOf(*layout(300, 80, true, title + "\n\n" + title + "\n" + title)).size(), 2u);
    const auto word = layout(200, 200, true, "Donaudampfschifffahrtsgesellschaftskapitän");
    EXPECT_LE(word->Size().x, 200.5f) << "a word that fits nowhere is broken";
    EXPECT_GT(word->Lines().size(), 1u);
}

TEST(Text, ShrinksToFewSizesSinceTheMemoryOfEachStays) {
    std::set<float> sizes;
    for (const bool wraps : {false, true}) {
        for (float width = 100; width < 500; ++width) {
            const TextLayout layout(RichText::Parse("CloudMouse89", true), {.wraps = wraps}, {width, 60});
            sizes.insert(layout.SmallestSize());
        }
    }
    EXPECT_LE(sizes.size(), 13u);
}

// "One two three four" as it comes from localization: joined letters, the sentence from right to left.
const std::string kArabic = "\uFEB2\uFEB3 \uFEA2\uFEA3 \uFE92\uFE91 \uFE8E\uFE8D";

TEST(Text, ArabicInDisplayOrderIsDrawnAsStoredAndBeginsOnTheFirstLine) {
    const RichText text = RichText::Parse(kArabic, true);
    const TextLayout line(text, {}, {1000, 60});
    const auto xAt = [&](size_t letter) {
        int x = 0;
        pango_layout_line_index_to_x(line.Lines()[0].line, static_cast<int>(3 + 3 * letter), false, &x);
        return x;
    };
    EXPECT_LT(xAt(0), xAt(1)) << "the first letter stored is the leftmost";

    const float width = line.Size().x;
    const TextLayout two(text, {40, 40, true, true, false}, {width * 0.6f, 200});
    EXPECT_THAT(LinesOf(two), ElementsAre("\uFEA2\uFEA3 \uFE92\uFE91 \uFE8E\uFE8D", "\uFEB2\uFEB3"));
    const TextLayout cut(text, {40, 40, true, true, false}, {width * 0.6f, 60});
    ASSERT_EQ(cut.Lines().size(), 1u);
    EXPECT_TRUE(StartsWith(LinesOf(cut)[0], "…")) << LinesOf(cut)[0];
    EXPECT_LE(cut.Size().x, width * 0.6f);
}

TEST(Text, MarksOfDirectionTakeNoRoom) {
    const auto width = [](const char* text) {
        return TextLayout(RichText::Parse(text, true), {}, {1000, 60}).Size().x;
    };
    EXPECT_EQ(width("Tom"), width("\u200ETom\u200E"));
}

// Else a moderator could miss how a name begins, and children how it ends.
TEST(Text, OtherPlayersWordsAreNeverTakenForDisplayOrder) {
    for (char32_t letter = 0xFB00; letter < 0xFF00; ++letter) {
        const std::string line = PlainLine("a" + ToUtf8({&letter, 1}));
        EXPECT_FALSE(RichText::Parse(line, false).isInDisplayOrder) << line;
    }
    EXPECT_EQ(PlainLine("س\uFEFBم"), "سلام") << "some keyboards have a key for two letters";
}

struct Table {
    std::map<std::string, std::string> strings;
    FIELDS(strings)
};

// Another font in between would be noticed by nobody but the children.
TEST(Text, AllLanguagesAreWrittenInOurFonts) {
    Resources::Open("Resources");
    for (const std::string& key : Resources::KeysBelow("Localization", ".json")) {
        RichText all;
        for (const auto& [name, text] : FromJson<Table>(*Resources::ReadText(key, {".json"})).strings) {
            const RichText one = RichText::Parse(text + "\n", true);
            all.Append(one, 0, one.text.size());
            all.isInDisplayOrder |= one.isInDisplayOrder;
        }
        const TextLayout layout(all, {40, 40, true, false, false}, {1e6f, 1e6f});
        ASSERT_GT(layout.Lines().size(), 300u) << key;
        for (const TextLayout::Line& line : layout.Lines()) {
            for (const GSList* run = line.line->runs; run; run = run->next) {
                const PangoItem& item = *static_cast<PangoGlyphItem*>(run->data)->item;
                PangoFontDescription* font = pango_font_describe(item.analysis.font);
                const std::string family = pango_font_description_get_family(font);
                pango_font_description_free(font);
                EXPECT_TRUE(family == "Andika" || family == "Noto Sans Arabic")
                    << key << " needs " << family << " for \""
                    << layout.Text().text.substr(static_cast<size_t>(item.offset), static_cast<size_t>(item.length))
                    << "\"";
            }
        }
    }
}

}  // namespace
}  // namespace quenrel
