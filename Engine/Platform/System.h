// The machine under the game: what it is, and the few things that it does for us.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Event.h"

namespace quenrel {

struct SystemInfo {
    static int MemoryMegabytes();  // 0 when unknown
    static int Cores();
    static int VideoMemoryMegabytes();             // 0 when unknown
    static std::vector<std::string> UiCultures();  // what the player reads, best first, such as "de-AT"
    static std::string FormatCulture();            // that of numbers and dates; empty for none
    static std::string DeviceLanguage();           // the best in English: "German"; "Unknown" if we have no name for it
    static std::string AppVersion();
};

// The desktop's; off screen, one of this process alone.
struct Clipboard {
    static void SetText(const std::string& text);
    static std::string GetText();
    static std::string GetLine();  // what pasting puts into a field of one line
};

// In the player's browser, if the game has a window. Only http and https; anything else is refused with a log line.
void OpenWebAddress(const std::string& url);

// From behind other windows, or from the task bar. Nothing off screen.
void BringWindowForward();

// No screen saver comes while anybody keeps it off. Off screen they are only counted.
struct ScreenSaver {
    static void KeepOff();
    static void Allow();  // once for each KeepOff
    static bool IsKeptOff();
};

// Links that open the game or reach it while it runs.
struct Links {
    static std::string LaunchUrl();  // the one it was started with, or empty
    static void SetLaunchUrl(std::string url);
    static Event<const std::string&>& Opened();
};

}  // namespace quenrel
