/*
 * Runs the started game, and a few of its classes directly, against real files and preferences in
 * the data folder. The fixture launches the game before a test's body begins, and a further Launch
 * within a test stands for a restart, so whatever still holds afterwards must have been stored.
 * Between launches the tests plant what the next step will read: a damaged profile text, a
 * pretended clock or small pictures told apart by their width. The last test needs no game and
 * checks the name rules on plain strings.
 */
#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Engine/Graphics/Sprite.h"
#include "Game/Achievement/Player/AvatarProvider.h"
#include "Game/Achievement/Player/DisplayNameValidator.h"
#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/Infrastructure/Assets/IPathProvider.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// Six to twelve letters and a number from 10 to 99, as in "SunnyOtter42": ten letters, then 42.
// The whole name has to match, so "Mia" can't pass for a generated one.
const auto kIsNickname = testing::MatchesRegex("[A-Za-z]{6,12}[1-9][0-9]");

class PlayerTest : public RunningGame {
protected:
    PlayerTest() { Launch(); }

    IProfileService& Profile() { return Get<IProfileService>(); }
    // The name is relative to the data folder. The height stays 2, so the width is what identifies
    // a picture.
    static void WritePicture(const Path& name, int width) {
        Files::WriteAtomically(Files::DataFolder() / name, EncodePng(Bitmap(width, 2)));
    }

    // Members are built before the constructor's body runs, so this exists by the first Launch.
    LogCapture log;
};

TEST_F(PlayerTest, HasANameFromTheFirstStartOn) {
    const ProfileData first = Profile().Data();
    EXPECT_THAT(first.DisplayName, kIsNickname);
    EXPECT_THAT(first.AvatarId, testing::StartsWith("Pixel"));
    // The same name after a restart shows that the first one was stored and not drawn again.
    Launch();
    EXPECT_EQ(Profile().Data().DisplayName, first.DisplayName);

    Profile().SetDisplayName("  Mia ");
    Launch();
    EXPECT_EQ(Profile().Data().DisplayName, "Mia");
    // A blank name neither keeps "Mia" nor leaves the profile nameless: a new nickname is drawn.
    Profile().SetDisplayName("   ");
    EXPECT_THAT(Profile().Data().DisplayName, kIsNickname);
}

TEST_F(PlayerTest, ADamagedProfileIsMendedOnce) {
    // The first text breaks off inside a key, so nothing of it counts and the age is 0, although
    // the 9 can still be read. The second is whole but has no name: the age of 9 stays and just
    // the name is filled in.
    const std::pair<const char*, int> cases[] = {{R"({"Age":9,"DisplayNa)", 0}, {R"({"Age":9,"DisplayName":""})", 9}};
    for (const auto& [stored, age] : cases) {
        Preferences::SetText("profile_v1", stored);
        Preferences::Save();
        Launch();
        const std::string name = Profile().Data().DisplayName;
        EXPECT_THAT(name, kIsNickname);
        EXPECT_EQ(Profile().Age(), age);
        // Had the mended profile not been saved, this start would draw another name.
        Launch();
        EXPECT_EQ(Profile().Data().DisplayName, name);
    }
}

TEST_F(PlayerTest, TheAgeGrowsOnTheBirthday) {
    WallClock::Pretend(Date{2027, 2, 28}.ToTicks(), -600);  // at home it is still the day before
    // Age follows the UTC date, 28 February 2027: born on 28 February 2020 gives 7, a day later
    // still 6. The other dates don't exist or lie ahead. They come after a valid one, so their 0
    // shows that a bad date clears the age instead of keeping the last. Month 257 would turn into
    // January if it were cut to a byte.
    const std::pair<Date, int> cases[] = {{{2020, 2, 28}, 7}, {{2020, 2, 29}, 6}, {{2020, 4, 31}, 0},
                                          {{2028, 1, 1}, 0},  {{0, 1, 1}, 0},     {{2020, 257, 1}, 0}};
    for (const auto& [birth, age] : cases) {
        Profile().SetAgeFromBirthDate(birth.year, birth.month, birth.day);
        EXPECT_EQ(Profile().Age(), age) << birth.year << "-" << birth.month << "-" << birth.day;
    }
}

TEST_F(PlayerTest, OnlyAdultsKeepTheirConsentToPublicRooms) {
    WallClock::Pretend(Date{2027, 6, 1}.ToTicks());
    // Consent for 2 answers a question about 2 but not about 3.
    Profile().SetPublicRoomsConsent(true, 2);
    Profile().SetAgeFromBirthDate(2009, 6, 1);
    EXPECT_TRUE(Profile().HasPublicRoomsConsent(2));
    EXPECT_FALSE(Profile().HasPublicRoomsConsent(3));
    // One day later makes the player 17, and the consent is gone even for 0.
    Profile().SetAgeFromBirthDate(2009, 6, 2);
    Launch();
    EXPECT_FALSE(Profile().IsAdult());
    EXPECT_FALSE(Profile().HasPublicRoomsConsent(0));
}

TEST_F(PlayerTest, EveryAvatarIdGivesAPictureAndNoneLeavesTheFolder) {
    // A real picture outside the avatars folder: an id that reached it would give its name and not
    // the default penguin.
    WritePicture("secret.png", 2);
    const std::pair<std::string, std::string> cases[] = {
        {" PixelFox ", "PixelFox"},
        {"PIXEL_CAT_IN_A_CUP", "PixelCatInACup"},
        {"  ", "PixelPenguin"},
        {"../Cats/WizardCat", "PixelPenguin"},
        {"avatar:", "PixelPenguin"},
        {"avatar:..", "PixelPenguin"},
        {"avatar:../secret.png", "PixelPenguin"},
        {"avatar:" + (Files::DataFolder() / "secret.png").string(), "PixelPenguin"},
    };
    // With the avatars folder in place, "../secret.png" would lead from it to an existing file.
    WritePicture("avatars/other.png", 2);
    for (const auto& [id, picture] : cases) EXPECT_EQ(Profile().GetAvatar(id)->Name(), picture) << id;
}

TEST_F(PlayerTest, FromFiveDrawingsOnTheAvatarIsOneOfThem) {
    // Replaces the list of drawings, so their number can change without any being saved.
    struct Sketchbook : DrawingSaveService {
        using DrawingSaveService::DrawingSaveService;
        std::vector<DrawingMetadata> GetSavedDrawings() const override { return drawings; }
        std::vector<DrawingMetadata> drawings;
    };
    const auto sketchbook = game->services.Make<Sketchbook>();
    AvatarProvider avatars(sketchbook.get());
    // The stored path names another folder, yet the picture is later found by its file name in the
    // data folder.
    sketchbook->drawings.resize(5, {.PreviewFileName = "elsewhere/preview.png"});
    EXPECT_THAT(avatars.GetRandomAvatarId(), testing::StartsWith("Pixel")) << "the previews are gone";
    // The second round overwrites the same file, so a picture remembered from the first would have
    // the wrong width.
    for (const int width : {3, 5}) {
        WritePicture("preview.png", width);
        EXPECT_EQ(avatars.GetAvatar(avatars.GetRandomAvatarId())->Size().x, static_cast<float>(width));
    }
    // Four drawings are too few, even though the preview still exists.
    sketchbook->drawings.pop_back();
    EXPECT_THAT(avatars.GetRandomAvatarId(), testing::StartsWith("Pixel"));
}

TEST(DisplayNameValidator, SaysWhatIsWrongWithAName) {
    const std::pair<const char*, const char*> cases[] = {
        {" \t", "empty"},
        {"\u3164\u3164\u3164", "empty"},
        {" ab ", "too_short"},
        {"a   b", ""},
        {"Zoë_مريم-7", ""},
        {"абвгдежзиклмнопрстуф", ""},
        {"abcdefghijklmnopqrstu", "too_long"},
        {"Mia!", "invalid_chars"},
        {"Mi\U0001D400", "invalid_chars"},
        {"Mia\xFF", "invalid_chars"},
        {"Miaaaaaa", ""},
        {"Miääääääää", "spam_chars"},
    };
    // Length is counted after trimming and in characters, not bytes: " ab " has 2 and is too
    // short, "a   b" shrinks to 3 and passes, and 20 Cyrillic letters pass though they take 40
    // bytes. U+3164 is a letter to Unicode but shows nothing, so it counts as empty.
    for (const auto& [name, expected] : cases) {
        std::string error;
        // An expected error of "" begins with the terminating zero, so !*expected is true for a
        // valid name.
        EXPECT_EQ(DisplayNameValidator::TryValidate(name, error), !*expected) << name;
        EXPECT_EQ(error, expected) << name;
    }
    EXPECT_EQ(DisplayNameValidator::Normalize(" a   b "), "a b");
}

}  // namespace
}  // namespace quenrel
