// The catalogue that ships: the rules of Resources/Avatar/README.md.
#include "Game/Avatar/Service/AvatarRuntimeCatalog.h"

#include <set>

#include "Engine/Base/Random.h"
#include "Engine/Graphics/Cutout.h"
#include "Engine/Scene/Template.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"
#include "Game/Avatar/Service/AvatarService.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// catalog comes first because its initialiser launches the game, and avatar then gets its service
// from the launched one: members are initialised in the order of their declaration.
class AvatarRuntimeCatalogTests : public RunningGame {
protected:
    const AvatarRuntimeCatalog& catalog = *Launch().services.Get<IAvatarRuntimeCatalogProvider>().GetCatalog();
    IAvatarService& avatar = Get<IAvatarService>();
};

// Puts on each option that the editor offers and gathers the sprites that the draft shows. The
// second half goes through the catalogue itself: an option with an id whose sprite didn't turn up
// can't be reached from the editor, or isn't shown when chosen.
TEST_F(AvatarRuntimeCatalogTests, EveryOptionHasATileAndCanBeChosen) {
    std::set<std::shared_ptr<Sprite>> worn;
    for (const AvatarEditableCategory& category : avatar.GetEditableCategories()) {
        EXPECT_TRUE(category.Icon) << category.Alias;
        for (const AvatarOptionInfo& option : avatar.GetOptions(category.Alias)) {
            EXPECT_TRUE(option.IsNone || option.Thumbnail) << option.OptionId;
            avatar.SetDraftOption(category.Alias, option.OptionId);
            EXPECT_EQ(avatar.GetDraftSelectedOptionId(category.Alias), option.OptionId);
            for (const AvatarLayerSprite& layer : avatar.GetDraftLayerSprites()) worn.insert(layer.Sprite);
        }
    }
    for (const AvatarRuntimeLayer& layer : catalog.Layers) {
        for (const AvatarRuntimeOption& option : layer.Options) {
            // The set compares pointers, so this needs Sprite::Load to give the same object for
            // the same path each time.
            EXPECT_TRUE(option.Id.empty() || worn.contains(Sprite::Load(option.SpritePath))) << option.SpritePath;
        }
    }
}

TEST_F(AvatarRuntimeCatalogTests, RandomPutsEachExtraOnAndTakesItOffAgain) {
    Random::Seed(1);
    for (const char* extra : {"Glasses", "Hats", "FaceMarks", "Accessories"}) {
        int without = 0;
        for (int i = 0; i < 200; ++i) {
            avatar.RandomizeDraft();
            without += avatar.GetDraftSelectedOptionId(extra).empty();
        }
        // Of 200 draws, 0 without the extra would mean that it never comes off, and 200 that it
        // never goes on.
        EXPECT_TRUE(without > 20 && without < 150) << extra << ": " << without;
    }
}

TEST_F(AvatarRuntimeCatalogTests, ANewPlayersExtrasAreAsFrequentAsTheyShouldBe) {
    constexpr int kPlayers = 2000;
    Random::Seed(1);
    std::map<std::string, int> worn;
    for (int i = 0; i < kPlayers; ++i) {
        AvatarConfig config;
        AvatarDressing{catalog, config}.Randomize(AvatarDressing::Extras::Some);
        for (const AvatarLayerConfig& layer : config.Layers) worn[layer.Alias] += !layer.OptionId.empty();
    }
    for (const auto& [extra, share] :
         {std::pair{"Accessory_1", 0.35}, {"Accessory_2", 0.35}, {"Outerwear", 0.5}, {"FaceMarks", 0.75}}) {
        // For Accessory_1, 0.35 of 2000 is 700, and 640 to 760 pass. Chance alone spreads such a
        // count by about 21, so the margin of 60 is nearly three times that.
        EXPECT_NEAR(worn[extra], share * kPlayers, 0.03 * kPlayers) << extra;
    }
}

// All groups of a category must name the same layers. If one had {A, B, C} and another {A, B}, a
// change to the second would leave C's option on; the set of sets would then have the size 2.
TEST_F(AvatarRuntimeCatalogTests, AGroupLeavesNothingOfAnotherOn) {
    for (const AvatarRuntimeCategory& category : catalog.Categories) {
        std::set<std::set<std::string>> layersOfEach;
        for (const std::string& id : category.GroupIds) {
            ASSERT_TRUE(catalog.FindGroup(id)) << id;
            std::set<std::string> aliases;
            for (const auto& [alias, optionId] : catalog.FindGroup(id)->Layers) {
                aliases.insert(alias);
                const AvatarRuntimeLayer* layer = catalog.FindLayer(alias);
                ASSERT_TRUE(layer) << id;
                const AvatarRuntimeOption* option = layer->FindOption(optionId);
                // FindOption can answer an unknown id with another option, so a hit isn't enough:
                // the id must come back unchanged. An empty id passes in a layer with AllowNone,
                // where it gives no option.
                EXPECT_EQ(option ? option->Id : "", optionId) << id;
            }
            layersOfEach.insert(aliases);
        }
        EXPECT_LE(layersOfEach.size(), 1u) << category.Id;
    }
}

TEST_F(AvatarRuntimeCatalogTests, EveryPartIsACutoutThatLiesInItsLayer) {
    std::vector<std::string> shown, listed;
    for (const auto& layer : Template::Load("UI/Parts/Avatar")->Instantiate<AvatarLayeredPreviewView>()->layers) {
        shown.push_back(layer.Alias);
    }
    for (const AvatarRuntimeLayer* layer : catalog.LayersFromTheBack()) {
        listed.push_back(layer->Alias);
        for (const AvatarRuntimeOption& option : layer->Options) {
            if (option.Id.empty() && layer->AllowNone) continue;
            SCOPED_TRACE(option.SpritePath);
            const auto part = std::dynamic_pointer_cast<Cutout>(Sprite::Load(option.SpritePath));
            ASSERT_TRUE(part);
            // The union keeps its size only if the part lies within the square of 1000 by 1000.
            // One that reached to 1010 on the right would make it 1010 wide.
            EXPECT_EQ(part->Place().Union({0, 0, 1000, 1000}).Size(), Vec2(1000, 1000));
            EXPECT_TRUE(layer->Tintable || !part->HasPaint());
            EXPECT_TRUE(part->Now({8, 8}).texture);
            EXPECT_LE(option.Id.size(), 20u);  // a whole avatar must fit into a short message
        }
    }
    // The template must have the catalogue's layers, and in the same order from the back.
    EXPECT_EQ(shown, listed);
}

using AvatarTitleTests = RunningGame;

// Runs on RunningGame directly, as the members of AvatarRuntimeCatalogTests would launch the game
// before Speak could set the language.
TEST_F(AvatarTitleTests, TheCatalogueSpeaksThePlayersLanguage) {
    Sandbox::Speak("de_DE");
    Launch().loop.StepFor(1);
    const AvatarRuntimeCatalog& catalog = *Get<IAvatarRuntimeCatalogProvider>().GetCatalog();
    EXPECT_EQ(catalog.FindCategory("Shoes")->DisplayName, "Schuhe");
    for (const AvatarRuntimeCategory& category : catalog.Categories) {
        const std::string& key = category.DisplayNameKey;
        EXPECT_TRUE(key.empty() || Get<ILocalizationService>().TryGet(key)) << key;
    }
}

}  // namespace
}  // namespace quenrel
