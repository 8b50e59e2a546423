/*
 * Reads the command line and then prints the help, shows a reminder or plays. Playing settles the
 * server first, then finds out whether another game is running, and opens a window only in the
 * first one. Exceptions from any of these steps end up in main, as one line on stderr and exit
 * code 1.
 */
#include <cstdio>
#include <cstdlib>

#include "Engine/Async/Workers.h"
#include "Engine/Platform/System.h"
#include "Engine/Services/SingleInstance.h"
#include "Game/App/BootstrapInstaller.h"
#include "Game/App/GameApp.h"
#include "Game/App/OnTheDesktop.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Social/Cloud/KeptAccounts.h"

using namespace quenrel;

namespace {

constexpr const char* kHelp = R"(Quenrel, a drawing game.

    quenrel [--server URL [--moved]] [LINK]

  LINK            an invitation to a room or from a friend; a game that is running already takes it
  --server URL    play on this server from now on, such as http://192.168.1.20:7420
  --moved         it is the server you have played on last, at a new address: your friends there come along
  --server own    go back to the game's own, on this machine
  --remind FILE   show a reminder and end; the desktop's timers call this
  --help          this text

QUENREL_SERVER names a server for one run. Drawings and settings.json are in
)";

struct Options {
    std::string link;
    std::optional<std::string> server, reminder;
    bool hasMoved = false, help = false;
};

Options Read(int argc, char** argv) {
    Options options;
    bool takesOptions = true;  // until "--": what a browser hands us is a link, whatever it looks like
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        // A later link replaces an earlier one. An empty word counts as a link too, since it has
        // no dash.
        if (!takesOptions || !word.starts_with('-')) {
            options.link = word;
        } else if (word == "--") {
            takesOptions = false;
        } else if (word == "--help" || word == "-h") {
            options.help = true;
        } else if (word == "--moved") {
            options.hasMoved = true;
        } else if (word == "--server" || word == "--remind") {
            // The next word is the value whatever it looks like, and ++i keeps the loop from
            // reading it again as a link.
            if (i + 1 == argc) throw std::runtime_error(word + " needs a value; see --help");
            (word == "--server" ? options.server : options.reminder) = argv[++i];
        } else {
            // What follows a question mark stays out of the message: --join?pwd=abc is reported as
            // --join.
            throw std::runtime_error("There is no option " + word.substr(0, word.find('?')) + "; see --help");
        }
    }
    // A missing --server and "--server own" fail alike, because neither names a new address.
    if (options.hasMoved && options.server.value_or("own") == "own") {
        throw std::runtime_error("--moved goes with --server and the new address; see --help");
    }
    return options;
}

// The settings change last: whoever is asked which server has moved may ask again.
void FollowServer(const std::string& newAddress) {
    const Settings::ServerChange server = Settings::ChangeTo(newAddress);
    if (!BringAccounts(Files::DataFolder(), server.before, server.now)) {
        std::printf("No friends come along: you haven't played on another server before.\n");
    }
    Settings::RememberServer(newAddress);
}

void Play(const Options& options) {
    // The variable holds for one run and would otherwise compete with the server just named.
    if (options.server) unsetenv("QUENREL_SERVER");
    // Done before the check for a running game, so the choice is kept for the next start even if
    // this process ends below. A move has to wait until this is known to be the first instance,
    // because it also touches the accounts in the data folder.
    if (options.server && !options.hasMoved) Settings::RememberServer(*options.server);
    SingleInstance instance(Files::DataFolder(), options.link);
    if (!instance.IsFirst()) {
        if (options.hasMoved) throw std::runtime_error("Quenrel is running already. Close it, and do this again.");
        // Not an error: main returns 0 after this.
        std::printf("Quenrel is running already.%s\n", options.server ? " The server holds from its next start." : "");
        return;
    }
    if (options.hasMoved) FollowServer(*options.server);
    Links::SetLaunchUrl(options.link);
    GameApp game(OpenWindow({.maximised = true}), [](Container& services) {
        BootstrapInstaller::GoOnline(services);
        OnTheDesktop::InstallBindings(services);
    });
    OnTheDesktop::TakeLinks(instance);
    game.loop.Run();
    EndInTime(0);
    instance.StopListening();
}

}  // namespace

int main(int argc, char** argv) {
    try {
        const Options options = Read(argc, argv);
        if (options.help) {
            // The folder completes the help's last sentence, which breaks off after "are in".
            std::printf("%s%s\n", kHelp, Files::DataFolder().c_str());
        } else if (options.reminder) {
            OnTheDesktop::Remind(*options.reminder);
        } else {
            Play(options);
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
