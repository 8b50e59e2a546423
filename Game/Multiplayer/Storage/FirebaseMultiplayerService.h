// Reads approved records from "Drawings/" and writes the player's own to "player_drawings/". Only a moderator moves
// one from there to here.
#pragma once

#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Social/Cloud/CloudStorage.h"

namespace quenrel {

class FirebaseMultiplayerService : public IFirebaseMultiplayerService, public Object {
public:
    explicit FirebaseMultiplayerService(CloudStorage* storage) : _storage(storage) {}

    bool IsFirebaseReady() const override { return _isReady; }
    Task<bool> UploadPlayerDrawing(std::string drawingId, int partIndex, std::string jsonData) override;
    Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string drawingId, int partIndex,
                                                               CancelToken ct) override;
    void Init() override { _isReady = true; }
    Task<bool> WaitUntilReady(CancelToken ct) override;

private:
    bool CheckReady() const;
    // Both give nothing but empty texts when they fail.
    Task<std::string> PickName(std::string folder, CancelToken ct);
    Task<CloudStorage::Recording> Download(std::string name, CancelToken ct);

    CloudStorage* _storage;
    bool _isReady = false;
};

}  // namespace quenrel
