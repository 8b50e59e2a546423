#include <gtest/gtest.h>

#include "Engine/Data/Resources.h"
#include "Engine/Scene/Template.h"
#include "Engine/Scene/World.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using TemplatesTests = RunningGame;

// A misspelt word or a widget that a screen looks for in vain is easily overlooked in a game that skips what is
// missing.
TEST_F(TemplatesTests, EveryScreenIsWhole) {
    Launch();
    int read = 0;
    for (const char* folder : {"UI", "Preview", "Scenes", "Tools", "SFX", "DadiZaze"}) {
        for (const std::string& key : Resources::KeysBelow(folder, ".xml")) {
            if (key == "UI/Styles") continue;
            ++read;
            for (const std::string& problem : Template::Check(key)) ADD_FAILURE() << problem;
        }
    }
    EXPECT_GT(read, 5);
}

}  // namespace
}  // namespace quenrel
