// Small things that last: the player's choices and counters, as texts and whole numbers. From any thread.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quenrel {

// Until Open they live in memory alone, which is what most tests want.
struct Preferences {
    static bool Has(std::string_view key);
    static int GetInt(std::string_view key, int fallback = 0);
    static std::string GetText(std::string_view key, std::string_view fallback = "");
    static void SetInt(std::string_view key, int value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
    // What was set before this call survives a kill that comes after it. It doesn't wait for the disk: a copy that
    // outlives a power cut follows on a worker. A failure is logged and tried again with the next save.
    static void Save();

    // Reads preferences.json of the player's folder. A damaged file is put aside under another name, with a log line,
    // and the last good copy is taken. When the disk is away, this run begins with none and lives in memory: what
    // couldn't be read is there again at the next start.
    static void Open();
    static bool AreAway();
};

}  // namespace quenrel
