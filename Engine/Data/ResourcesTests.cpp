#include "Engine/Data/Resources.h"

#include <gmock/gmock.h>

#include "Engine/Data/TemporaryFolder.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

class ResourcesTest : public testing::Test {
protected:
    void SetUp() override {
        Files::WriteAtomically(_folder / "secret.svg", "not shipped", Survives::Kill);
        for (const char* file :
             {"UI/Icons/Next.svg", "UI/Icons/Next.png", "UI/Icons/Photo.png", "Drawings/Cats/Tom 2.svg",
              "Drawings/Cats/Tom.svg", "Drawings/Ship/Ship 0.svg", "Drawings/Readme.txt"}) {
            Files::WriteAtomically(_folder / "Resources" / file, file, Survives::Kill);
        }
        Resources::Open(_folder / "Resources");
    }
    TemporaryFolder _folder;
};

TEST_F(ResourcesTest, TheFirstEndingThatExistsWins) {
    EXPECT_EQ(Resources::ReadText("UI/Icons/Next", {".svg", ".png"}), "UI/Icons/Next.svg");
    EXPECT_EQ(Resources::ReadText("UI/Icons/Photo", {".svg", ".png"}), "UI/Icons/Photo.png");
    EXPECT_EQ(Resources::Find("UI/Icons/next", {".svg"}), std::nullopt);
}

TEST_F(ResourcesTest, AKeyLeadsNowhereElse) {
    const std::string outside = (_folder / "secret").string();
    for (const std::string& key : {std::string("../secret"), std::string("UI/../../secret"), outside, std::string(""),
                                   std::string("UI/Icons/../Icons/Next"), std::string("UI//Icons/Next")}) {
        EXPECT_EQ(Resources::Find(key, {".svg"}), std::nullopt) << key;
    }
}

TEST_F(ResourcesTest, AliasesStandInForMissingFiles) {
    Resources::AddAlias("Preview/Tiles/", "Drawings/");
    Resources::AddAlias("Preview/Shared/", "Drawings/*/* 0");
    Resources::AddAlias("UI/", "Drawings/");
    EXPECT_EQ(Resources::ReadText("Preview/Tiles/Cats/Tom", {".png", ".svg"}), "Drawings/Cats/Tom.svg");
    EXPECT_EQ(Resources::ReadText("Preview/Shared/Ship", {".svg"}), "Drawings/Ship/Ship 0.svg");
    EXPECT_EQ(Resources::ReadText("UI/Icons/Next", {".svg"}), "UI/Icons/Next.svg");
    EXPECT_EQ(Resources::Find("Preview/Tiles/../../secret", {".svg"}), std::nullopt);
}

TEST_F(ResourcesTest, KeysOfAFolder) {
    EXPECT_THAT(Resources::KeysBelow("Drawings", ".svg"),
                ElementsAre("Drawings/Cats/Tom", "Drawings/Cats/Tom 2", "Drawings/Ship/Ship 0"));
    EXPECT_THAT(Resources::KeysBelow("Draw", ".svg"), ElementsAre());
}

}  // namespace
}  // namespace quenrel
