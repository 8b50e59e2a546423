// One game a player's folder: two would each write back what they read at their start. The system holds the lock, so
// it ends with the process, however that ends. Later starts reach the first through a socket without a file: nothing
// lies in the folder that a file manager can't copy.
#pragma once

#include <string>
#include <vector>

#include "Engine/Data/Files.h"

namespace quenrel {

class SingleInstance {
public:
    // Takes the folder, or hands the link (which may be empty) to the game that has it. Waits for one that is just
    // starting or ending, and throws when that takes longer than `seconds`.
    SingleInstance(const Path& folder, const std::string& link, double seconds = 10);
    ~SingleInstance();
    SingleInstance(const SingleInstance&) = delete;

    bool IsFirst() const { return _isFirst; }
    // The links of the starts since the last call; empty for one that had none. Never waits.
    std::vector<std::string> TakeLaterStarts();
    // The game is ending: whoever starts now waits for the folder.
    void StopListening();

private:
    bool TryToTake();

    int _lock = -1, _listener = -1;
    int _caller = -1;  // a later start that hasn't said yet what it wants
    bool _isFirst = false;
};

}  // namespace quenrel
