// Draws 100 random avatars as the game shows them, whole and as portraits, to find parts that clash.
// The upper half are a new player's; the lower half wear more extras, as after the editor's "Random".
#include <fmt/format.h>

#include "Engine/Base/Random.h"
#include "Engine/Data/Sandbox.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Canvas.h"
#include "Game/App/GameApp.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"
#include "Game/Avatar/Service/AvatarService.h"
#include "Game/Tools/Art/ArtTools.h"

namespace quenrel {

namespace {

constexpr int kColumns = 10, kRows = 10;
constexpr Vec2 kCell{144, 108};

Node& Square(Node& sheet, Vec2 topLeft, float side) {
    Node& node = MakeUiNode("Square", sheet);
    Rectangle::Of(node)->SetPlace(fmt::format("left top {0} {0} {1} {2}", side, topLeft.x, -topLeft.y));
    return node;
}

void Show(const char* templateKey, Node& square, const std::vector<AvatarLayerSprite>& sprites) {
    Template::Load(templateKey)->Instantiate<AvatarLayeredPreviewView>(&square)->ApplySprites(sprites);
}

}  // namespace

void MakeAvatarSheet(CommandLine& line) {
    uint32_t seed = 1;
    line.Option("seed", seed, "another one gives other avatars");
    const Path file = std::filesystem::absolute(line.Read(1, 1)[0]);

    const Sandbox sandbox("en_US");
    GameApp game(OpenOffscreen(4000, 3000));
    game.loop.paintEvery = 1000;
    game.loop.StepFor(3);
    Random::Seed(seed);

    Node& sheet = Node::Create("Sheet");
    sheet.Add<Canvas>().order = 10'000;
    MakeUiNode("Paper", sheet).Add<Image>().SetColor(*ParseColor("#CDEBFF"));
    const AvatarRuntimeCatalog& catalog = *game.services.Get<IAvatarRuntimeCatalogProvider>().GetCatalog();
    for (int row = 0; row < kRows; ++row) {
        for (int column = 0; column < kColumns; ++column) {
            AvatarConfig config;
            AvatarDressing{catalog, config}.Randomize(row < kRows / 2 ? AvatarDressing::Extras::Some
                                                                      : AvatarDressing::Extras::All);
            const auto sprites = game.services.Get<IAvatarService>().GetLayerSprites(config);
            const Vec2 corner = kCell * Vec2{static_cast<float>(column), static_cast<float>(row)};
            Show("UI/Parts/Avatar", Square(sheet, corner + Vec2{-14, 1}, 106), sprites);
            Node& portrait = Square(sheet, corner + Vec2{78, 22}, 62);
            portrait.Add<Image>().radius = -1;
            Show("UI/Parts/AvatarPortrait", portrait, sprites);
        }
    }
    game.loop.paintEvery = 1;
    game.loop.StepFor(3);
    Files::WriteAtomically(file, EncodePng(FrameLoop::ReadPicture()));
}

}  // namespace quenrel
