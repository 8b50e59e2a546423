#pragma once

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/TemporaryFolder.h"

namespace quenrel {

// What a measured game begins with: an empty folder, the same luck each time, and no log.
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
