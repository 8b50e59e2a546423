// When layouts run.
#pragma once

#include "Engine/UI/Passes/UiTree.h"

namespace quenrel {

struct LayoutPass {
    // Lays out everything that changed, until nothing does any more, and tells whom a new size concerns.
    static void Settle();
    static void Run(Rectangle& root);  // this one and everything below it
    static bool IsRunning();
};

}  // namespace quenrel
