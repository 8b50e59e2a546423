/*
 * Drives AvatarService through its whole path: a record in preferences, a draft that is edited,
 * the save, and the upload to a server that answers only when told to. The fixture owns a small
 * catalogue, the storage, the sync and the fake server, and the service works on pointers to them.
 * The tests therefore change the catalogue, the stored record or the user directly and then ask
 * the service what it makes of that. Sprites are named after their paths, so a drawn avatar can be
 * compared as a line of words, back to front.
 */
#include "Game/Avatar/Service/AvatarService.h"

#include "Engine/Base/Random.h"
#include "Engine/Data/Json.h"
#include "Engine/Graphics/Sprite.h"
#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

// The preferences key the storage writes to. The tests plant broken text under it and read the raw
// record back, so it has to match the storage's own key.
constexpr const char* kStored = "avatar_config_v1";
constexpr Color kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1};

// The odd entries are deliberate test cases: the alias "Missing" and the group "gone" lead
// nowhere, one category is hidden, and the layers are not listed in drawing order. By SortingOrder
// they run Hair_Back, Body, Shirts, Outerwear, Hair_Front, Accessory_2, and the expected names
// below follow that. Changing an option, a default or AllowNone here changes those expectations
// too.
constexpr const char* kCatalog = R"({
  "Categories": [
    {"Id": "Body", "LayerAliases": ["Missing", "Body"]},
    {"Id": "HairStyle", "DisplayName": "Hair", "GroupIds": ["short", "gone", "long"], "DefaultGroupId": "short"},
    {"Id": "Clothes", "LayerAliases": ["Shirts"]},
    {"Id": "Accessory_2", "LayerAliases": ["Accessory_2"]},
    {"Id": "Secret", "VisibleInEditor": false, "LayerAliases": ["Outerwear"]}],
  "Layers": [
    {"Alias": "Hair_Front", "SortingOrder": 5, "Tintable": true, "PaletteId": "hair", "Options": [
      {"Id": "fringe", "SpritePath": "fringe"}, {"Id": "parting", "SpritePath": "parting", "ThumbnailPath": "small"}]},
    {"Alias": "Hair_Back", "SortingOrder": 1, "AllowNone": true, "Tintable": true, "PaletteId": "hair", "Options": [
      {"Id": "mane", "SpritePath": "mane"}]},
    {"Alias": "Body", "SortingOrder": 2, "DefaultOptionId": "dark", "Options": [
      {"Id": "pale", "SpritePath": "pale"}, {"Id": "dark", "SpritePath": "dark"}]},
    {"Alias": "Shirts", "SortingOrder": 3, "Tintable": true, "PaletteId": "clothes", "Options": [
      {"Id": "tee", "SpritePath": "tee"}, {"Id": "plain", "SpritePath": "plain", "OverrideTintable": true}]},
    {"Alias": "Outerwear", "SortingOrder": 4, "AllowNone": true, "Tintable": true, "PaletteId": "clothes"},
    {"Alias": "Accessory_2", "SortingOrder": 6, "AllowNone": true, "Options": [{"Id": "cap", "SpritePath": "cap"}]}],
  "Groups": [
    {"Id": "short", "Layers": [{"LayerAlias": "Hair_Front", "OptionId": "fringe"}, {"LayerAlias": "Hair_Back"}]},
    {"Id": "long", "Layers": [{"LayerAlias": "Hair_Front", "OptionId": "parting"},
                              {"LayerAlias": "Hair_Back", "OptionId": "mane"}]}],
  "Palettes": [
    {"Id": "hair", "Colors": [{"Id": "black", "Color": {}}, {"Id": "red", "Color": {"r": 1}}]},
    {"Id": "clothes", "Colors": [{"Id": "blue", "Color": {"b": 1}}, {"Id": "red", "Color": {"r": 1}}]}]})";

struct Wardrobe : IAvatarRuntimeCatalogProvider, IAvatarSpriteLoader {
    // Has no picture, only a name, which is all that the comparisons need.
    struct Named : Sprite {
        explicit Named(const std::string& name) { _name = name; }
        View At(Vec2) const override { return {}; }
        Rect VisiblePart() const override { return {}; }
    };
    // Held as an optional so that a test can take the catalogue away; GetCatalog then returns
    // null. The pointer it gives out leads into this member and is dead after a reset.
    std::optional<AvatarRuntimeCatalog> catalog = FromJson<AvatarRuntimeCatalog>(kCatalog);
    const AvatarRuntimeCatalog* GetCatalog() override { return catalog ? &*catalog : nullptr; }
    std::shared_ptr<Sprite> LoadSprite(const std::string& path) override {
        // Builds a new sprite on each call, so sprites must be compared by name and not by
        // pointer.
        return path.empty() ? nullptr : std::make_shared<Named>(path);
    }
    void ClearCache() override {}
};

// It answers a call when the test says so.
struct Server : IAuthService, IFirebaseCallable {
    struct Call {
        std::string name;
        nlohmann::json payload;
        CompletionSource<nlohmann::json> answer{};
        void Accept() const { answer.TrySetResult(nullptr); }
        void Fail() const { answer.TrySetFault(std::make_exception_ptr(std::runtime_error("Unavailable"))); }
    };
    std::string uid = "u1";
    // A deque keeps references to its elements valid when more are pushed at the end, so a test
    // may hold on to one call while others arrive.
    std::deque<Call> calls;
    bool IsSignedIn() const override { return true; }
    std::string UserId() const override { return uid; }
    Task<std::string> EnsureSignedInAsync(CancelToken) override { return FromResult(uid); }
    Task<nlohmann::json> CallAsync(std::string name, nlohmann::json payload, CancelToken ct) override {
        calls.push_back({name, payload});
        // The task ends when the test accepts or fails the call, or when the caller's token is
        // cancelled, whichever comes first.
        return OrCancelled(calls.back().answer.GetTask(), ct);
    }
};

// Joins the names with single spaces in the order given. Each layer must carry a sprite, since it
// is read without a check.
std::string Names(const std::vector<AvatarLayerSprite>& sprites) {
    std::string names;
    for (const AvatarLayerSprite& layer : sprites) names += (names.empty() ? "" : " ") + layer.Sprite->Name();
    return names;
}

class AvatarServiceTests : public NewPlayer {
protected:
    AvatarServiceTests() {
        // Only Body is stored. The other layers come from the catalogue's defaults, so this player
        // wears "pale tee fringe".
        storage.Save({1, {{"Body", "pale", ""}}});
        Restart();
    }
    void Restart() {
        // Replaces the service but keeps the storage, as a new start of the game would. The events
        // belong to the old service and go with it, so they are subscribed to anew each time.
        avatar.emplace(&storage, &wardrobe, &wardrobe, &sync);
        avatar->DraftChanged.Subscribe(this, [this] { events += "draft "; });
        avatar->AvatarChanged.Subscribe(this, [this] { events += "avatar "; });
    }

    Server server;
    PrefsAvatarLocalStorage storage{&server};
    Wardrobe wardrobe;
    CloudAvatarRemoteSyncService sync{&server, &server};
    // Declared after the storage, wardrobe and sync it points to, so that it is destroyed before
    // them.
    std::optional<AvatarService> avatar;
    std::string events;
};

TEST_F(AvatarServiceTests, StoresATidyRecord) {
    // Follows four repairs at once: version -3 becomes 1, the layer with the blank alias is
    // dropped, " Body " is trimmed, and the second SetLayer changes pale to dark but keeps red
    // because it names no colour. SetColor on the unknown "Hair" adds a layer whose blank colour
    // is stored as empty text.
    AvatarConfig config{-3, {{" ", "x", ""}}};
    config.SetLayer(" Body ", " pale ", "red");
    config.SetLayer("Body", "dark");
    config.SetColor("Hair", " ");
    storage.Save(config);
    EXPECT_EQ(Preferences::GetText(kStored),
              R"({"Version":1,"Layers":[{"Alias":"Body","OptionId":"dark","ColorId":"red"},)"
              R"({"Alias":"Hair","OptionId":"","ColorId":""}]})");
    EXPECT_FALSE(config.FindLayer("body") || config.FindLayer(" "));
}

TEST_F(AvatarServiceTests, MakesOneUpWhenNoneCanBeReadAndKeepsIt) {
    // None of these texts yields a usable layer, whether the JSON is broken, has the wrong shape
    // or holds only null and blank entries.
    for (const char* stored : {"", "{", "[]", R"({"Layers":[]})", R"({"Layers":[null,{"Alias":" "}]})"}) {
        Preferences::SetText(kStored, stored);
        // Set beforehand so that the check for false below means something: an avatar just made up
        // has not been uploaded, whatever the flag said of the one before.
        storage.SetUploadedToServer(true);
        Restart();
        const AvatarConfig first = avatar->CurrentConfig();
        EXPECT_EQ(first.Layers.size(), wardrobe.catalog->Layers.size()) << stored;
        EXPECT_FALSE(avatar->CurrentAvatarUploadedToServer());
        // The made-up avatar must have been written back, or the player would look different after
        // the next start.
        EXPECT_EQ(storage.Load(), first);
    }
}

TEST_F(AvatarServiceTests, NewPlayersSeldomWearAHatButRandomAlwaysGivesOne) {
    // A fixed seed makes the counts below the same on each run.
    Random::Seed(7);
    int hats = 0, manes = 0;
    for (int i = 0; i < 300; ++i) {
        AvatarConfig config;
        AvatarDressing{*wardrobe.catalog, config}.Randomize(AvatarDressing::Extras::Some);
        hats += config.GetOptionId("Accessory_2") == "cap";

        avatar->RandomizeDraft();
        manes += avatar->GetDraftSelectedOptionId("HairStyle") == "long";
        ASSERT_EQ(avatar->GetDraftSelectedOptionId("Accessory_2"), "cap");
        // Both hair layers use one palette and must get the same colour, even where the back one
        // has no option.
        ASSERT_EQ(config.GetColorId("Hair_Back"), config.GetColorId("Hair_Front"));
    }
    // 105 is 35 percent of 300. A spread of 30 is more than three standard deviations, which are
    // about 8.
    EXPECT_NEAR(hats, 105, 30);
    // Half of 300, because only "short" and "long" can be drawn; the unknown group "gone" must
    // take no share.
    EXPECT_NEAR(manes, 150, 30);
}

TEST_F(AvatarServiceTests, DrawsWhateverAStrangerSends) {
    // A config without a usable alias draws nothing, but one unknown alias is enough to get the
    // defaults: Body names dark, while Shirts and Hair_Front must wear something and take their
    // first option. Layers with AllowNone stay bare. Of two entries for Body the first counts
    // after trimming, hence pale, and an unknown option falls back like an absent one.
    const std::pair<AvatarConfig, const char*> cases[] = {
        {{}, ""},
        {{1, {{" ", "cap", ""}}}, ""},
        {{1, {{"Tail", "long", ""}}}, "dark tee fringe"},
        {{1, {{" Body ", " pale ", ""}, {"Body", "dark", ""}}}, "pale tee fringe"},
        {{1, {{"Body", "../x", ""}, {"Shirts", "?", ""}, {"Accessory_2", "?", ""}}}, "dark tee fringe"},
        {{9, {{"Accessory_2", "cap", ""}, {"Hair_Back", "mane", ""}}}, "mane dark tee fringe cap"}};
    for (const auto& [config, names] : cases) EXPECT_EQ(Names(avatar->GetLayerSprites(config)), names);

    // Body is not tintable and stays white although red is asked for. The unknown colour "?"
    // becomes the first of the clothes palette, blue. Hair_Back is bare, so index 2 is Hair_Front.
    auto sprites = avatar->GetLayerSprites({1, {{"Body", "", "red"}, {"Shirts", "", "?"}, {"Hair_Front", "", "red"}}});
    EXPECT_EQ(sprites[0].Color, kWhite);
    EXPECT_EQ(sprites[1].Color, kBlue);
    EXPECT_EQ(sprites[2].Color, kRed);
    // The option "plain" overrides the tint of its layer, so red has no effect on it.
    EXPECT_EQ(avatar->GetLayerSprites({1, {{"Shirts", "plain", "red"}}})[1].Color, kWhite);
}

TEST_F(AvatarServiceTests, OffersCategoriesAndTheirOptions) {
    const auto categories = avatar->GetEditableCategories();
    // Five categories less the one with VisibleInEditor false.
    ASSERT_EQ(categories.size(), 4u);
    // Body has no DisplayName and shows its Id instead.
    EXPECT_EQ(categories[0].Title + categories[1].Title, "BodyHair");
    EXPECT_EQ(avatar->GetOptions("Body").size(), 2u);
    EXPECT_TRUE(avatar->GetOptions("body").empty());
    const auto hats = avatar->GetOptions("Accessory_2");
    // AllowNone puts an entry for wearing nothing in front of the cap. The cap names no
    // ThumbnailPath and must still come with a thumbnail.
    ASSERT_EQ(hats.size(), 2u);
    EXPECT_TRUE(hats[0].IsNone && hats[0].OptionId.empty() && hats[1].Thumbnail);

    // Set before the styles are asked for, because their previews are expected in the draft's
    // colour.
    avatar->SetDraftHairColorVariant(1);
    const auto styles = avatar->GetOptions("HairStyle");
    // Three GroupIds are listed, but "gone" has no group behind it and is left out.
    ASSERT_EQ(styles.size(), 2u);
    EXPECT_EQ(styles[1].Thumbnail->Name(), "small");
    EXPECT_EQ(Names(styles[1].PreviewLayers), "mane parting");
    EXPECT_EQ(styles[1].PreviewLayers[0].Color, kRed);
}

TEST_F(AvatarServiceTests, ChangesOnlyTheDraftAndSaysSoOnlyThen) {
    EXPECT_TRUE(avatar->SetDraftOption("HairStyle", " long "));
    EXPECT_EQ(std::exchange(events, ""), "draft draft ");  // the edit has begun, too
    // Each of these leaves the draft as it was: a choice already made, an unknown group or
    // category, hair that is already at colour 0, and a category without a palette. They must
    // return false and raise no event.
    EXPECT_FALSE(avatar->SetDraftOption("HairStyle", "long") || avatar->SetDraftOption("HairStyle", "gone") ||
                 avatar->SetDraftOption("Body", "pale") || avatar->SetDraftOption("Tail", "long") ||
                 avatar->SetDraftHairColorVariant(-5) || avatar->SetDraftColorVariantForCategory("Body", 1));
    EXPECT_EQ(events, "");

    // An index past the end lands on the last colour, here 1, which is red.
    EXPECT_TRUE(avatar->SetDraftHairColorVariant(99));
    const auto sprites = avatar->GetDraftLayerSprites();
    EXPECT_EQ(Names(sprites), "mane pale tee parting");
    EXPECT_TRUE(sprites[0].Color == kRed && sprites[3].Color == kRed && sprites[2].Color == kBlue);
    // The short style takes the back hair off again but must not touch the colour.
    EXPECT_TRUE(avatar->SetDraftOption("HairStyle", "short"));
    EXPECT_EQ(Names(avatar->GetDraftLayerSprites()), "pale tee fringe");
    EXPECT_EQ(avatar->GetDraftHairColorVariantIndex(), 1);

    avatar->DiscardEdit();
    EXPECT_EQ(avatar->GetDraftHairColorVariantIndex(), 0);
    EXPECT_EQ(avatar->GetCurrentLayerSprites().back().Color, kBlack);
}

TEST_F(AvatarServiceTests, TheColourThatCountsIsOneThatIsWorn) {
    // Red has index 1 in the hair palette. Hair_Back says black but has no option, so the colour
    // of the fringe decides.
    storage.Save({1, {{"Hair_Back", "", "black"}, {"Hair_Front", "fringe", "red"}}});
    EXPECT_EQ(avatar->GetDraftHairColorVariantIndex(), 1);
    EXPECT_TRUE(avatar->GetColorOptionsForCategory("Body").empty());

    avatar->SetDraftColorVariantForCategory("Clothes", 1);
    server.uid = "";
    // The save has to finish although no call is answered here.
    Await(avatar->SaveDraftAsync({}));
    EXPECT_EQ(avatar->CurrentConfig().GetColorId("Shirts"), "red");
    EXPECT_EQ(avatar->CurrentConfig().GetColorId("Outerwear"), "blue");  // of another category
}

TEST_F(AvatarServiceTests, SavesAtOnceAndThenUploads) {
    avatar->SetDraftOption("Body", "dark");
    events.clear();
    // Not awaited yet: the events and the stored record checked next must be there before the
    // server has said anything. Only the uploaded flag waits for the answer.
    const Task<> saving = avatar->SaveDraftAsync({});
    EXPECT_EQ(events, "avatar draft ");
    EXPECT_EQ(storage.Load()->GetOptionId("Body"), "dark");
    EXPECT_FALSE(avatar->CurrentAvatarUploadedToServer());

    const Server::Call& call = server.calls.at(0);
    EXPECT_EQ(call.name, "avatar_saveCurrent");
    EXPECT_EQ(call.payload["uid"], "u1");
    // The avatar travels as text inside the payload, with field names of its own: "schemaVersion"
    // and "alias" where the stored record has "Version" and "Alias".
    EXPECT_THAT(
        call.payload["avatarJson"].get<std::string>(),
        testing::StartsWith(R"({"schemaVersion":1,"layers":[{"alias":"Body","optionId":"dark","colorId":""},)"));
    call.Accept();
    Await(saving);
    EXPECT_TRUE(avatar->CurrentAvatarUploadedToServer());
}

TEST_F(AvatarServiceTests, AnOlderUploadNeitherOvertakesNorVouchesForANewerAvatar) {
    // This upload carries the pale avatar and stays open while the dark one is saved.
    const Task<bool> older = avatar->TryUploadCurrentAvatarAsync({});
    avatar->SetDraftOption("Body", "dark");
    const Task<> saving = avatar->SaveDraftAsync({});
    loop.StepFor(0.1);
    // The second upload must wait for the first, or the older avatar could arrive last and win.
    ASSERT_EQ(server.calls.size(), 1u);
    server.calls[0].Accept();
    loop.StepFor(0.2);
    // The server has accepted pale, but the current avatar is dark, so the flag must stay down.
    EXPECT_FALSE(avatar->CurrentAvatarUploadedToServer());
    EXPECT_THAT(server.calls.at(1).payload.dump(), testing::HasSubstr("dark"));
    server.calls[1].Fail();
    // A failed upload does not make the save throw; it only leaves the avatar marked as not
    // uploaded.
    Await(saving);
    EXPECT_FALSE(avatar->CurrentAvatarUploadedToServer());
}

TEST_F(AvatarServiceTests, SavingSitsOutASilentServerOnlyOnce) {
    const Task<bool> older = avatar->TryUploadCurrentAvatarAsync({});
    const Task<> saving = avatar->SaveDraftAsync({});
    server.calls.at(0).Fail();
    // The save had the older upload ahead of it. Once that has failed, it must end within this
    // limit with no further answer from the test.
    Await(saving, 0.5);

    // Uploading has to work again after the failure.
    const Task<bool> again = avatar->TryUploadCurrentAvatarAsync({});
    server.calls.at(1).Accept();
    EXPECT_TRUE(Await(again));
}

TEST_F(AvatarServiceTests, OnlyACancellationReachesTheCaller) {
    storage.SetUploadedToServer(true);
    const CancelSource left;
    const Task<bool> upload = avatar->TryUploadCurrentAvatarAsync(left.Token());
    left.Cancel();
    EXPECT_THROW(Await(upload), Cancelled);
    EXPECT_FALSE(storage.IsUploadedToServer());

    // The token is already cancelled now, so the save must throw and leave the flag as it was,
    // unlike the upload above that had begun.
    storage.SetUploadedToServer(true);
    EXPECT_THROW(Await(avatar->SaveDraftAsync(left.Token())), Cancelled);
    EXPECT_TRUE(storage.IsUploadedToServer());

    server.uid = " ";
    EXPECT_FALSE(Await(avatar->TryUploadCurrentAvatarAsync({})));
    // The one call is the cancelled upload; a blank user id must not lead to another.
    EXPECT_EQ(server.calls.size(), 1u);
}

TEST_F(AvatarServiceTests, WithoutACatalogueThereIsNothingAndNothingIsLost) {
    wardrobe.catalog.reset();
    EXPECT_TRUE(avatar->GetCurrentLayerSprites().empty() && avatar->GetEditableCategories().empty());
    EXPECT_FALSE(avatar->SetDraftOption("Body", "dark") || avatar->SetDraftHairColorVariant(1));
    // Without a catalogue the stored record cannot be judged, so it must be kept and not replaced.
    EXPECT_EQ(storage.Load()->GetOptionId("Body"), "pale");

    storage.Delete();
    Restart();
    EXPECT_TRUE(avatar->CurrentConfig().IsEmpty());
    // An empty avatar must not be stored, or it would stand in for a real one once the catalogue
    // is back.
    EXPECT_FALSE(Preferences::Has(kStored));
    EXPECT_FALSE(Await(avatar->TryUploadCurrentAvatarAsync({})));
}

}  // namespace
}  // namespace quenrel
