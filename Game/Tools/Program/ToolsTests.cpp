#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Template.h"
#include "Game/Testing/RunningTool.h"

namespace quenrel {
namespace {

using testing::HasSubstr;
using ToolsTests = RunningTool;

TEST_F(ToolsTests, EveryToolThatIsListedTellsItsOptionsAndDoesNothingElse) {
    ASSERT_EQ(Run({"--help"}), 0);
    std::istringstream lines(printed);
    int tools = 0;
    for (std::string line; std::getline(lines, line);) {
        if (line.find_first_not_of(' ') != 2) continue;
        const std::string name = line.substr(2, line.find(' ', 2) - 2);
        EXPECT_EQ(Run({name, "--help"}), 0) << complaints;
        EXPECT_THAT(printed, testing::StartsWith("./tools " + name));
        ++tools;
    }
    EXPECT_GT(tools, 1);
    EXPECT_FALSE(Files::Exists(Files::DataFolder()));

    EXPECT_EQ(Run({"juggle"}), 1);
    EXPECT_THAT(complaints, HasSubstr("no tool juggle"));
}

TEST_F(ToolsTests, EveryScreenIsWhole) {
    Run({"brush-art", "--help"});  // any tool makes the components known
    const FrameLoop loop;
    for (const std::string& key : Resources::KeysBelow("Workshop", ".xml")) {
        for (const std::string& problem : Template::Check(key)) ADD_FAILURE() << problem;
    }
}

}  // namespace
}  // namespace quenrel
