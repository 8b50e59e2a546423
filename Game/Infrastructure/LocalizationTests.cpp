/*
 * Tests the localization from the tables on disk to the text in a label. The table tests load the
 * real resources and compare languages with each other and with the keys in the source code. The
 * service and applier tests use the small in-memory FewTables instead, so their expected strings
 * don't depend on the shipped translations. The Arabic tests spell out the expected glyphs as code
 * points, in display order from left to right.
 */
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/TestWorld.h"
#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/ArabicShaper.h"
#include "Game/Infrastructure/AssetProvider.h"
#include "Game/Infrastructure/JsonLocalizationTableProvider.h"
#include "Game/Infrastructure/LocalizationService.h"
#include "Game/Infrastructure/LocalizedTextApplier.h"
#include "Game/Infrastructure/TextFormatter.h"

namespace quenrel {
namespace {

// Collects the last capture group of each match, or the whole match when the pattern has no group:
// match->size() counts the whole match too, so it is 1 without groups and 2 with one. A multiset
// ignores order but keeps duplicates.
std::multiset<std::string> AllMatches(const std::string& text, const std::regex& pattern) {
    std::multiset<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match) {
        found.insert(match->str(match->size() - 1));
    }
    return found;
}

// --- the sixteen tables ----------------------------------------------------------------------------------------------

class LocalizationTableTests : public testing::Test {
protected:
    LocalizationTableTests() { Resources::Open("Resources"); }
    // Each of these three holds a pointer to the one before it, so the order of declaration
    // matters.
    AbsentContentCatalog catalog;
    AssetProvider assets{&catalog};
    JsonLocalizationTableProvider tables{&assets};
};

TEST_F(LocalizationTableTests, SayTheSameInEveryLanguage) {
    // Finds {name} placeholders and opening or closing tags, such as "{author}", "<color=#FFF>"
    // and "</b>".
    const std::regex placeholdersAndTags(R"(\{\w+\}|</?\w[^>]*>)");
    const LocalizationTable english = tables.LoadLanguage("en");
    // Without this an empty English table would let the loops below pass without checking
    // anything.
    ASSERT_GT(english.size(), 300u);
    for (const std::string& language : tables.SupportedLanguages()) {
        const LocalizationTable table = tables.LoadLanguage(language);
        // With equal sizes and every English key found below, a language can't have extra keys
        // either.
        EXPECT_EQ(table.size(), english.size()) << language;
        for (const auto& [key, text] : english) {
            const auto translated = table.find(key);
            if (translated == table.end()) {
                ADD_FAILURE() << language << " lacks " << key;
                continue;
            }
            EXPECT_FALSE(IsBlank(translated->second)) << language << ": " << key;
            // A translation may put placeholders in another order, but must not drop, add or
            // repeat one.
            EXPECT_EQ(AllMatches(translated->second, placeholdersAndTags), AllMatches(text, placeholdersAndTags))
                << language << ": " << key;
        }
    }
}

TEST_F(LocalizationTableTests, HaveEveryKeyThatTheCodeAsksFor) {
    const LocalizationTable english = tables.LoadLanguage("en");
    // Matches quoted keys with one of these prefixes. The prefix group doesn't capture, so the key
    // without its quotes is the last group, which AllMatches returns. A literal that ends in a
    // dot, such as the start of a key put together at run time, doesn't match.
    const std::regex key(R"re("((?:ui|ach|brh|cat|drw|bat)\.[\w.]*\w)")re");
    int asked = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("Game")) {
        const std::string name = file.path().filename();
        if (!name.ends_with(".h") && !name.ends_with(".cpp")) continue;
        // Tests may ask for made-up keys.
        if (name.ends_with("Tests.cpp")) continue;
        for (const std::string& wanted : AllMatches(Files::Read(file.path()), key)) {
            ++asked;
            // The one key without a text: there the callers' own words are more exact.
            if (wanted != "ui.fr.error") EXPECT_TRUE(english.contains(wanted)) << name << ": " << wanted;
        }
    }
    // Guards against a walk that finds no sources and so checks nothing. A key counts once for
    // each place that names it.
    EXPECT_GT(asked, 250);
}

// --- choosing the language -------------------------------------------------------------------------------------------

struct FewTables : ILocalizationTableProvider {
    const std::vector<std::string>& SupportedLanguages() const override { return supported; }
    // A code without a table gets an empty one through operator[]. "tr" is listed as supported but
    // has none, which stands for a language whose table fails to load.
    LocalizationTable LoadLanguage(const std::string& code) override { return tables[code]; }
    bool IsSupported(const std::string&) const override { return true; }

    std::vector<std::string> supported = {"en", "de", "uk", "tr", "ar"};
    // "only" exists in English alone, to show the fallback between languages; "by" and "made"
    // serve the applier tests.
    std::map<std::string, LocalizationTable> tables = {
        {"en", {{"hello", "Hello"}, {"only", "Only English"}, {"by", "By {author}!"}, {"made", "Made"}}},
        {"de", {{"hello", "Hallo"}}},
        {"uk", {{"hello", "Привіт"}}},
        {"ar", {{"hello", "سلام"}, {"by", "من {author}!"}, {"made", "صنع"}}},
    };
};

std::string LanguageOn(const DeviceLanguage& device) {
    FewTables tables;
    LocalizationService localization(&tables, device);
    localization.Initialize();
    return localization.CurrentLanguageCode();
}

TEST(LocalizationServiceTests, StartsInThePlayersLanguage) {
    // The first entry decides, with its region cut off: "de-AT" gives "de" although the others
    // point to English.
    EXPECT_EQ(LanguageOn({"de-AT", "en-US", "English"}), "de");
    EXPECT_EQ(LanguageOn({"ja-JP", "ja-JP", "Japanese"}), "en");
    // The language's English name helps when neither code leads to a supported language.
    EXPECT_EQ(LanguageOn({"ja-JP", "ja-JP", "Ukrainian"}), "uk");
    // An empty first code is passed over, and an underscore separates the region as well as a
    // hyphen does.
    EXPECT_EQ(LanguageOn({"", "uk_UA", "Unknown"}), "uk");
    EXPECT_EQ(LanguageOn({"tr-TR", "tr-TR", "Turkish"}), "en") << "there is no Turkish table here";
}

TEST_F(LocalizationTableTests, AMissingOneIsNamed) {
    LogCapture log;
    // A missing table is an empty one and a log line, not an exception.
    EXPECT_TRUE(tables.LoadLanguage("xx").empty());
    EXPECT_EQ(log.Count("[Loc] Localization file not found at 'Localization/xx'"), 1);
}

TEST(LocalizationServiceTests, FallsBackToEnglishThenToTheCaller) {
    FewTables tables;
    LocalizationService localization(&tables, {"de", "", ""});
    EXPECT_EQ(localization.Get("hello", "Hi"), "Hi") << "nothing is loaded yet";
    localization.Initialize();
    EXPECT_EQ(localization.Get("hello", "Hi"), "Hallo");
    // German lacks this key, so the English text wins over the caller's "?".
    EXPECT_EQ(localization.Get("only", "?"), "Only English");
    EXPECT_EQ(localization.Get("none", "Loading…"), "Loading…");
    EXPECT_EQ(localization.TryGet("none"), std::nullopt);
}

TEST(LocalizationServiceTests, KeepsTheLanguageWhenThereIsNoOther) {
    FewTables tables;
    LocalizationService localization(&tables, {"en", "", ""});
    localization.Initialize();
    int changes = 0;
    // Subscribed after Initialize, so that only the SetLanguage calls below are counted.
    localization.OnLanguageChanged.Subscribe(this, [&](const std::string&) { ++changes; });
    LogCapture log;
    localization.SetLanguage("tr_TR");
    localization.SetLanguage("xx");
    // "tr" is listed but has no entries, while "xx" isn't listed at all. Both keep the current
    // language, each with its own message, and neither raises the event.
    EXPECT_EQ(log.Count("[Loc] Language 'tr' loaded empty, keeping 'en'"), 1);
    EXPECT_EQ(log.Count("[Loc] Language 'xx' not supported, keeping 'en'"), 1);
    EXPECT_EQ(changes, 0);
    localization.SetLanguage("de-CH");
    EXPECT_EQ(localization.Get("hello", ""), "Hallo");
    EXPECT_EQ(changes, 1);
}

TEST(TextFormatterTests, FillsOnlyNamesItKnows) {
    const TextArgs args = {{"count", "3"}, {"b", "x"}};
    EXPECT_EQ(TextFormatter::FormatTemplate("{count} of {total}, {count}!", args), "3 of {total}, 3!");
    // In "{a{b}" the name runs from the first "{" to the next "}", which makes it "a{b". That is
    // unknown, so the text stays although "b" has a value.
    EXPECT_EQ(TextFormatter::FormatTemplate("{} {a{b} {b", args), "{} {a{b} {b");
}

// --- Arabic ----------------------------------------------------------------------------------------------------------

TEST(ArabicShaperTests, JoinsLettersAndPutsThemInDisplayOrder) {
    EXPECT_EQ(ShapeArabic("سلام"), "\uFEE1\uFEFC\uFEB3") << "lam and alef are one letter";
    // The words change sides and the brackets are mirrored to go on enclosing theirs, but the
    // digits of 25 keep their order.
    EXPECT_EQ(ShapeArabic("سر 25 (سر)"), "(\uFEAE\uFEB3) 25 \uFEAE\uFEB3");
    // Each line is ordered by itself, so the first stays on top.
    EXPECT_EQ(ShapeArabic("سر\nXP: 20"), "\uFEAE\uFEB3\nXP: 20");
}

TEST(ArabicShaperTests, KeepsTagsAroundTheirWords) {
    EXPECT_EQ(ShapeArabic("سر <b>من</b> سر"), "\uFEAE\uFEB3 <b>\uFEE6\uFEE3</b> \uFEAE\uFEB3");
    // Bold XP moves to the left of the Arabic word, and both tag pairs must still open before they
    // close.
    EXPECT_EQ(ShapeArabic("<color=#FFF>سر <b>XP</b></color>"), "<color=#FFF><b>XP</b> \uFEAE\uFEB3</color>");
}

TEST(ArabicShaperTests, KeepsLatinNamesTogether) {
    // The no-break space keeps the two Latin words in reading order as one piece. Text without
    // Arabic, as below, keeps its plain space.
    EXPECT_EQ(ShapeArabic("من Anna Maria سر"), "\uFEAE\uFEB3 Anna\u00A0Maria \uFEE6\uFEE3");
    EXPECT_EQ(ShapeArabic("Anna Maria"), "Anna Maria");
}

// --- into widgets ----------------------------------------------------------------------------------------------------

class LocalizedTextApplierTests : public TestWorld {
protected:
    // Call this before using the applier. The applier points at the service, so it is made anew
    // after it.
    void Speak(const std::string& language) {
        localization.emplace(&tables, DeviceLanguage{language, "", ""});
        localization->Initialize();
        applier.emplace(&*localization);
    }
    FewTables tables;
    std::optional<LocalizationService> localization;
    std::optional<LocalizedTextApplier> applier;
    Label& label = Node::Create("Label").Add<Label>();
};

TEST_F(LocalizedTextApplierTests, NamesOfPlayersStandOutAndOpenNoTags) {
    Speak("en");
    applier->SetFormatAuthor(&label, "by", "", "  <b>Anna ");
    EXPECT_EQ(label.GetText(), "By <b>＜b＞Anna</b>!");
    Speak("ar");
    // Set by hand to show that writing the text clears it.
    label.rightToLeft = true;
    applier->SetFormatAuthor(&label, "by", "", "Anna");
    // In Arabic the name gets direction marks instead of bold. The exclamation mark that ends the
    // sentence stands leftmost.
    EXPECT_EQ(label.GetText(), "!\u200EAnna\u200E \uFEE6\uFEE3");
    EXPECT_FALSE(label.rightToLeft);
}

TEST_F(LocalizedTextApplierTests, AValueFollowsItsLabelInEitherDirection) {
    Speak("en");
    applier->SetLabelValue(&label, "made", "", "1 / 2", true);
    EXPECT_EQ(label.GetText(), "Made 1 / 2");
    Speak("ar");
    applier->SetLabelValue(&label, "made", "", "1 / 2", true);
    // The value stands to the left of its label, and its own parts keep their order, joined by
    // no-break spaces.
    EXPECT_EQ(label.GetText(), "\u200E1\u00A0/\u00A02\u200E \uFECA\uFEE8\uFEBB");
}

}  // namespace
}  // namespace quenrel
