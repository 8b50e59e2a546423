/*
 * Builds the settings in layers and saves the player's choice of server. Load lays the shipped
 * defaults, the player's file and an environment variable over each other, and a value that is
 * refused leaves the layer below in place. Loading turns a bad file into a warning, whereas
 * changing the server throws, so that a file nobody can read is not overwritten.
 */
#include "Game/Services/Device/Settings.h"

#include <algorithm>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/SecretFile.h"

namespace quenrel {

namespace {

using Json = nlohmann::ordered_json;

constexpr const char* kServerWanted = "\"own\" or an address like http://host:7420";

Path PlayersFile() { return Files::DataFolder() / "settings.json"; }

bool IsWebAddress(std::string_view text) {
    if (!StartsWith(text, "http://") && !StartsWith(text, "https://")) return false;
    const std::string_view rest = text.substr(text.find("//") + 2);
    return !rest.empty() && rest.find_first_of("/:?#") != 0 &&
           std::ranges::none_of(rest, [](unsigned char c) { return c <= ' ' || c == 127; });
}

// An address that paths are put behind.
bool ReadBase(std::string text, std::string& setting) {
    while (text.ends_with('/')) text.pop_back();
    // Query, fragment and user name are refused, as a path put behind them would not be part of
    // the path. The setting is written only after the check, so a refused text changes nothing.
    if (!IsWebAddress(text) || text.find_first_of("?#@") != std::string::npos) return false;
    setting = text;
    return true;
}

// "own" is kept as an empty server, while an empty text is no address and is refused.
bool ReadServer(const std::string& text, std::string& server) {
    if (text != "own") return ReadBase(text, server);
    server.clear();
    return true;
}

// Takes the value if it makes sense, and otherwise says what would.
const char* Take(Settings& settings, const std::string& name, const Json& value) {
    // A value of another type reads as empty text. The readers that accept empty text must
    // therefore look at isText too, or a 7 would clear the setting.
    const bool isText = value.is_string();
    const std::string text = isText ? value.get<std::string>() : "";
    // Empty text is accepted and clears the setting, which lets the player's file switch off a
    // default.
    const auto textIf = [&](bool sound, auto& setting, const char* wanted) -> const char* {
        if (!isText || !(text.empty() || sound)) return wanted;
        setting = text;
        return nullptr;
    };
    const auto flag = [&](bool& setting) -> const char* {
        if (!value.is_boolean()) return "true or false";
        setting = value.get<bool>();
        return nullptr;
    };

    if (name == "server") return ReadServer(text, settings.server) ? nullptr : kServerWanted;
    if (name == "webHost") {
        std::string address;
        if (!isText || !(text.empty() || ReadBase(text.find("://") == text.npos ? "https://" + text : text, address))) {
            return "a host like draw.example.org";
        }
        settings.webHost = address;
        return nullptr;
    }
    if (name == "reminders") return flag(settings.reminders);
    if (name == "advertFolder") {
        // With an error code, a folder that cannot be looked at counts as none instead of
        // throwing.
        std::error_code unreadable;
        return textIf(Path(text).is_absolute() && std::filesystem::is_directory(text, unreadable),
                      settings.advertFolder, "the whole path of a folder");
    }
    if (name == "advertKey") {
        return textIf(text.size() == 48 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos,
                      settings.advertKey, "48 hexadecimal digits");
    }
    if (name == "personalizedAdverts") return flag(settings.personalizedAdverts);
    if (name == "reviewPage") return textIf(IsWebAddress(text), settings.reviewPage, "a web address");
    return "left out, for there is no such setting";
}

// No message quotes the file: the advert key stands in it.
Json ReadFile(const Path& file) {
    // A file that yields no content counts as an empty object. Exceptions are off in the parser,
    // so broken JSON comes back as a discarded value, which is no object and throws below without
    // the parser's own message.
    const Json all = Json::parse(Files::TryRead(file).value_or("{}"), nullptr, false);
    if (!all.is_object()) throw std::runtime_error(file.string() + " is not a JSON object");
    return all;
}

void TakeFile(Settings& settings, const Path& file) {
    try {
        const Json all = ReadFile(file);
        for (const auto& [name, value] : all.items()) {
            // Null means taken. Each name is judged alone, so a bad one costs only itself.
            if (const char* wanted = Take(settings, name, value)) {
                LogWarning("[Settings] \"" + name + "\" in " + file.string() + " is ignored: it must be " + wanted);
            }
        }
    } catch (const std::runtime_error& error) {
        LogWarning(std::string("[Settings] ") + error.what() + "; its settings are ignored");
    }
}

}  // namespace

Settings Settings::Load() {
    Settings settings;
    if (const auto defaults = Resources::Find("Configs/Settings", {".json"})) TakeFile(settings, *defaults);
    // Must follow the defaults, since the later file wins for each name it holds.
    TakeFile(settings, PlayersFile());
    const char* server = std::getenv("QUENREL_SERVER");
    // An empty variable counts as unset. "own" is valid here and clears a server that the files
    // named.
    if (server && *server && !ReadServer(server, settings.server)) {
        LogWarning(std::string("[Settings] QUENREL_SERVER is ignored: it must be ") + kServerWanted);
    }
    return settings;
}

bool Settings::IsServer(const std::string& text) {
    std::string address;
    return ReadServer(text, address);
}

Settings::ServerChange Settings::ChangeTo(const std::string& server) {
    ServerChange change;
    if (!ReadServer(server, change.now)) throw std::runtime_error(std::string("The server must be ") + kServerWanted);
    // A missing name gives null here, so the server before stays empty, just as for "own". Only
    // the player's file is asked, not the defaults or the variable.
    if (const Json before = ReadFile(PlayersFile())["server"]; before.is_string()) {
        ReadServer(before.get<std::string>(), change.before);
    }
    return change;
}

void Settings::RememberServer(const std::string& server) {
    // Checks the text and the file first, and throws before anything is written.
    const std::string address = ChangeTo(server).now;
    Json all = ReadFile(PlayersFile());
    // Stored as "own" because an empty server would be refused on loading, and the defaults would
    // then hold.
    all["server"] = address.empty() ? "own" : address;
    WriteSecretFile(std::filesystem::weakly_canonical(PlayersFile()), all.dump(2) + "\n");  // it may be a link
}

}  // namespace quenrel
