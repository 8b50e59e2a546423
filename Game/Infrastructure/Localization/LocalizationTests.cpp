#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Testing/TestWorld.h"
#include "Engine/UI/Text/TextLayout.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Awards/AchievementData.h"
#include "Game/DrawScripts/Brushes/BrushHudService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/GuidedDrawing/Templates/ContentCatalog.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Localization/ArabicShaper.h"
#include "Game/Infrastructure/Localization/JsonLocalizationTableProvider.h"
#include "Game/Infrastructure/Localization/LineEnds.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Localization/LocalizationService.h"
#include "Game/Infrastructure/Localization/LocalizedTextApplier.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {
namespace {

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
    ContentCatalog catalog;
    AssetProvider assets{&catalog};
    JsonLocalizationTableProvider tables{&assets};
};

TEST_F(LocalizationTableTests, SayTheSameInEveryLanguage) {
    const std::regex placeholdersAndTags(R"(\{\w+\}|</?\w[^>]*>)");
    const LocalizationTable english = tables.LoadLanguage("en");
    ASSERT_GT(english.size(), 300u);
    for (const std::string& language : tables.SupportedLanguages()) {
        const LocalizationTable table = tables.LoadLanguage(language);
        EXPECT_EQ(table.size(), english.size()) << language;
        for (const auto& [key, text] : english) {
            const auto translated = table.find(key);
            if (translated == table.end()) {
                ADD_FAILURE() << language << " lacks " << key;
                continue;
            }
            EXPECT_FALSE(IsBlank(translated->second)) << language << ": " << key;
            EXPECT_EQ(AllMatches(translated->second, placeholdersAndTags), AllMatches(text, placeholdersAndTags))
                << language << ": " << key;
        }
    }
}

TEST_F(LocalizationTableTests, HaveEveryKeyThatTheCodeAsksFor) {
    const LocalizationTable english = tables.LoadLanguage("en");
    const std::regex key(R"re("((?:ui|ach|brh|cat|drw|bat)\.[\w.]*\w)")re");
    int asked = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("Game")) {
        const std::string name = file.path().filename();
        if (!name.ends_with(".h") && !name.ends_with(".cpp")) continue;
        if (name.ends_with("Tests.cpp")) continue;
        for (const std::string& wanted : AllMatches(Files::Read(file.path()), key)) {
            ++asked;
            EXPECT_TRUE(english.contains(wanted)) << name << ": " << wanted;
        }
    }
    EXPECT_GT(asked, 250);
}

TEST_F(LocalizationTableTests, NameEverythingInTheCatalogues) {
    namespace Keys = LocKeys::Content;
    const auto groups = assets.LoadAsset<PreviewGroupsConfig>("Configs/PreviewGroupsConfig");
    const auto battles = assets.LoadAsset<MultiplayerDrawingsConfig>("Configs/MultiplayerDrawingsConfig");
    const auto brushes = assets.LoadAsset<BrushHudCatalogSO>("Configs/BrushHudCatalog");
    const auto rewards = assets.LoadAsset<AchievementCatalog>("Configs/AchievementCatalog");
    std::vector<std::string> keys = {Keys::Brush("fallback")};
    for (const PreviewGroupConfig& group : groups->groups) {
        keys.push_back(Keys::Category(group.groupId));
        for (const PreviewItemConfig& item : group.previewItems) keys.push_back(Keys::Drawing(item.drawingId));
    }
    for (const MultiplayerDrawingConfig& battle : battles->drawings) keys.push_back(Keys::Battle(battle.drawingId));
    for (const BrushHudOptionSO& brush : brushes->Items()) keys.push_back(Keys::Brush(brush.Id()));
    for (const AchievementData& reward : rewards->items) keys.push_back(Keys::Achievement(reward.Key()));

    const LocalizationTable english = tables.LoadLanguage("en");
    for (const std::string& key : keys) EXPECT_TRUE(english.contains(key)) << key;
}

TEST(LineEndsTests, NoneIsWhereALanguageForbidsIt) {
    const struct {
        const char *language, *text, *bound;
    } cases[] = {{"de", "Einladungslink oder -code.", "Einladungslink oder \u2011code."},
                 {"fr", "tes amis : voir ici !", "tes amis\u00A0: voir ici\u00A0!"},
                 {"ro", "Desenul nu s-a salvat", "Desenul nu s\u2011a salvat"},
                 {"ru", "{place}-е место — у него", "{place}\u2011е\u00A0место\u00A0— у\u00A0него"},
                 {"uk", "Ім’я змінено", "Ім’я змінено"},
                 {"cs", "V sešitě a ve škole", "V\u00A0sešitě a\u00A0ve škole"},
                 {"en", "A grown-up - and a link/code", "A grown-up - and a link/code"},
                 {"en", "-", "-"},
                 {"en", "", ""}};
    for (const auto& c : cases) EXPECT_EQ(BindWords(c.text, c.language), c.bound);
}

TEST_F(LocalizationTableTests, OnlyTheScreenGetsBoundWords) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "Localization/en.json", R"({"strings": {"drw.TRex": "T-Rex"}})");
    Resources::Open(folder);
    EXPECT_EQ(tables.LoadLanguage("en").at("drw.TRex"), "T-Rex") << "this is what translators get";
    LocalizationService localization(&tables, {{"en"}, "", ""});
    localization.Initialize();
    EXPECT_EQ(localization.Get("drw.TRex", ""), "T\u2011Rex");
}

// --- choosing the language -------------------------------------------------------------------------------------------

struct FewTables : ILocalizationTableProvider {
    const std::vector<std::string>& SupportedLanguages() const override { return supported; }
    LocalizationTable LoadLanguage(const std::string& code) override { return tables[code]; }
    bool IsSupported(const std::string&) const override { return true; }

    std::vector<std::string> supported = {"en", "de", "uk", "tr", "ar"};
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
    EXPECT_EQ(LanguageOn({{"de-AT"}, "en-US", "English"}), "de");
    EXPECT_EQ(LanguageOn({{"ja-JP"}, "ja-JP", "Japanese"}), "en");
    EXPECT_EQ(LanguageOn({{"ja-JP"}, "ja-JP", "Ukrainian"}), "uk");
    EXPECT_EQ(LanguageOn({{}, "uk_UA", "Unknown"}), "uk");
}

// As other programs do: the first in the desktop's list that we speak.
TEST(LocalizationServiceTests, ReadsTheDesktopsListOfLanguages) {
    const struct {
        const char *list, *locale, *expected;
    } cases[] = {{"sv:de_AT:uk", "en_GB.UTF-8", "de"},
                 {"sv", "uk_UA.UTF-8", "uk"},
                 {"", "de_DE.UTF-8", "de"},
                 {"de", "C", "en"}};
    for (const auto& c : cases) {
        setenv("LANGUAGE", c.list, 1);
        setenv("LANG", c.locale, 1);
        EXPECT_EQ(LanguageOn(DeviceLanguage::Read()), c.expected) << c.list << ' ' << c.locale;
    }
    unsetenv("LANGUAGE");
    unsetenv("LANG");
}

TEST_F(LocalizationTableTests, AMissingOrDamagedOneIsNamedAndTheGameIsEnglish) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "Localization/en.json", R"({"strings": {"hello": "Hello"}})");
    Files::WriteAtomically(folder / "Localization/de.json", R"({"strings": {"hello": "Hal)");
    Resources::Open(folder);
    for (const auto& [culture, complaint] :
         {std::pair{"tr_TR", "[Loc] Localization file not found at 'Localization/tr'"},
          {"de_AT", "[Loc] Failed to parse localization 'de': "}}) {
        LogCapture log;
        LocalizationService localization(&tables, {{culture}, "", ""});
        localization.Initialize();
        EXPECT_EQ(log.Count(complaint), 1);
        EXPECT_EQ(localization.CurrentLanguageCode(), "en");
        EXPECT_EQ(localization.Get("hello", ""), "Hello");
    }
}

TEST(LocalizationServiceTests, FallsBackToEnglishThenToTheCaller) {
    FewTables tables;
    LocalizationService localization(&tables, {{"de"}, "", ""});
    EXPECT_EQ(localization.Get("hello", "Hi"), "Hi") << "nothing is loaded yet";
    localization.Initialize();
    EXPECT_EQ(localization.Get("hello", "Hi"), "Hallo");
    EXPECT_EQ(localization.Get("only", "?"), "Only English");
    EXPECT_EQ(localization.Get("none", "Loading…"), "Loading…");
    EXPECT_EQ(localization.TryGet("none"), std::nullopt);
}

TEST(LocalizationServiceTests, KeepsTheLanguageWhenThereIsNoOther) {
    FewTables tables;
    LocalizationService localization(&tables, {{"en"}, "", ""});
    localization.Initialize();
    int changes = 0;
    localization.OnLanguageChanged.Subscribe(this, [&](const std::string&) { ++changes; });
    LogCapture log;
    localization.SetLanguage("tr_TR");
    localization.SetLanguage("xx");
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
    EXPECT_EQ(TextFormatter::FormatTemplate("{} {a{b} {b", args), "{} {a{b} {b");
}

// --- Arabic ----------------------------------------------------------------------------------------------------------

TEST(ArabicShaperTests, JoinsLettersAndPutsThemInDisplayOrder) {
    EXPECT_EQ(ShapeArabic("سلام"), "\uFEE1\uFEFC\uFEB3") << "lam and alef are one letter";
    EXPECT_EQ(ShapeArabic("سر 25 (سر)"), "(\uFEAE\uFEB3) 25 \uFEAE\uFEB3");
    EXPECT_EQ(ShapeArabic("سر\nXP: 20"), "\uFEAE\uFEB3\nXP: 20");
}

TEST(ArabicShaperTests, KeepsTagsAroundTheirWords) {
    EXPECT_EQ(ShapeArabic("سر <b>من</b> سر"), "\uFEAE\uFEB3 <b>\uFEE6\uFEE3</b> \uFEAE\uFEB3");
    EXPECT_EQ(ShapeArabic("<color=#FFF>سر <b>XP</b></color>"), "<color=#FFF><b>XP</b> \uFEAE\uFEB3</color>");
}

TEST(ArabicShaperTests, KeepsLatinNamesTogether) {
    EXPECT_EQ(ShapeArabic("من Anna Maria سر"), "\uFEAE\uFEB3 Anna\u00A0Maria \uFEE6\uFEE3");
    for (const char* typed : {"Anna Maria", "2_kids", "cats!", "12 34", "<3"}) EXPECT_EQ(ShapeArabic(typed), typed);
}

TEST(ArabicShaperTests, ASentenceWithALatinNameReadsRightOverTwoLines) {
    const RichText text = RichText::Parse(ShapeArabic("دعوة من Anna Maria لترسما معا"), true);
    const float whole = TextLayout(text, {}, {2000, 60}).Size().x;
    const auto linesIn = [&](float share) {
        const TextLayout layout(text, {.smallest = 40}, {whole * share, 200});
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : layout.Lines()) {
            const std::string stored = layout.Text().text.substr(static_cast<size_t>(line.line->start_index),
                                                                 static_cast<size_t>(line.line->length));
            lines.emplace_back(Trim(ReplaceAll(stored, "\u202D", "")));
        }
        return lines;
    };
    // Each line looks as it would if it had been written by itself.
    EXPECT_EQ(linesIn(0.75f), (std::vector{ShapeArabic("دعوة من Anna Maria"), ShapeArabic("لترسما معا")}));
    EXPECT_EQ(linesIn(0.5f).front(), ShapeArabic("دعوة من")) << "half of the name would still fit";
}

// --- into widgets ----------------------------------------------------------------------------------------------------

class LocalizedTextApplierTests : public TestWorld {
protected:
    void Speak(const std::string& language) {
        localization.emplace(&tables, DeviceLanguage{{language}, "", ""});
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
    label.rightToLeft = true;
    applier->SetFormatAuthor(&label, "by", "", "Anna");
    EXPECT_EQ(label.GetText(), "!\u200EAnna\u200E \uFEE6\uFEE3");
    EXPECT_FALSE(label.rightToLeft);
}

TEST_F(LocalizedTextApplierTests, ALabelThatIsItsOwnFallbackIsNotTurnedAgain) {
    const std::function<std::string()> noFactory;
    Speak("ar");
    applier->Set(&label, "made", noFactory);
    applier->Set(&label, "unknown", noFactory);
    EXPECT_EQ(label.GetText(), "\uFECA\uFEE8\uFEBB");
}

TEST_F(LocalizedTextApplierTests, AValueFollowsItsLabelInEitherDirection) {
    Speak("en");
    applier->SetLabelValue(&label, "made", "", "1 / 2", true);
    EXPECT_EQ(label.GetText(), "Made 1 / 2");
    Speak("ar");
    applier->SetLabelValue(&label, "made", "", "1 / 2", true);
    EXPECT_EQ(label.GetText(), "\u200E1\u00A0/\u00A02\u200E \uFECA\uFEE8\uFEBB");
}

}  // namespace
}  // namespace quenrel
