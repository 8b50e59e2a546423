#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/UiTypes.h"

namespace quenrel {
namespace {

// QUENREL_PICTURES names a folder for the pictures of the kit, to look at.
void Keep(const std::string& name) {
    if (const char* folder = std::getenv("QUENREL_PICTURES")) {
        std::ofstream(std::string(folder) + "/" + name, std::ios::binary) << EncodePng(FrameLoop::ReadPicture());
    }
}

TEST(Kit, IsDrawn) {
    AddUiTypes();
    Resources::Open("Resources");
    FrameLoop loop(OpenOffscreen(1920, 1080));
    for (const std::string& problem : Template::Check("UI/Kit")) ADD_FAILURE() << problem;
    Template::Load("UI/Kit")->Instantiate();
    for (int i = 0; i < 60; ++i) loop.Step();
    Keep("kit.png");
}

}  // namespace
}  // namespace quenrel
