// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"

namespace quenrel {

class AbsentFirebaseMultiplayerService : public IFirebaseMultiplayerService {
public:
    bool IsFirebaseReady() const override { return false; }
    Task<bool> UploadPlayerDrawing(std::string, int, std::string) override { return FromResult(false); }
    Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string, int, CancelToken) override {
        return FromResult(std::optional<ApprovedPartJson>());
    }
    void Init() override {}
    Task<bool> WaitUntilReady(CancelToken) override { return FromResult(false); }
};

}  // namespace quenrel
