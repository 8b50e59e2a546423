/*
 * Ties the game to the desktop it runs on. InstallBindings only tells the container how to make
 * the desktop's services, which happens when they are asked for. TakeLinks registers the program
 * in the background and starts a task that passes links from later starts to the running game.
 * Remind works without a game and so sets up folders and resources itself before it delivers.
 */
#include "Game/App/OnTheDesktop.h"

#include "Engine/Async/Workers.h"
#include "Engine/Data/Resources.h"
#include "Engine/Platform/Memory.h"
#include "Engine/Platform/System.h"
#include "Engine/Services/DesktopNotifications.h"
#include "Engine/Services/ShareSheet.h"
#include "Engine/Services/SingleInstance.h"
#include "Engine/Services/Vibrator.h"
#include "Game/App/GameApp.h"
#include "Game/Services/Device/Settings.h"

namespace quenrel {

namespace {

// The link /proc/self/exe leads to the running program itself, wherever it lies and however it was
// started.
Desktop::App ThisGame() {
    return {"quenrel", "Quenrel", std::filesystem::read_symlink("/proc/self/exe"), Resources::Folder() / "Icon.svg"};
}

// Looks about ten times a second and never ends by itself, so `instance` has to live as long as
// the task.
Task<> AnswerLaterStarts(SingleInstance* instance) {
    for (;;) {
        co_await RealSeconds{0.1f};
        for (const std::string& link : instance->TakeLaterStarts()) {
            BringWindowForward();
            // A later start without a link still brings the window forward, but raises nothing.
            if (!link.empty()) Links::Opened().Raise(link);
        }
    }
}

}  // namespace

void OnTheDesktop::InstallBindings(Container& s) {
    s.Single<IShareSheet>([](Container&) {
        return std::make_unique<DesktopShareSheet>(Desktop::PicturesFolder() / ThisGame().name, Desktop::Open);
    });
    s.Single<ILocalNotifications>([game = ThisGame()](Container& c) {
        return std::make_unique<DesktopNotifications>(game, c.Get<Settings>().reminders);
    });
    s.Single<IMemory, LinuxMemory>();
    s.Single<IVibrator>([](Container&) { return OpenRumble(); });
}

void OnTheDesktop::TakeLinks(SingleInstance& instance) {
    RunSafe(Background([game = ThisGame()] { Desktop::Register(game); }), "Telling the desktop of our links");
    RunSafe(AnswerLaterStarts(&instance), "Answering later starts");
}

void OnTheDesktop::Remind(const Path& file) {
    // The file lies in the player's folder, so its parent directory tells where that is.
    Files::UseFolders(file.parent_path(), "");
    GameApp::OpenResources();
    DesktopNotifications(ThisGame(), Settings::Load().reminders).Deliver(file);
}

}  // namespace quenrel
