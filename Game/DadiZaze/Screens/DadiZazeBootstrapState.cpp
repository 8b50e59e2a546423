#include "Game/DadiZaze/Screens/DadiZazeBootstrapState.h"

#include "Engine/Base/Time.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/DadiZaze/Hud/DadiZazeLoadingUI.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"
#include "Game/DadiZaze/Screens/DadiZazeLoopState.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

namespace {

constexpr double kLongestAdvert = 80;
constexpr double kWaitForStore = 5;  // it starts some seconds after the game
constexpr float kErrorShown = 2;
const std::string kTag = "[DadiZazeBootstrapState] ";

}  // namespace

void DadiZazeBootstrapState::Enter(const DadiZazeLevelConfig* level) {
    const CancelToken left = _visit.Enter();
    if (!level) return GiveUp("LevelConfig is null");
    RunSafe(Bootstrap(level, left), kTag + "Starting " + level->Id());
}

void DadiZazeBootstrapState::Exit() {
    _visit.Exit();
    if (_loadingUI) _loadingUI->Hide();
}

Task<> DadiZazeBootstrapState::Bootstrap(const DadiZazeLevelConfig* level, CancelToken left) {
    co_await NextFrame{};  // the tap is seen before an advert covers it
    co_await _advertBreak->ShowAsync(InterstitialSlot::Start, left, kLongestAdvert);
    co_await _advertBreak->WaitForPlayerAsync(left);
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::DadiZaze);
    } catch (const std::exception& error) {
        left.ThrowIfCancelled();
        co_return GiveUp(std::string("Scene load failed: ") + error.what());
    }
    left.ThrowIfCancelled();

    _loadingUI = _uiFactory->CreateDadiZazeLoading();
    if (!_loadingUI) co_return GiveUp("Failed to create DadiZazeLoadingUI");
    _loadingUI->Construct(_localizationService, _localizedTextApplier);
    _loadingUI->StartLoadingAnimation();

    const Track opponent = co_await LoadOpponent(level->Id(), left);
    left.ThrowIfCancelled();
    if (!opponent) {
        _loadingUI->ShowLoadingError();
        co_await Seconds{kErrorShown};
        left.ThrowIfCancelled();
        co_return _stateMachine->Enter<MainMenuState>();
    }
    co_await Countdown(left);
    left.ThrowIfCancelled();
    BeginBattle(*level, opponent);
}

Task<DadiZazeBootstrapState::Track> DadiZazeBootstrapState::LoadOpponent(std::string levelId, CancelToken left) {
    for (const double until = Time::RealNow() + kWaitForStore; !_battleStore->IsReady(); co_await NextFrame{}) {
        if (left.IsCancelled() || Time::RealNow() >= until) co_return nullptr;
    }
    const std::optional<BattleJson> battle = co_await _battleStore->LoadRandomBattleAsync(levelId);
    try {
        if (battle) co_return ReadOpponentTrack(battle->Json);
    } catch (const JsonError& error) {
        LogError(kTag + "deserialize error: " + error.what());
    }
    co_return nullptr;
}

Task<> DadiZazeBootstrapState::Countdown(CancelToken left) {
    const CompletionSource<> finished;
    _loadingUI->OnCountdownComplete.Subscribe(this, [finished] { finished.TrySetResult(); });
    _loadingUI->StartCountdown();
    co_await OrCancelled(finished.GetTask(), left);
}

void DadiZazeBootstrapState::BeginBattle(const DadiZazeLevelConfig& level, Track opponent) {
    const auto balance = _assets->LoadAsset<DadiZazeBalance>("DadiZaze/Balance/DadiZazeBalance");
    if (!balance) return GiveUp("Balance is null");
    _analytics->DadiZazeStarted(level.Id());
    _stateMachine->Enter<DadiZazeLoopState>(DadiZazeConfig{std::move(opponent), &level, LoadFigures(level), *balance});
}

std::vector<TemplateRef> DadiZazeBootstrapState::LoadFigures(const DadiZazeLevelConfig& level) const {
    std::vector<TemplateRef> figures;
    for (const std::string& path : level.templatePaths) {
        const TemplateRef figure = _assets->LoadAsset<Template>(path);
        if (figure && figure->Has<SplineStepHost>()) figures.push_back(figure);
    }
    return figures;
}

void DadiZazeBootstrapState::GiveUp(const std::string& why) {
    LogError(kTag + why);
    _stateMachine->Enter<MainMenuState>();
}

}  // namespace quenrel
