#include "Engine/Platform/System.h"

#include <SDL2/SDL.h>

#include <array>
#include <cstdlib>
#include <initializer_list>
#include <string_view>
#include <thread>
#include <utility>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// The first of these variables that is set, as the C library reads them.
std::string_view FirstOf(std::initializer_list<const char*> variables) {
    for (const char* variable : variables) {
        const char* value = std::getenv(variable);
        if (value && *value) return value;
    }
    return {};
}

// "de_AT.UTF-8@euro" is "de-AT"; the plain C locale is none.
std::string Culture(std::string_view locale) {
    locale = locale.substr(0, locale.find_first_of(".@"));
    if (locale == "C" || locale == "POSIX") return {};
    return ReplaceAll(std::string(locale), "_", "-");
}

constexpr std::array<std::pair<std::string_view, std::string_view>, 42> kLanguages = {{
    {"af", "Afrikaans"}, {"ar", "Arabic"},     {"eu", "Basque"},    {"be", "Belarusian"}, {"bg", "Bulgarian"},
    {"ca", "Catalan"},   {"zh", "Chinese"},    {"cs", "Czech"},     {"da", "Danish"},     {"nl", "Dutch"},
    {"en", "English"},   {"et", "Estonian"},   {"fo", "Faroese"},   {"fi", "Finnish"},    {"fr", "French"},
    {"de", "German"},    {"el", "Greek"},      {"he", "Hebrew"},    {"hi", "Hindi"},      {"hu", "Hungarian"},
    {"is", "Icelandic"}, {"id", "Indonesian"}, {"it", "Italian"},   {"ja", "Japanese"},   {"ko", "Korean"},
    {"lv", "Latvian"},   {"lt", "Lithuanian"}, {"nb", "Norwegian"}, {"nn", "Norwegian"},  {"no", "Norwegian"},
    {"pl", "Polish"},    {"pt", "Portuguese"}, {"ro", "Romanian"},  {"ru", "Russian"},    {"sh", "SerboCroatian"},
    {"sk", "Slovak"},    {"sl", "Slovenian"},  {"es", "Spanish"},   {"sv", "Swedish"},    {"tr", "Turkish"},
    {"uk", "Ukrainian"}, {"vi", "Vietnamese"},
}};

std::string gOffscreenClipboard;

}  // namespace

int SystemInfo::MemoryMegabytes() { return SDL_GetSystemRAM(); }

int SystemInfo::Cores() { return static_cast<int>(std::thread::hardware_concurrency()); }

int SystemInfo::VideoMemoryMegabytes() { return 0; }  // OpenGL ES doesn't say

std::vector<std::string> SystemInfo::UiCultures() {
    std::vector<std::string> cultures;
    const std::string locale = Culture(FirstOf({"LC_ALL", "LC_MESSAGES", "LANG"}));
    if (locale.empty()) return cultures;  // LANGUAGE doesn't count then, here as elsewhere
    for (std::string_view rest = FirstOf({"LANGUAGE"}); !rest.empty();) {
        const size_t end = std::min(rest.find(':'), rest.size());
        if (std::string culture = Culture(rest.substr(0, end)); !culture.empty())
            cultures.push_back(std::move(culture));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    cultures.push_back(locale);
    return cultures;
}

std::string SystemInfo::FormatCulture() { return Culture(FirstOf({"LC_ALL", "LC_NUMERIC", "LANG"})); }

std::string SystemInfo::DeviceLanguage() {
    const std::vector<std::string> cultures = UiCultures();
    if (cultures.empty()) return "Unknown";
    const std::string code = ToLowerInvariant(cultures.front().substr(0, cultures.front().find('-')));
    for (const auto& [language, name] : kLanguages) {
        if (code == language) return std::string(name);
    }
    return "Unknown";
}

std::string SystemInfo::AppVersion() { return "1.0.0"; }

void Clipboard::SetText(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_SetClipboardText(text.c_str());
    } else {
        gOffscreenClipboard = text;
    }
}

std::string Clipboard::GetText() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return gOffscreenClipboard;
    char* text = SDL_GetClipboardText();
    std::string result = text ? text : "";
    SDL_free(text);
    return result;
}

std::string Clipboard::GetLine() {
    constexpr size_t kLongest = 2000;  // a whole book would stop the game while it is set
    std::u32string letters = ToCodePoints(Trim(GetText())).substr(0, kLongest);
    std::ranges::replace_if(letters, [](char32_t letter) { return letter < U' ' || letter == 0x7F; }, U' ');
    return ToUtf8(letters);
}

void OpenWebAddress(const std::string& url) {
    if (!StartsWith(url, "https://") && !StartsWith(url, "http://")) {
        LogWarning("Not a web address: " + url);
    } else if (!SDL_WasInit(SDL_INIT_VIDEO)) {
        LogInfo("Off screen there is no browser for " + url);
    } else if (SDL_OpenURL(url.c_str()) != 0) {
        LogWarning("Could not open " + url + ": " + SDL_GetError());
    }
}

void BringWindowForward() {
    SDL_Window* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GL_GetCurrentWindow() : nullptr;
    if (!window) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

namespace {

int gKeepingScreenOn = 0;

}  // namespace

void ScreenSaver::KeepOff() {
    if (gKeepingScreenOn++ == 0 && SDL_WasInit(SDL_INIT_VIDEO)) SDL_DisableScreenSaver();
}

void ScreenSaver::Allow() {
    if (--gKeepingScreenOn == 0 && SDL_WasInit(SDL_INIT_VIDEO)) SDL_EnableScreenSaver();
}

bool ScreenSaver::IsKeptOff() { return gKeepingScreenOn > 0; }

namespace {

std::string& LaunchUrlHere() {
    static std::string url;
    return url;
}

}  // namespace

std::string Links::LaunchUrl() { return LaunchUrlHere(); }

void Links::SetLaunchUrl(std::string url) { LaunchUrlHere() = std::move(url); }

Event<const std::string&>& Links::Opened() {
    static Event<const std::string&> opened;
    return opened;
}

}  // namespace quenrel
