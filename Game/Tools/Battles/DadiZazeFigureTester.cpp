#include "Game/Tools/Battles/DadiZazeFigureTester.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/Social/Cloud/CloudStorage.h"
#include "Game/Tools/Frame/MoveFile.h"
#include "Game/Tools/Frame/RestAWhile.h"

namespace quenrel {

namespace {

// What is left on the sheet of a figure has gone by then.
constexpr float kLongestWait = 1.5f;

std::string Facts(const DadiZazeBattleSave& save) {
    const std::vector<SpellStroke>& figures = save.track->Figures;
    const auto failed = std::ranges::count(figures, false, &SpellStroke::IsValid);
    return fmt::format("Level: {}\nResult: {}, {} to {}\nFigures: {}\nFailed: {}\nLines: {}", save.levelId,
                       save.isWin ? "won" : "not won", save.myHp, save.enemyHp, figures.size(), failed,
                       save.linesDrawn);
}

}  // namespace

void DadiZazeFigureTester::OnCreated() {
    if (deleteButton) deleteButton->Clicked.Subscribe(this, [this] { DeleteCurrent(); });
    if (nextButton) nextButton->Clicked.Subscribe(this, [this] { MoveCurrentToReady(); });
    if (replayButton) replayButton->Clicked.Subscribe(this, [this] { ReplayCurrent(); });
    if (skipButton) skipButton->Clicked.Subscribe(this, [this] { Settle([](const Path&) { return "Skipped"; }); });
    if (clearButton) clearButton->Clicked.Subscribe(this, [this] { ClearList(); });
}

void DadiZazeFigureTester::ShowCurrent() {
    StopBattle();
    if (!Validate()) return;
    const std::string heading =
        fmt::format("Battles left: {}\nFile: {}\n", battleSaves.size(), Current().filename().string());
    _save = {};
    try {
        _save = ReadOpponent(Files::Read(Current()));
        if (!_save.track) throw std::runtime_error("It holds no battle.");
        Tell(heading + Facts(_save));
    } catch (const std::runtime_error& error) {
        LogWarning(Signed("Не удалось десериализовать JSON!"));
        Tell(heading + "Can't be read: " + error.what());
    }
    _look = StartRoutine(Look());
}

// What no player will see can't be ready either.
Routine DadiZazeFigureTester::Look() {
    if (nextButton) nextButton->SetInteractable(false);
    if (!_save.track) co_return co_await RestAWhile({deleteButton, skipButton});

    _levels.Load();
    const DadiZazeLevelConfig* known = _levels.GetLevel(_save.levelId);
    const DadiZazeLevelConfig level = known ? *known : DadiZazeLevelConfig();
    const DadiZazeBattleManager& stage = *_factory.CreateBattleManager();
    _stage = stage.GetNode();
    SimpleGhostPlayer& ghost = *_factory.CreateGhostPlayer(stage.ghostSpawnPoint.Get());
    auto* opponent = _factory.CreateCharacter(stage.enemySpawnPoint.Get(), level.enemyPrefabPath);
    auto* player = _factory.CreateCharacter(stage.playerSpawnPoint.Get(), level.playerPrefabPath);
    const auto corner = [&](Vec2 at) { return ghost.GetNode().WorldPoint(at).XY(); };
    if (paper) paper->Show(Rect::Between(corner(-kOpponentReach), corner(kOpponentReach)));

    co_await RestAWhile({deleteButton, skipButton});
    // Until the battle is over, so that what is quick shows as often as a player will see it, and at least until the
    // first one comes again, perhaps beside what is left of the last.
    const size_t figures = _save.track->Figures.size();
    _figuresLeft = figures > 0 ? figures + 1 : 0;
    _secondsLeft = figures > 0 ? _assets.LoadAsset<DadiZazeBalance>("DadiZaze/Balance/DadiZazeBalance")->roundTime : 0;
    ghost.longestWait = kLongestWait;
    ghost.FigureDrawn.Subscribe(this, &DadiZazeFigureTester::OnFigureDrawn);
    ghost.Play(_save.track, opponent, player, [](const SpellStroke&) {});
    while (_figuresLeft > 0 || _secondsLeft > 0) {
        co_await NextFrame{};
        if (!AppState::IsPaused()) _secondsLeft -= Time::Delta();
    }
    if (nextButton) nextButton->SetInteractable(true);
}

void DadiZazeFigureTester::OnFigureDrawn(const SpellStroke& figure) {
    if (_figuresLeft > 0) --_figuresLeft;
    _secondsLeft -= std::max(figure.lines.front().PauseBeforeMs / 1000 - kLongestWait, 0.0f);
}

void DadiZazeFigureTester::StopBattle() {
    StopRoutine(_look);
    if (_stage) _stage->Destroy();
}

void DadiZazeFigureTester::DeleteCurrent() {
    Settle([](const Path& file) {
        Files::Delete(file);
        return "Deleted";
    });
}

void DadiZazeFigureTester::MoveCurrentToReady() {
    Settle([this](const Path& file) {
        // As it was shown: an older game might take more of the original.
        const std::string shown = JsonConvertor::SerializeEngineObject(_save);
        if (shown.size() > CloudStorage::LargestObject) throw std::runtime_error("No game loads a file of this size.");
        if (!Files::Exists(file)) throw std::runtime_error("It was deleted meanwhile.");
        Files::WriteAtomically(file, shown);
        MoveFile(file, readyFolder / file.filename());
        return "Moved to " + readyFolder;
    });
}

void DadiZazeFigureTester::AdvanceIndex() {
    if (!Validate()) return;
    battleSaves.erase(battleSaves.begin() + current);
    StopBattle();
    if (battleSaves.empty()) {
        LogInfo(Signed("Файлы закончились."));
        return Tell("No battles left.");
    }
    current %= static_cast<int>(battleSaves.size());
    ShowCurrent();
}

void DadiZazeFigureTester::ClearList() {
    battleSaves.clear();
    current = 0;
    StopBattle();
    Tell("The list is cleared. Its files stay.");
}

bool DadiZazeFigureTester::Validate() {
    if (battleSaves.empty()) {
        LogWarning(Signed("Список файлов пуст!"));
        return false;
    }
    current = std::clamp(current, 0, static_cast<int>(battleSaves.size()) - 1);
    return true;
}

// `deal` does something with the present file, and says what.
void DadiZazeFigureTester::Settle(const std::function<std::string(const Path&)>& deal) {
    if (!Validate()) return;
    try {
        _outcome = fmt::format("{}: {}", Current().filename().string(), deal(Current()));
        LogInfo(Signed(_outcome));
        AdvanceIndex();
    } catch (const std::runtime_error& error) {
        _outcome = error.what();
        LogError(Signed(_outcome));
        ShowCurrent();
    }
}

std::string DadiZazeFigureTester::Signed(std::string_view text) const {
    return fmt::format("[{}] {}", GetNode().Name(), text);
}

void DadiZazeFigureTester::Tell(const std::string& info) {
    if (statusText) statusText->SetText(_outcome.empty() ? info : info + "\n\n" + _outcome);
}

}  // namespace quenrel
