// The player's desktop, beyond our own window. These wait for the disk and for other programs: call them on a worker.
#pragma once

#include <string>

#include "Engine/Data/Files.h"

namespace quenrel {

struct Desktop {
    // How the desktop knows a program.
    struct App {
        std::string id;  // in the names of files and timers, and the scheme of its links
        std::string name;
        Path program, icon;
    };

    static Path ConfigFolder();
    static Path PicturesFolder();                   // the home folder, where the desktop has none for pictures
    static std::string NameOf(const Path& folder);  // for the player: without the way to the home folder
    static void Open(const Path& file);             // with the player's program for it; without one, a log line
    // Puts the app into the menu, and has browsers start it as `program -- LINK` for its links, unless the user has
    // chosen another for them. Throws when a file can't be written.
    static void Register(const App& app);
};

}  // namespace quenrel
