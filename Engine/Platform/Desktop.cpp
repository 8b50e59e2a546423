#include "Engine/Platform/Desktop.h"

#include <gio/gdesktopappinfo.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// One word of a desktop entry's command line, whatever is in it.
std::string Quoted(std::string word) {
    for (const char* special : {"\\", "\"", "`", "$"}) word = ReplaceAll(word, special, std::string("\\") + special);
    return '"' + ReplaceAll(word, "%", "%%") + '"';
}

std::string EntryOf(const Desktop::App& app, const std::string& linkType) {
    g_autoptr(GKeyFile) entry = g_key_file_new();
    const auto set = [&](const char* key, const std::string& value) {
        g_key_file_set_string(entry, G_KEY_FILE_DESKTOP_GROUP, key, value.c_str());
    };
    set("Type", "Application");
    set("Name", app.name);
    set("TryExec", app.program);  // the entry hides itself once the program is gone
    set("Exec", Quoted(app.program) + " -- %u");
    set("Icon", app.icon);
    set("Categories", "Game;KidsGame;");
    set("MimeType", linkType + ";");
    const g_autofree char* text = g_key_file_to_data(entry, nullptr, nullptr);
    return text;
}

}  // namespace

Path Desktop::PicturesFolder() {
    const char* folder = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES);
    return folder ? Path(folder) : Path(g_get_home_dir()) / "Pictures";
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
    const Path file = Path(g_get_user_data_dir()) / "applications" / name;
    const std::string entry = EntryOf(app, linkType);
    if (Files::TryRead(file) == entry) return;
    Files::WriteAtomically(file, entry);

    g_autoptr(GError) error = nullptr;
    g_autoptr(GDesktopAppInfo) known = g_desktop_app_info_new_from_filename(file.c_str());
    if (known && g_app_info_set_as_default_for_type(G_APP_INFO(known), linkType.c_str(), &error)) return;
    Files::Delete(file);  // so that the next start tries again
    throw IoError("The desktop doesn't take " + file.string() + (error ? std::string(": ") + error->message : ""));
}

}  // namespace quenrel
