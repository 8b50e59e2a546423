#include "Engine/Services/Desktop.h"

#include <gio/gdesktopappinfo.h>
#include <gmock/gmock.h>

namespace quenrel {
namespace {

namespace fs = std::filesystem;

class DesktopTests : public testing::Test {
protected:
    void Register(const Path& program) {
        Files::Delete(entry);
        Desktop::Register({"game", "Game", program, "/opt/icon.svg"});
    }

    const Path home = std::getenv("HOME");
    const Path entry = home / ".local/share/applications/game.desktop", list = home / ".config/mimeapps.list";
};

TEST_F(DesktopTests, TheUsersListGainsOneLineAndStaysWhatItWas) {
    const std::string line = "x-scheme-handler/game=game.desktop\n", heading = "[Default Applications]\n";
    const std::string chosen = heading + "x-scheme-handler/game=other.desktop\n";
    const std::pair<std::string, std::string> cases[] = {
        {"", heading + line},
        {"# mine\n" + heading + "# too\na/b=c.desktop\n", "# mine\n" + heading + line + "# too\na/b=c.desktop\n"},
        {"[Added Associations]\ndamaged", "[Added Associations]\ndamaged\n" + heading + line},
        {chosen, chosen},
    };
    Register("/opt/game");
    EXPECT_EQ(Files::Read(list), heading + line);

    const Path kept = home / "dotfiles/list";
    const fs::perms rights = fs::perms::owner_read | fs::perms::owner_write;
    Files::Delete(list);
    fs::create_symlink(kept, list);
    for (const auto& [before, after] : cases) {
        Files::WriteAtomically(kept, before);
        fs::permissions(kept, rights);
        Register("/opt/game");
        EXPECT_EQ(Files::Read(kept), after);
        EXPECT_EQ(fs::status(kept).permissions(), rights);
        EXPECT_TRUE(fs::is_symlink(list));
    }
}

TEST_F(DesktopTests, ThePlayerReadsWherePicturesReallyAre) {
    const std::pair<std::string, std::string> cases[] = {
        {"$HOME/Bilder", "Bilder/Game"}, {"$HOME/", "Game"}, {"/media/photos", "/media/photos/Game"}};
    for (const auto& [chosen, name] : cases) {
        Files::WriteAtomically(home / ".config/user-dirs.dirs", "XDG_PICTURES_DIR=\"" + chosen + "\"\n");
        g_reload_user_special_dirs_cache();
        EXPECT_EQ(Desktop::NameOf(Desktop::PicturesFolder() / "Game"), name);
    }
}

TEST_F(DesktopTests, TheEntryIsTakenWhereverTheProgramLies) {
    Register("/opt/game");
    EXPECT_THAT(Files::Read(entry), testing::HasSubstr("\nExec=/opt/game -- %u\n")) << "xdg-open knows no quotes";

    const Path program = home / "Anna's 100% \"$fun\"\n/game";
    Files::WriteAtomically(program, "");
    fs::permissions(program, fs::perms::owner_all);
    Register(program);
    g_autoptr(GDesktopAppInfo) known = g_desktop_app_info_new_from_filename(entry.c_str());
    EXPECT_NE(known, nullptr);
}

}  // namespace
}  // namespace quenrel
