// What earlier releases wrote into a player's folder, and what their players have uploaded, opens for ever.
// scripts/keepsakes adds what this release writes.
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Awards/PrefsAchievementStorage.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Progress/DailyDrawStreakService.h"
#include "Game/Avatar/Service/AvatarAssets.h"
#include "Game/Avatar/Service/AvatarLocalStorage.h"
#include "Game/Avatar/Service/AvatarRuntimeCatalog.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"
#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/Social/Cloud/KeptAccounts.h"
#include "Game/Social/Friends/LocalFriendsStorage.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;
using nlohmann::json;

// What the numbers of enumerations stand for in all these files, for good.
constexpr std::string_view kMeanings =
    "AnimatedPartType 0 Custom, AnimatedPartType 1 Body, AnimatedPartType 8 Eyes, AnimatedPartType 11 Fx, "
    "AnimationType 0 None, AnimationType 6 WaveAnimator, ComposeMode 0 Join, DeletedBy 0 None, "
    "DeletedBy 1 Undo, Ease 4 InOutSine, Ease 17 InExpo, Ease 19 InOutExpo, Kind 0 LineRenderer, "
    "Kind 1 Tile, LineType 1 Contour, LineType 2 Fill, LineType 3 NeonLine, LineType 4 Pixel, "
    "LoopMode 0 Yoyo, MotionType 1 Rotate, MotionType 2 Move, MotionType 3 Scale, Space 0 Local, "
    "TouchType 0 Unknown, TouchType 1 Finger, ";

// Each release has a folder with what it left on the player's disk and what was uploaded.
// InEachRelease puts a copy of the former in place; the Expect methods read a record with today's
// code, write it again and compare the two texts. Only the copy is ever changed, so the stored
// records stay as they were.
class Keepsakes : public RunningGame {
protected:
    // Calls look(folder) for each release, while the player has a copy of what that one has written.
    template <class Look>
    void InEachRelease(Look&& look) {
        // The path is relative, so the tests have to run from the directory that holds Game.
        for (const Path& release : std::filesystem::directory_iterator("Game/App/Keepsakes")) {
            SCOPED_TRACE(release);
            // The game of the previous round has to end before its folder is emptied, or what it
            // still saves on its way out could land among the files of the next release.
            game.reset();
            std::filesystem::remove_all(Files::DataFolder());
            std::filesystem::create_directories(Files::DataFolder());
            std::filesystem::copy(release / "player", Files::DataFolder(), std::filesystem::copy_options::recursive);
            // Only after the copy, so that the preferences are those of this release and not of
            // the one before.
            Preferences::Open();
            look(release);
        }
    }

    // Every value has to be there again once the record has been read and written. Members may come, but none may go.
    static void ExpectSame(const std::string& record, const std::string& before, const std::string& after) {
        const json now = json::parse(after);
        std::set<std::string> lost;
        // The patch leads from the new record back to the old one. A "remove" is therefore a
        // member that only the new one has, which is allowed, while "add" means that a stored
        // value is gone and "replace" that it has changed.
        for (const json& change : json::diff(now, json::parse(before))) {
            if (change["op"] == "remove") continue;
            const auto place = change["path"].get<std::string>();
            // Array indices are cut out so that a member lost in every element is reported once:
            // /Lines/0/Width and /Lines/1/Width both become /Lines/Width.
            const std::string member = std::regex_replace(place, std::regex("/\\d+"), "");
            if (!lost.insert(member).second) continue;
            // The full path, with its indices, looks up today's value; where there is none, the
            // message says "gone".
            ADD_FAILURE() << record << ": " << member << " was " << change["value"] << " and is "
                          << now.value(json::json_pointer(place), json("gone"));
        }
    }
    template <class Record>
    void ExpectKept(const std::string& name, const std::string& stored) {
        // An unreadable record is a failure but doesn't end the test, so the other records are
        // still looked at.
        try {
            const auto record = FromJson<Record>(stored);
            ExpectSame(name, stored, ToJson(record));
            // The same record is flattened to paths twice, once as stored and once with
            // enumerators written by name. Where one has a number and the other a string, the
            // number stands for an enumerator. A 2 stored under a path that ends in /LineType,
            // against the name Fill, is noted as "LineType 2 Fill", the form that kMeanings uses.
            const json numbers = json::parse(stored).flatten();
            const json names = json::parse(ToJson(record, {.enumsByName = true})).flatten();
            for (const auto& [place, number] : numbers.items()) {
                if (!number.is_number() || !names.contains(place) || !names[place].is_string()) continue;
                meanings.insert(place.substr(place.rfind('/') + 1) + " " + number.dump() + " " +
                                names[place].get<std::string>());
            }
        } catch (const JsonError& error) {
            ADD_FAILURE() << name << " can't be read: " << error.what();
        }
    }
    template <class Record>
    void ExpectFilesKept(const Path& release, const char* names) {
        int found = 0;
        for (const Path& file : std::filesystem::recursive_directory_iterator(release)) {
            const std::string name = file.lexically_relative(release);
            // The pattern has to match the whole path relative to the release's folder, not just a
            // part of it.
            if (!std::regex_match(name, std::regex(names))) continue;
            ++found;
            ExpectKept<Record>(name, Files::Read(file));
        }
        // A pattern that matches no file would otherwise pass without having checked anything.
        EXPECT_GT(found, 0) << names;
    }
    // For records that only their own class can read: `again` loads and saves them.
    template <class Again>
    static void ExpectKeptPreference(const std::string& key, Again&& again) {
        // Has to be read first, because `again` writes to the same key.
        const std::string before = Preferences::GetText(key);
        again();
        ExpectSame(key, before, Preferences::GetText(key));
    }

    // Gathered over all releases and compared with kMeanings once at the end, so a changed meaning
    // is reported once however many records hold it.
    std::set<std::string> meanings;  // of numbers that stand for enumerators
};

TEST_F(Keepsakes, KeepEveryMemberOfEveryRecord) {
    InEachRelease([&](const Path& release) {
        ExpectKept<ProfileData>("profile_v1", Preferences::GetText("profile_v1"));
        ExpectKept<DailyDrawStreak>("DailyDrawStreakData", Preferences::GetText("DailyDrawStreakData"));
        ExpectKeptPreference("Quenrel_Achievements_v5", [] {
            PrefsAchievementStorage storage;
            storage.Save(storage.Load());
        });
        ExpectKeptPreference("avatar_config_v1", [] {
            PrefsAvatarLocalStorage storage(nullptr);
            // If nothing can be loaded, a default avatar is saved instead, and the comparison then
            // names the members that got lost.
            storage.Save(storage.Load().value_or(AvatarConfig()));
        });

        LocalFriendsStorage friends;
        const Path file = Files::DataFolder() / "friends_local.json";
        const std::string before = Files::Read(file);
        friends.SaveAsync(friends.LoadAsync({}).Result(), {}).Result();
        ExpectSame("friends_local.json", before, Files::Read(file));

        ExpectFilesKept<KeptAccounts>(release, "player/account-.*");
        ExpectFilesKept<DrawingCollection>(release, "player/drawing_list\\.json");
        ExpectFilesKept<DrawingData>(release, "player/[0-9a-f-]{36}\\.json");
        ExpectFilesKept<RemoteDrawingData>(release, "uploads/player_drawings/.*\\.json");
        ExpectFilesKept<DadiZazeBattleSave>(release, "uploads/player_battles/.*\\.json");
    });
    for (const std::string& meaning : meanings) {
        // The comma marks the end of an entry, so that "LineType 2 Fill" isn't found in a longer
        // name that begins the same way. An enumerator that turns up in stored records for the
        // first time fails here until kMeanings lists it.
        if (kMeanings.find(meaning + ",") == kMeanings.npos) ADD_FAILURE() << "a stored number now means " << meaning;
    }
}

TEST_F(Keepsakes, AreStillAskedForByTheKeysOfTheirPreferences) {
    std::string code;
    for (const Path& file : std::filesystem::recursive_directory_iterator("Game")) {
        const std::string name = file.filename();
        // Tests are left out, since a key that only they mention is no longer read by the game.
        if ((name.ends_with(".h") || name.ends_with(".cpp")) && !name.ends_with("Tests.cpp")) code += Files::Read(file);
    }
    InEachRelease([&](const Path& release) {
        const json preferences = json::parse(Files::Read(release / "player/preferences.json"));
        const auto account = preferences["avatar_uploaded_uid_v1"].get<std::string>();  // some keys end with it
        for (const auto& [key, value] : preferences.items()) {
            // Keys that end with the account are put together from a literal and the id, so the id
            // is cut out first: for the account abc, streak_abc is looked for as "streak_". With
            // the quotes, only a whole literal counts.
            const std::string literal = '"' + ReplaceAll(key, account, "") + '"';
            if (code.find(literal) == code.npos) ADD_FAILURE() << "nobody asks for " << key;
        }
    });
}

TEST_F(Keepsakes, WearOnlyWhatTheAvatarsCatalogueHas) {
    InEachRelease([&](const Path&) {
        Launch();
        const AvatarRuntimeCatalog& catalogue = *Get<IAvatarRuntimeCatalogProvider>().GetCatalog();
        const AvatarConfig worn = PrefsAvatarLocalStorage(nullptr).Load().value();
        for (const AvatarLayerConfig& part : worn.Layers) {
            const AvatarRuntimeLayer* layer = catalogue.FindLayer(part.Alias);
            // A failed ASSERT leaves only this lambda: the remaining parts of this avatar are
            // skipped, but the next release still gets its turn.
            ASSERT_TRUE(layer) << part.Alias;
            if (part.OptionId.empty()) continue;
            // Exactly one, because with none the option is gone, and with two it's open which of
            // them is worn.
            EXPECT_EQ(std::ranges::count(layer->Options, part.OptionId, &AvatarRuntimeOption::Id), 1)
                << part.Alias << " " << part.OptionId;
        }
    });
}

TEST_F(Keepsakes, AreWhatThePlayerSees) {
    InEachRelease([&](const Path&) {
        // Stands before Launch so that it also catches what is logged during the start.
        LogCapture log;
        Launch();
        Play(R"(wait Saved
            tap Saved
            wait SavedDrawing_4
            tap SavedDrawing_4
            tap SkipButton
            wait ReplayButton
            tap BackButton
            tap BackButton
            tap AchievementsButton
            expect CompletedDrawingsText text "Drawings - 5"
            expect AgeInputDialog hidden)");
        // A warning about a missing picture or an unreadable record fails the test even if every
        // tap has found its button.
        for (const LogCapture::Line& line : log.Lines()) EXPECT_EQ(line.level, LogLevel::Info) << line.text;
    });
}

}  // namespace
}  // namespace quenrel
