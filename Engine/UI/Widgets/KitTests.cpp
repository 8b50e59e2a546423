#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/UiTypes.h"

namespace quenrel {
namespace {

// With QUENREL_PICTURES=/some/folder it leaves a picture there, to look at.
TEST(Kit, EveryPieceIsKnownAndDrawn) {
    AddUiTypes();
    Resources::Open("Resources");
    FrameLoop loop(OpenOffscreen(1920, 1080));
    for (const std::string& problem : Template::Check("UI/Kit")) ADD_FAILURE() << problem;
    Template::Load("UI/Kit")->Instantiate();
    loop.Step();
    EXPECT_EQ(FrameLoop::ReadPixel(90, 1080 - 400), (Rgba8{0xFF, 0xC9, 0x33, 0xFF})) << "the Sun button";
    if (const char* folder = std::getenv("QUENREL_PICTURES")) {
        loop.StepFor(1);  // until all pictures have come
        std::ofstream(std::string(folder) + "/kit.png", std::ios::binary) << EncodePng(FrameLoop::ReadPicture());
    }
}

}  // namespace
}  // namespace quenrel
