#pragma once

#include "Game/DadiZaze/Rules/DadiZazeConfig.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class AdvertBreak;
class DadiZazeLoadingUI;
class IAnalyticService;
class IAssetProvider;
class IDadiZazeFirebaseService;
class IDadiZazeUIFactory;
class ILocalizationService;
class ILocalizedTextApplier;
class ISceneLoader;
class StateMachine;

// Before a battle: an advert, the scene, an opponent from the server, the countdown. What fails leads to the menu.
class DadiZazeBootstrapState : public IPayloadedState<const DadiZazeLevelConfig*> {
public:
    DadiZazeBootstrapState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IDadiZazeUIFactory* uiFactory,
                           IDadiZazeFirebaseService* battleStore, AdvertBreak* advertBreak, IAnalyticService* analytics,
                           IAssetProvider* assets, ILocalizationService* localizationService,
                           ILocalizedTextApplier* localizedTextApplier)
        : _stateMachine(stateMachine),
          _sceneLoader(sceneLoader),
          _uiFactory(uiFactory),
          _battleStore(battleStore),
          _advertBreak(advertBreak),
          _analytics(analytics),
          _assets(assets),
          _localizationService(localizationService),
          _localizedTextApplier(localizedTextApplier) {}

    void Enter(const DadiZazeLevelConfig* level) override;
    void Exit() override;

private:
    using Track = std::shared_ptr<const SpellBattleTrack>;

    Task<> Bootstrap(const DadiZazeLevelConfig* level, CancelToken left);
    Task<Track> LoadOpponent(std::string levelId, CancelToken left);  // none when there is none to be had
    Task<> Countdown(CancelToken left);
    void BeginBattle(const DadiZazeLevelConfig& level, Track opponent);
    std::vector<TemplateRef> LoadFigures(const DadiZazeLevelConfig& level) const;
    void GiveUp(const std::string& why);

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IDadiZazeUIFactory* _uiFactory;
    IDadiZazeFirebaseService* _battleStore;
    AdvertBreak* _advertBreak;
    IAnalyticService* _analytics;
    IAssetProvider* _assets;
    ILocalizationService* _localizationService;
    ILocalizedTextApplier* _localizedTextApplier;

    EnterVersion _visit;
    Ref<DadiZazeLoadingUI> _loadingUI;
};

}  // namespace quenrel
