#include <cstdio>

#include "Engine/Platform/FrameLoop.h"

using namespace quenrel;

int main() {
    try {
        FrameLoop loop(OpenWindow({}));
        loop.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
