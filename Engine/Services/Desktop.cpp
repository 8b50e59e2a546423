#include "Engine/Services/Desktop.h"

#include <gio/gio.h>

#include <algorithm>
#include <cstring>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// One word of a desktop entry's command line, whatever is in it.
std::string Quoted(std::string word) {
    for (const char* special : {"\\", "\"", "`", "$"}) word = ReplaceAll(word, special, std::string("\\") + special);
    return '"' + ReplaceAll(word, "%", "%%") + '"';
}

// xdg-open knows no quotes, so a plain path has none. GLib finds no program with a % in its path, but takes it as an
// argument.
std::string CommandFor(const std::string& program) {
    const auto isPlain = [](char c) { return g_ascii_isalnum(c) || c & 0x80 || std::strchr("/._-+", c); };
    return std::ranges::all_of(program, isPlain) ? program : "nice -n 0 " + Quoted(program);
}

std::string EntryOf(const Desktop::App& app, const std::string& linkType) {
    g_autoptr(GKeyFile) entry = g_key_file_new();
    const auto set = [&](const char* key, const std::string& value) {
        g_key_file_set_string(entry, G_KEY_FILE_DESKTOP_GROUP, key, value.c_str());
    };
    set("Type", "Application");
    set("Name", app.name);
    set("TryExec", app.program);  // the entry hides itself once the program is gone
    set("Exec", CommandFor(app.program) + " -- %u");
    set("Icon", app.icon);
    set("Categories", "Game;KidsGame;");
    set("MimeType", linkType + ";");
    const g_autofree char* text = g_key_file_to_data(entry, nullptr, nullptr);
    return text;
}

Path FolderFrom(const char* variable, const char* belowHome) {
    const char *folder = g_getenv(variable), *home = g_getenv("HOME");
    return folder && Path(folder).is_absolute() ? Path(folder) : Path(home ? home : g_get_home_dir()) / belowHome;
}

// The list is the user's own. GLib would write it anew, without its comments and in the place of a link to it; here it
// gains one line, unless it has a word on these links already.
void AddDefault(const std::string& linkType, const std::string& entryName) {
    const Path file = std::filesystem::weakly_canonical(Desktop::ConfigFolder() / "mimeapps.list");
    const std::optional<std::string> before = Files::TryRead(file);
    std::string list = "\n" + before.value_or("");
    if (list.find("\n" + linkType + "=") != list.npos || list.find("\n" + linkType + " ") != list.npos) return;
    if (!list.ends_with('\n')) list += '\n';
    const std::string heading = "\n[Default Applications]";
    if (list.find(heading) == list.npos) list += heading.substr(1) + '\n';
    list.insert(list.find('\n', list.find(heading) + 1) + 1, linkType + "=" + entryName + "\n");

    const std::filesystem::perms rights = std::filesystem::status(file).permissions();
    Files::WriteAtomically(file, list.substr(1));
    if (before) std::filesystem::permissions(file, rights);
}

}  // namespace

Path Desktop::ConfigFolder() { return FolderFrom("XDG_CONFIG_HOME", ".config"); }

Path Desktop::PicturesFolder() {
    const char* folder = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES);
    return folder ? Path(folder) : Path(g_get_home_dir()) / "Pictures";
}

std::string Desktop::NameOf(const Path& folder) {
    const Path below = folder.lexically_relative(g_get_home_dir());
    return below.empty() || *below.begin() == ".." ? folder : below;
}

void Desktop::Open(const Path& file) {
    g_autoptr(GError) error = nullptr;
    const g_autofree char* address = g_filename_to_uri(file.c_str(), nullptr, &error);
    if (!address || !g_app_info_launch_default_for_uri(address, nullptr, &error)) {
        LogWarning("Could not open " + file.string() + ": " + error->message);
    }
}

void Desktop::Register(const App& app) {
    const std::string name = app.id + ".desktop", linkType = "x-scheme-handler/" + app.id;
    const Path file = FolderFrom("XDG_DATA_HOME", ".local/share") / "applications" / name;
    const std::string entry = EntryOf(app, linkType);
    if (Files::TryRead(file) == entry) return;
    Files::WriteAtomically(file, entry);
    AddDefault(linkType, name);
}

}  // namespace quenrel
