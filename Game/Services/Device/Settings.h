// What a parent, a teacher or a publisher may set; the README has the table. The defaults ship in
// Resources/Configs/Settings.json, and settings.json in the player's folder overrides them, name by name.
#pragma once

#include <string>

#include "Engine/Data/Files.h"

namespace quenrel {

struct Settings {
    std::string server;   // "http://host:7420", with no slash at its end; empty: the game starts one of its own
    std::string webHost;  // "https://host", for the links that we make; empty: they lead to the server
    bool reminders = false;
    Path advertFolder;      // empty: no adverts
    std::string advertKey;  // never logged
    bool personalizedAdverts = false;
    std::string reviewPage;  // empty: nobody is asked for a review

    // Both files, and then QUENREL_SERVER. What makes no sense is named in the log, and what stood before it holds.
    static Settings Load();
    static bool IsServer(const std::string& text);  // an address, or "own"
    // Writes an address, or "own", into the player's file. Throws with a sentence for the player.
    static void RememberServer(const std::string& server);
    struct ServerChange {
        std::string before, now;  // as `server`
    };
    static ServerChange ChangeTo(const std::string& server);  // what that would do; throws as well
};

}  // namespace quenrel
