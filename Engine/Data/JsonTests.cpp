/*
 * Runs ToJson and FromJson, and the reader below them, over sample records that mix numbers,
 * texts, lists, maps, pointers and small vectors. Many tests go through Saved: MakeSaved fills it
 * for the writing and round trip tests, and the error cases are read into it. Others try floats,
 * memory limits and damaged text. Random inputs come from fixed seeds, so a failure comes back on
 * the next run.
 */
#include "Engine/Data/Json.h"

#include <gmock/gmock.h>

#include <cstring>
#include <nlohmann/json.hpp>
#include <random>

namespace quenrel {
namespace {

using testing::HasSubstr;

// Written as its number or its name, depending on the style; a number without a name, such as 12,
// is kept when read.
enum class Brush { Sketch, Contour, Fill };

// Stands for the game's own types that are stored as text.
struct Moment {
    int hour = 0;
    bool operator==(const Moment&) const = default;
    std::string ToText() const { return std::to_string(hour) + "h"; }
    // 14h gives 14, as stoi stops at the h. For noon the result is empty, and the error cases
    // expect a JsonError that quotes it.
    static std::optional<Moment> FromText(std::string_view text) {
        if (text.empty() || text.back() != 'h') return std::nullopt;
        return Moment{std::stoi(std::string(text))};
    }
};

struct Plan {
    Quat turn;
    std::vector<int> steps;
    bool operator==(const Plan&) const = default;
    FIELDS(turn, steps)
};

struct Stroke {
    std::vector<Vec3> Points;
    float Width = 0;
    // Alpha starts at 0 here, so a test can tell that reading {"g":0.5} sets it to 1.
    Color Paint{0, 0, 0, 0};
    Brush Kind = Brush::Contour;
    std::optional<std::string> Title;
    FIELDS(Points, Width, Paint, Kind, Title)
    bool operator==(const Stroke&) const = default;
};

// Has no comparison of its own: the pointers inside would compare by address. The keys of the base
// are written first.
struct Saved : Stroke {
    int64_t ticks = 0;
    std::map<std::string, int> scores;
    std::shared_ptr<Plan> plan;
    std::vector<std::unique_ptr<Plan>> plans;
    Moment at;
    bool neon = true;
    FIELDS_OF_BASE(Stroke, ticks, scores, plan, plans, at, neon)
};

Saved MakeSaved() {
    Saved saved;
    saved.Points = {{0.124f, -2, 10}, {1.0f / 3, 0, 0}};
    saved.Width = 3;
    saved.Kind = Brush::Fill;
    saved.ticks = 638700000000000000;
    // A quote, a line feed and a control character, to see keys escaped like texts.
    saved.scores = {{"a \"b\"\n\x01", 5}};
    // An empty pointer keeps its place in the list, even in the style that leaves out none.
    saved.plans.push_back(nullptr);
    saved.plans.push_back(std::make_unique<Plan>(Plan{{}, {1, 2}}));
    saved.at = {14};
    return saved;
}

TEST(Json, OneFieldListServesEveryStyle) {
    const Saved saved = MakeSaved();
    const std::string plan = R"({"turn":{"x":0,"y":0,"z":0,"w":1},"steps":[1,2]})";
    EXPECT_EQ(ToJson(saved, {.decimals = 4}),
              R"({"Points":[{"x":0.124,"y":-2,"z":10},{"x":0.3333,"y":0,"z":0}],"Width":3,)"
              R"("Paint":{"r":0,"g":0,"b":0,"a":0},"Kind":2,"Title":null,"ticks":638700000000000000,)"
              R"("scores":{"a \"b\"\n\u0001":5},"plan":null,"plans":[null,)" +
                  plan + R"(],"at":"14h","neon":true})");

    // Copies just the Stroke part, so the fields of Saved are gone from the text.
    Stroke stroke = saved;
    stroke.Points.pop_back();
    EXPECT_EQ(ToJson(stroke, {.leaveOutNone = true, .wholeFloatsWithPoint = true}),
              R"({"Points":[{"x":0.124,"y":-2.0,"z":10.0}],"Width":3.0,"Paint":{"r":0.0,"g":0.0,"b":0.0,"a":0.0},)"
              R"("Kind":2})");
    stroke.Title = "Cat";
    EXPECT_EQ(ToJson(stroke, {.indented = true, .enumsByName = true}), R"({
    "Points": [
        {"x":0.124,"y":-2,"z":10}
    ],
    "Width": 3,
    "Paint": {"r":0,"g":0,"b":0,"a":0},
    "Kind": "Fill",
    "Title": "Cat"
})");
}

TEST(Json, EveryStyleReadsBackTheSame) {
    const Saved saved = MakeSaved();
    for (const JsonStyle& style : {JsonStyle{}, JsonStyle{.leaveOutNone = true, .wholeFloatsWithPoint = true},
                                   JsonStyle{.indented = true, .enumsByName = true}}) {
        const std::string text = ToJson(saved, style);
        const Saved read = FromJson<Saved>(text);
        // Writing again reaches the fields that the two checks below don't.
        EXPECT_EQ(ToJson(read, style), text);
        EXPECT_TRUE(static_cast<const Stroke&>(read) == saved);
        EXPECT_EQ(*read.plans.at(1), *saved.plans[1]);
    }
}

TEST(Json, FloatsAreTheShortestTextThatReadsBack) {
    std::mt19937 random(7);
    std::vector<float> values = {0.0f, -0.0f, 1e-45f, 3.4028235e38f, 16777216, 0.00012345f, 99.99995f, 100, 123456.7f};
    for (int i = 0; i < 200'000; ++i) {
        const uint32_t bits = random();
        float any;
        std::memcpy(&any, &bits, sizeof any);
        if (std::isfinite(any)) values.push_back(any);
        // Four decimals from -110 to 109.9999: the writer's quick way ends below 100 in size, so
        // both of its ways are met.
        values.push_back(static_cast<float>(static_cast<int>(bits % 2'200'000) - 1'100'000) / 10'000);
    }
    for (const float value : values) {
        const std::string text = ToJson(value);
        char shortest[40];
        const auto length =
            std::to_chars(shortest, shortest + sizeof shortest, value, std::chars_format::fixed).ptr - shortest;
        // May be shorter than the fixed form, since the writer may choose an exponent.
        ASSERT_LE(std::ssize(text), length) << text;
        const float back = FromJson<float>(text);
        // Compares bits, because 0 == -0 would hide a lost sign.
        ASSERT_EQ(std::memcmp(&back, &value, sizeof value), 0) << text << " for " << std::hexfloat << value;
    }
    EXPECT_EQ(ToJson(std::vector<float>{NAN, INFINITY, -INFINITY}), "[0,0,0]");
}

TEST(Json, DecimalsAreCutNotRounded) {
    // 1234.5678f is really 1234.56774..., so 1234.5677 is already its shortest text and nothing is
    // cut. Digits before the point stay, as 12345678 shows.
    const std::pair<float, const char*> cases[] = {{0.99999f, "0.9999"},   {-0.99999f, "-0.9999"},
                                                   {0.12345f, "0.1234"},   {1234.5678f, "1234.5677"},
                                                   {12345678, "12345678"}, {0.5f, "0.5"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(ToJson(value, {.decimals = 4}), text);
    EXPECT_EQ(ToJson(2.99f, {.decimals = 0}), "2");
}

TEST(Json, TheReaderTakesWhatOthersWrite) {
    // Keys come in another order than FIELDS has them, and the unknown one holds a bracket inside
    // a text, which must not end the list.
    const Saved saved = FromJson<Saved>(R"( { "neon" : false, "more": [{"x": [1, 2.5e3]}, "]"], "Kind": 12,
        "plan": {"steps": [3.0, 4], "turn": null}, "Points": [{"y": 2, "x": 1.50, "extra": null}, {}, null],
        "Paint": {"g": 0.5}, "Title": "\u00e9\ud83d\ude00\/", "scores": null, "Width": 1e-60 } )");
    EXPECT_FALSE(saved.neon);
    EXPECT_EQ(static_cast<int>(saved.Kind), 12);
    EXPECT_THAT(saved.plan->steps, testing::ElementsAre(3, 4));
    EXPECT_THAT(saved.Points, testing::ElementsAre(Vec3(1.5f, 2), Vec3(), Vec3()));
    EXPECT_EQ(saved.Paint, (Color{0, 0.5f, 0, 1}));
    EXPECT_EQ(saved.Title, "é😀/");
    EXPECT_EQ(saved.Width, 0);
    EXPECT_EQ(FromJson<std::string>("\"a\xFF\xC3\""), "a\uFFFD\uFFFD") << "a broken name must not lose the drawing";
    EXPECT_EQ(FromJson<std::string>(R"("\ud800\u0041\ud800\ud83d\ude00")"), "\uFFFDA\uFFFD😀");
    EXPECT_EQ(FromJson<Mat4>(R"({"e00":null,"e01":7})").at(0, 1), 7);
    // The exponent is positive, yet the number is 1e-59: its sign alone doesn't tell tiny from
    // large.
    EXPECT_EQ(FromJson<float>("0." + std::string(60, '0') + "1e+2"), 0);
    EXPECT_EQ(FromJson<std::shared_ptr<Plan>>("null"), nullptr);
}

// Each text goes with a part of the message it must cause. The 1 with 50 zeros and e-1 is 1e49,
// too large in spite of its negative exponent.
TEST(Json, MistakesAreErrorsThatSayWhere) {
    const std::pair<std::string, const char*> cases[] = {
        {"", "line 1, column 1"},
        {"{\n \"Width\": wide}", "line 2, column 11: a number was expected, before wide}, in Width"},
        {R"({"Width": 1)", "a comma or the end"},
        {R"({"Width": 1,})", "after the comma"},
        {R"({"Width": 1} 2)", "something follows"},
        {R"({"Width": 1e39})", "too large"},
        {R"({"Width": 0.5e39})", "too large"},
        {R"({"Width": 1)" + std::string(50, '0') + "e-1}", "too large"},
        {R"({"ticks": 012})", "a number"},
        {R"({"ticks": -012})", "a number"},
        {"{\"Width\": \x1B[2J\xFF}", "before \uFFFD[2J\uFFFD}"},
        {R"({"Kind": "a\nb"})", "no such name as a\uFFFDb"},
        {R"({"Width": 01})", "a number"},
        {R"({"Width": "1"})", "a number"},
        {R"({"Kind": "Brushless"})", "no such name as Brushless"},
        {R"({"Points": [[1, 2]]})", "an object was expected"},
        {R"({"Paint": "red"})", "an object was expected"},
        {R"({"Title": "\q"})", "escaped"},
        {R"({"Title": "open)", "a text doesn't end"},
        {R"({"ticks": 9223372036854775808})", "a whole number"},
        {R"({"ticks": 1.5})", "a whole number"},
        {R"({"at": "noon"})", "noon"},
        {"{\"unknown\": " + std::string(100'000, '['), "within each other"},
    };
    for (const auto& [text, message] : cases) {
        try {
            FromJson<Saved>(text);
            ADD_FAILURE() << "read: " << text.substr(0, 50);
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
    }
}

// The 7 must not slip through: taking null doesn't look at the character behind it, so the step to
// the next key has to.
TEST(Json, ANullIsAWholeValue) { EXPECT_THROW(FromJson<Mat4>(R"({"e00":null7})"), JsonError); }

TEST(Json, AShortTextCannotAskForMuchMemory) {
    const auto list = [](const std::string& item) {
        std::string text = "[" + item;
        for (int i = 0; i < 50'000; ++i) text += "," + item;
        return text + "]";
    };
    // The text has 150004 bytes and so allows 1048576 + 4 * 150004 = 1648592 bytes, about 33 for
    // each of the 50001 items, less than a Saved takes.
    EXPECT_THROW(FromJson<std::vector<Saved>>(list("{}")), JsonError);
    EXPECT_THROW(FromJson<std::vector<std::shared_ptr<Saved>>>(list("{}")), JsonError);
    // A default Stroke is written in about 80 letters, worth 320 bytes, so real data passes.
    EXPECT_NO_THROW(FromJson<std::vector<Stroke>>(list(ToJson(Stroke{}))));
}

// Text that was damaged at random is taken or refused just as a reader of long standing does.
TEST(Json, DamagedTextIsJudgedRightly) {
    const std::string whole = R"({"a":[1,-2.5e+3,true,null,"x\n\u00e9"],"b":{"c":{}},"d":[[],[0.5]]})";
    std::mt19937 random(11);
    int refused = 0;
    for (int i = 0; i < 50'000; ++i) {
        std::string text = whole;
        for (unsigned damage = random() % 3 + 1; damage > 0; --damage) {
            const size_t at = random() % text.size();
            switch (random() % 3) {
                case 0:
                    text.erase(at, random() % 4);
                    break;
                case 1:
                    // New characters are drawn from the text itself, which brings brackets, quotes
                    // and digits more often than random bytes would.
                    text[at] = whole[random() % whole.size()];
                    break;
                case 2:
                    text.insert(at, 1, whole[random() % whole.size()]);
            }
        }
        bool taken = true;
        try {
            JsonReader in(text);
            in.SkipValue();
            in.ExpectEnd();
        } catch (const JsonError&) {
            taken = false;
        }
        refused += !taken;
        ASSERT_EQ(taken, nlohmann::json::accept(text)) << text;
    }
    // Makes sure the damage breaks enough texts for the comparison to mean something.
    EXPECT_GT(refused, 10'000);
}

}  // namespace
}  // namespace quenrel
