#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

class Camera;
class DadiZazeBattleManager;
class DadiZazeCharacterController;
class DadiZazeCompleteHUD;
class DadiZazeHUD;
class DadiZazeLoadingUI;
class DadiZazeModeListMediator;
class SimpleGhostPlayer;
class SimpleLineInput;
struct SpellBattleTrack;

class IDadiZazeTemplateService {
public:
    virtual ~IDadiZazeTemplateService() = default;
    virtual std::vector<TemplateRef> LoadPrefabs(const std::string& setId) = 0;
};

class IDadiZazeUIFactory {
public:
    virtual ~IDadiZazeUIFactory() = default;
    virtual DadiZazeHUD* CreateDadiZazeHUD() = 0;
    virtual DadiZazeCompleteHUD* CreateDadiZazeCompleteHUD() = 0;
    virtual DadiZazeLoadingUI* CreateDadiZazeLoading() = 0;
    virtual DadiZazeModeListMediator* CreateDadiZazeModeListMediator() = 0;
};

// Throws when a template is missing.
class IDadiZazeFactory {
public:
    virtual ~IDadiZazeFactory() = default;
    virtual SimpleLineInput* CreateInput(Camera* camera) = 0;
    virtual SimpleGhostPlayer* CreateGhostPlayer(Node* ghostSpawnPoint) = 0;
    virtual DadiZazeBattleManager* CreateBattleManager() = 0;
    virtual DadiZazeCharacterController* CreateCharacter(Node* spawnPoint, const std::string& path) = 0;
};

struct BattleJson {
    std::string Json;
    std::string Path;
};

// The recorded battles that are played against. What fails is one log line, and false or none.
class IDadiZazeFirebaseService {
public:
    virtual ~IDadiZazeFirebaseService() = default;
    virtual bool IsReady() const = 0;
    virtual void Init() = 0;
    virtual Task<bool> SaveBattleAsync(std::string levelId, std::shared_ptr<const SpellBattleTrack> track, bool isWin,
                                       int myHp, int enemyHp, int linesDrawn) = 0;
    virtual Task<std::optional<BattleJson>> LoadRandomBattleAsync(std::string levelId) = 0;
};

}  // namespace quenrel
