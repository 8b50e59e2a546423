#include <cstdio>

#include "Engine/Platform/System.h"
#include "Game/App/GameApp.h"

using namespace quenrel;

int main(int argc, char** argv) {
    try {
        if (argc > 1) Links::SetLaunchUrl(argv[1]);
        GameApp game(OpenWindow({}));
        game.loop.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
