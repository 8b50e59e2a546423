// Every test begins in English, whatever the desktop speaks and the test before it has left.
#include <gtest/gtest.h>

#include <cstdlib>

#include "Engine/UI/Rectangle.h"

namespace quenrel {
namespace {

struct SameSurroundings : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LC_NUMERIC", "LANGUAGE"}) unsetenv(variable);
        setenv("LANG", "en_US.UTF-8", 1);
        Rectangle::SetMirrored(false);
    }
};

[[maybe_unused]] const bool kListens = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SameSurroundings);
    return true;
}();

}  // namespace
}  // namespace quenrel
