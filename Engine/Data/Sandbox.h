// Surroundings of its own for one test or one run of the robot: an empty home, the language that it asks for, and no
// desktop, session bus, proxy or server of the developer's. Programs that it starts inherit them, and all that is
// written there goes with it.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "Engine/Data/TemporaryFolder.h"

namespace quenrel {

class Sandbox {
public:
    explicit Sandbox(const std::string& language = "en_US");
    ~Sandbox();

    static void Speak(const std::string& language);  // as a desktop in "de_AT" would

private:
    void Set(const std::string& variable, const std::optional<std::string>& value);

    TemporaryFolder _home;
    std::map<std::string, std::optional<std::string>> _before;
};

}  // namespace quenrel
