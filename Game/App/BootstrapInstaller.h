// Where the game is put together: every service with what serves it, one row each.
#pragma once

#include "Engine/Scene/Container.h"

namespace quenrel {

struct BootstrapInstaller {
    static void InstallBindings(Container& services);
    // Real sockets, and a server of the game's own where the settings name none.
    static void GoOnline(Container& services);
    // The few that listen or work from the first moment; all others are made when somebody asks for them.
    static void BuildEagerServices(Container& services);
};

}  // namespace quenrel
