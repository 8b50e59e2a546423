#pragma once

#include <string>

namespace quenrel {

struct MultiplayerDrawingConfig;

// What a game with others starts from.
struct MultiplayerEntryPayload {
    const MultiplayerDrawingConfig* drawingConfig = nullptr;
    std::string inviteCode;
    std::string invitePassword;
    int desiredPlayers = 0;
    int localPartIndex = -1;
    bool suppressEnterInterstitialOnce = false;
};

}  // namespace quenrel
