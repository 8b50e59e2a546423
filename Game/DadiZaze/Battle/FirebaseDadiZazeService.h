// Battles go up to player_battles/<level>/, and opponents come from dadi_zaze_battles/<level>/. Whoever runs the server
// moves them from the one to the other.
#pragma once

#include "Game/DadiZaze/Battle/IDadiZazeServices.h"

namespace quenrel {

class CloudStorage;

class FirebaseDadiZazeService : public IDadiZazeFirebaseService {
public:
    explicit FirebaseDadiZazeService(CloudStorage* storage) : _storage(storage) {}

    bool IsReady() const override { return _isReady; }
    void Init() override { _isReady = true; }
    Task<bool> SaveBattleAsync(std::string levelId, std::shared_ptr<const SpellBattleTrack> track, bool isWin, int myHp,
                               int enemyHp, int linesDrawn) override;
    Task<std::optional<BattleJson>> LoadRandomBattleAsync(std::string levelId) override;

private:
    bool CheckReady() const;
    Task<bool> UploadAsync(std::string name, std::string json);

    CloudStorage* _storage;
    bool _isReady = false;
};

}  // namespace quenrel
