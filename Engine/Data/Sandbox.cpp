#include "Engine/Data/Sandbox.h"

#include <cstdlib>

#include "Engine/Async/Workers.h"

namespace quenrel {

namespace {

void Put(const std::string& variable, const std::optional<std::string>& value) {
    value ? setenv(variable.c_str(), value->c_str(), 1) : unsetenv(variable.c_str());
}

}  // namespace

Sandbox::Sandbox(const std::string& language) {
    const Path& home = _home;
    for (const char* variable : {"HOME", "TMPDIR", "XDG_RUNTIME_DIR"}) Set(variable, home);
    for (const char* variable : {"XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME", "XDG_STATE_HOME", "DISPLAY",
                                 "WAYLAND_DISPLAY", "http_proxy", "https_proxy", "all_proxy", "QUENREL_SERVER",
                                 "QUENREL_DATABASE", "LC_ALL", "LC_MESSAGES", "LC_NUMERIC", "LANGUAGE", "LANG"}) {
        Set(variable, std::nullopt);
    }
    Set("DBUS_SESSION_BUS_ADDRESS", "disabled:");  // without any, one is looked for
    // Compiling the shaders anew would take longer than most tests.
    Set("MESA_SHADER_CACHE_DIR", std::filesystem::read_symlink("/proc/self/exe").parent_path() / "shaders");
    Speak(language);
    Files::UseFolders("", "");
}

Sandbox::~Sandbox() {
    FinishBackgroundWork();  // what is still to be written belongs here
    for (const auto& [variable, value] : _before) Put(variable, value);
}

void Sandbox::Speak(const std::string& language) { Put("LANG", language + ".UTF-8"); }

void Sandbox::Set(const std::string& variable, const std::optional<std::string>& value) {
    const char* before = std::getenv(variable.c_str());
    _before[variable] = before ? std::optional<std::string>(before) : std::nullopt;
    Put(variable, value);
}

}  // namespace quenrel
