// Every test begins in English on a screen of 1920 x 1080, whatever the desktop speaks and the test before it has left.
#include <gtest/gtest.h>

#include <cstdlib>

#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {
namespace {

struct SameSurroundings : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LC_NUMERIC", "LANGUAGE"}) unsetenv(variable);
        setenv("LANG", "en_US.UTF-8", 1);
        Screen::Set(1920, 1080, {0, 0, 1920, 1080});
        Rectangle::SetMirrored(false);
    }
};

[[maybe_unused]] const bool kListens = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SameSurroundings);
    return true;
}();

}  // namespace
}  // namespace quenrel
