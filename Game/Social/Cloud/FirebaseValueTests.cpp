#include "Game/Social/Cloud/FirebaseValue.h"

#include <gtest/gtest.h>

#include "Game/Social/Cloud/IFirebaseCallable.h"

namespace quenrel {
namespace {

using nlohmann::json;

TEST(FirebaseValueTest, ReadsWhateverKindArrives) {
    constexpr int64_t kNone = 99;
    struct Case {
        const char *value, *text;
        int64_t number;
        std::optional<bool> truth;
    };
    const Case cases[] = {
        {"null", "none", kNone, {}},      {"5", "5", 5, true},
        {"0.0", "0", 0, false},           {"-3.9", "-3.9", -3, true},
        {"1e30", "1e+30", kNone, true},   {"18446744073709551615", "18446744073709551615", kNone, true},
        {"true", "True", kNone, true},    {R"("TRUE")", "TRUE", kNone, true},
        {R"(" -7 ")", " -7 ", -7, true},  {R"("+0")", "+0", 0, false},
        {R"("12.5")", "12.5", kNone, {}}, {R"("yes")", "yes", kNone, {}},
    };
    for (const Case& c : cases) {
        const json dict = {{"key", json::parse(c.value)}};
        EXPECT_EQ(FirebaseValue::AsString(dict, "key", "none"), c.text);
        EXPECT_EQ(FirebaseValue::AsLong(dict, "key", kNone), c.number) << c.value;
        for (const bool fallback : {false, true}) {
            EXPECT_EQ(FirebaseValue::AsBool(dict, "key", fallback), c.truth.value_or(fallback)) << c.value;
        }
        EXPECT_EQ(FirebaseValue::AsString(dict["key"], "key", "none"), "none");
    }
}

TEST(FirebaseValueTest, ListsAndMapsAreNotTakenForEachOther) {
    const json dict = json::parse(R"({"list": [{"a": 1}], "map": {"a": {"b": 1}}, "text": "abc", "nothing": null})");
    EXPECT_EQ(FirebaseValue::AsList(dict, "list"), dict["list"]);
    EXPECT_TRUE(FirebaseValue::AsList(dict, "text").is_null());
    EXPECT_EQ(FirebaseValue::AsList({{"endless", std::vector<int>(9999)}}, "endless").size(), 500u);
    EXPECT_TRUE(FirebaseValue::AsList(dict, "map").at(0).is_primitive());
    EXPECT_EQ(FirebaseValue::AsDict(dict["list"]), json::object());
    json value;
    EXPECT_TRUE(FirebaseValue::TryGetValue(dict, "nothing", value));
    EXPECT_FALSE(FirebaseValue::TryGetValue(dict, "List", value));
}

TEST(FirebaseValueTest, ACategoryIsKnownInEachOfItsForms) {
    for (const char* code : {"NotFound", " not-found ", "NOT_FOUND"}) {
        EXPECT_TRUE(FirebaseCallableException(code, "").Is("NotFound")) << code;
    }
    for (const char* code : {"NotFoundX", "no-tfound", ""}) {
        EXPECT_FALSE(FirebaseCallableException(code, "").Is("NotFound")) << code;
    }
}

}  // namespace
}  // namespace quenrel
