#pragma once

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/TemporaryFolder.h"

namespace quenrel {

// An empty folder and the same luck in every run, for who measures the whole game.
struct NewPlayer {
    NewPlayer() {
        Files::UseFolders(folder, folder);
        Random::Seed(1);
    }
    ~NewPlayer() { Files::UseFolders("", ""); }
    const LogCapture quiet;
    const TemporaryFolder folder;
};

}  // namespace quenrel
