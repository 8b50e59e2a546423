/*
 * Tests the settings file, the built-in remote values, haptics and the screen saver. The settings
 * tests write a real settings.json and load it through the same path as the game. The others
 * launch a whole game, step its loop by hand and look at what the scripted devices recorded.
 */
#include "Engine/Services/ScriptedDesktop.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Services/Device/IHapticsService.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

class SettingsTests : public testing::Test {
protected:
    // The shipped defaults are a resource, so resources must be open before the first Load.
    // Without them reminders would be false, the value in the struct, and not the true that the
    // tests expect.
    SettingsTests() { GameApp::OpenResources(); }
    Settings With(const std::string& text) {
        Files::WriteAtomically(file, text);
        return Settings::Load();
    }

    const Path file = Files::DataFolder() / "settings.json";
    // Collects for the whole test, so the counts add up over several calls of With.
    LogCapture log;
};

TEST_F(SettingsTests, ThePlayersFileOverridesWhatItNames) {
    const Settings settings = With(R"({"server": "http://school:7420/", "webHost": "draw.example.org"})");
    EXPECT_EQ(settings.server, "http://school:7420");
    EXPECT_EQ(settings.webHost, "https://draw.example.org");
    EXPECT_TRUE(settings.reminders);
    EXPECT_FALSE(settings.personalizedAdverts);
    EXPECT_TRUE(log.Lines().empty()) << "the defaults make sense too";
}

TEST_F(SettingsTests, WhatMakesNoSenseIsNamedAndItsDefaultHolds) {
    const Settings settings = With(R"({"server": "school", "webHost": 7, "reminders": "no", "advertFolder": "/no/where",
        "advertKey": "secret", "personalizedAdverts": 1, "reviewPage": "file:///etc", "sever": "own"})");
    // The quotes keep a name from matching inside another word, and the count of 1 shows that one
    // bad value does not stop the others from being checked.
    for (const std::string name : {"server", "webHost", "reminders", "advertFolder", "advertKey", "personalizedAdverts",
                                   "reviewPage", "sever"}) {
        EXPECT_EQ(log.Count('"' + name + '"'), 1) << name;
    }
    // Joined, so that a single comparison proves all four empty.
    EXPECT_EQ(settings.server + settings.advertFolder.string() + settings.advertKey + settings.reviewPage, "");
    EXPECT_TRUE(settings.reminders && !settings.personalizedAdverts);

    // The text breaks off inside a string, so the whole file is dropped, even the well-formed
    // "reminders" before the break.
    EXPECT_TRUE(With(R"({"reminders": false, "advertKey": "secret)").reminders);
    EXPECT_EQ(log.Count("is not a JSON object"), 1);
    EXPECT_EQ(log.Count("secret"), 0);
    EXPECT_THROW(Settings::RememberServer("own"), std::runtime_error) << "it would lose what the player wrote";
}

TEST_F(SettingsTests, AServerIsRememberedAndTheVariableHoldsForOneRun) {
    With(R"({"reminders": false})");
    Settings::RememberServer("http://school:7420");
    // A refused address must leave the file as it was; the Load after unsetenv still finds the
    // earlier one.
    EXPECT_THROW(Settings::RememberServer("school"), std::runtime_error);
    setenv("QUENREL_SERVER", "https://example.org", 1);
    EXPECT_EQ(Settings::Load().server, "https://example.org");
    unsetenv("QUENREL_SERVER");
    EXPECT_EQ(Settings::Load().server, "http://school:7420");
    // ChangeTo only reports: the server before comes from the player's file, and nothing is
    // written until RememberServer.
    EXPECT_EQ(Settings::ChangeTo("own").before, "http://school:7420");
    Settings::RememberServer("own");
    EXPECT_EQ(Settings::Load().server, "");
    // Saving the server twice must keep the other names in the file.
    EXPECT_FALSE(Settings::Load().reminders);
}

using DeviceServicesTests = RunningGame;

TEST_F(DeviceServicesTests, RemoteConfigKnowsItsKeysExactly) {
    Launch();
    const auto& config = Get<IRemoteConfigService>();
    EXPECT_EQ(config.GetInt("StartAdThreshold", 5), 1);
    // Keys are compared with their case, so this one is unknown and the caller's 5 comes back.
    EXPECT_EQ(config.GetInt("startadthreshold", 5), 5);
    EXPECT_EQ(config.GetFloat("InterstitialAdCooldownMinutes", 0), 2);
    // The key exists, but its value is a number, and GetString hands back the default for any key.
    EXPECT_EQ(config.GetString("StartAdThreshold", "x"), "x");
}

// Light plays and starts a rest of 0.12 s, so Heavy at 0.1 s is dropped, while Vibrate ignores the
// rest. At 0.13 s Error is let through, but the vibrator refuses pulses and the plain one plays.
// Once disabled, neither call does anything. That leaves three entries, and the plain ones are
// empty.
TEST_F(DeviceServicesTests, HapticsRestBetweenTwoAndFallBackToThePlainOne) {
    Launch();
    auto& haptics = Get<IHapticsService>();
    auto& vibrator = dynamic_cast<ScriptedVibrator&>(Get<IVibrator>());
    haptics.Play(HapticType::Light);
    game->loop.Step(0.1);
    haptics.Play(HapticType::Heavy);
    haptics.Vibrate();
    game->loop.Step(0.03);
    vibrator.playsPulses = false;
    haptics.Play(HapticType::Error);
    game->loop.Step(1);
    haptics.SetEnabled(false);
    haptics.Play(HapticType::Light);
    haptics.Vibrate();
    EXPECT_EQ(vibrator.played, (std::vector<std::vector<Pulse>>{{{18, 120}}, {}, {}}));
}

TEST_F(DeviceServicesTests, NoScreenSaverWhileOneDraws) {
    Launch();
    Play("tap GroupView_PixelArt");
    EXPECT_FALSE(ScreenSaver::IsKeptOff());
    Play("tap PreviewItem_PixelHeart\nwait NextButton");
    // Opening a group is not enough: the saver is held off only once the drawing scene is up, and
    // leaving that scene must release it.
    EXPECT_TRUE(ScreenSaver::IsKeptOff());
    RunSafe(Get<ISceneLoader>().LoadAsync(SceneEnum::MainMenu), "");
    game->loop.StepFor(0.1);
    EXPECT_FALSE(ScreenSaver::IsKeptOff());
}

}  // namespace
}  // namespace quenrel
