// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"

namespace quenrel {

// Load adds nothing, so the list stays empty and each id looked up gives null.
class AbsentDadiZazeLevelDataService : public IDadiZazeLevelDataService {
public:
    void Load() override {}
    const std::vector<DadiZazeLevelConfig>& GetAllLevels() const override { return _levels; }
    const DadiZazeLevelConfig* GetLevel(DadiZazeLevelConfig::LevelId) const override { return nullptr; }

private:
    // GetAllLevels returns a reference, so the empty list has to live as long as the service.
    std::vector<DadiZazeLevelConfig> _levels;
};

// An empty list leaves a battle without hints, which ShowNextHint allows for.
class AbsentDadiZazeTemplateService : public IDadiZazeTemplateService {
public:
    std::vector<TemplateRef> LoadPrefabs(const std::string&) override { return {}; }
};

// Callers have to check for null before they use a screen from here.
class AbsentDadiZazeUIFactory : public IDadiZazeUIFactory {
public:
    DadiZazeHUD* CreateDadiZazeHUD() override { return nullptr; }
    DadiZazeCompleteHUD* CreateDadiZazeCompleteHUD() override { return nullptr; }
    DadiZazeLoadingUI* CreateDadiZazeLoading() override { return nullptr; }
    DadiZazeModeListMediator* CreateDadiZazeModeListMediator() override { return nullptr; }
};

// DadiZazeBattleManager::Construct uses the ghost player it gets without a check, so it needs a
// factory that really makes one.
class AbsentDadiZazeFactory : public IDadiZazeFactory {
public:
    SimpleLineInput* CreateInput(Camera*) override { return nullptr; }
    SimpleGhostPlayer* CreateGhostPlayer(Node*) override { return nullptr; }
    DadiZazeBattleManager* CreateBattleManager() override { return nullptr; }
    DadiZazeCharacterController* CreateCharacter(Node*, const std::string&) override { return nullptr; }
};

// Never ready, yet its tasks are already complete, so a caller that awaits them goes straight on.
class AbsentDadiZazeFirebaseService : public IDadiZazeFirebaseService {
public:
    bool IsReady() const override { return false; }
    void Init() override {}
    Task<bool> SaveBattleAsync(std::string, std::shared_ptr<const SpellBattleTrack>, bool, int, int, int) override {
        // False tells the caller that the battle was not saved.
        return FromResult(false);
    }
    Task<std::optional<BattleJson>> LoadRandomBattleAsync(std::string) override {
        // The empty optional means that there is no battle to replay.
        return FromResult(std::optional<BattleJson>());
    }
};

}  // namespace quenrel
