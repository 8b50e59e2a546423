#include "Game/Tools/Battles/DadiZazeFigureTester.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"
#include "Game/Tools/Frame/MoveFile.h"
#include "Game/Tools/Frame/RestAWhile.h"
#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

namespace {

std::string Facts(const DadiZazeBattleSave& save) {
    const size_t figures = save.track ? save.track->Figures.size() : 0;
    const auto failed = save.track ? std::ranges::count(save.track->Figures, false, &SpellStroke::IsValid) : 0;
    return fmt::format("Level: {}\nResult: {}, {} to {}\nFigures: {}\nFailed: {}\nLines: {}", save.levelId,
                       save.isWin ? "won" : "not won", save.myHp, save.enemyHp, figures, failed, save.linesDrawn);
}

Rect Extent(const SpellBattleTrack& track) {
    Bounds bounds;
    for (const SpellStroke& figure : track.Figures) {
        for (const SpellStrokeLine& stroke : figure.lines) {
            for (const Vec3 point : stroke.Points) bounds.Add(point);
        }
    }
    return bounds.IsEmpty() ? Rect{} : Rect::Between(bounds.min.XY(), bounds.max.XY());
}

}  // namespace

void DadiZazeFigureTester::OnCreated() {
    if (deleteButton) deleteButton->Clicked.Subscribe(this, [this] { DeleteCurrent(); });
    if (nextButton) nextButton->Clicked.Subscribe(this, [this] { MoveCurrentToReady(); });
    if (replayButton) replayButton->Clicked.Subscribe(this, [this] { ReplayCurrent(); });
    if (skipButton) skipButton->Clicked.Subscribe(this, [this] { Settle([](const Path&) { return "Skipped"; }); });
    if (clearButton) clearButton->Clicked.Subscribe(this, [this] { ClearList(); });
    if (!opponentReplay) return;
    opponentReplay->OnAllShown.Subscribe(this, [this] {
        _isSeen = true;
        if (nextButton) nextButton->SetInteractable(true);
    });
}

void DadiZazeFigureTester::ShowCurrent() {
    if (!Validate()) return;
    StopDisplays();  // or the last battle would pass for one that can't be read
    StopRoutine(_look);
    _look = StartRoutine(RestAWhile({deleteButton, nextButton, skipButton}));
    const std::string heading =
        fmt::format("Battles left: {}\nFile: {}\n", battleSaves.size(), Current().filename().string());
    try {
        const auto save = FromJson<std::optional<DadiZazeBattleSave>>(WithoutByteOrderMark(Files::Read(Current())));
        if (!save) throw std::runtime_error("It holds no battle.");
        Tell(heading + Facts(*save));
        if (paper && save->track) paper->Show(Extent(*save->track), /*isNeon=*/true);  // dark, for white lines
        spellDisplay->StartDisplay(save->track);
    } catch (const std::runtime_error& error) {
        LogWarning(Signed("Не удалось десериализовать JSON!"));
        Tell(heading + "Can't be read: " + error.what());
    }
}

void DadiZazeFigureTester::ShowAsInBattle() {
    StopDisplays();
    if (nextButton) nextButton->SetInteractable(false);
    try {
        const auto track = ReadOpponentTrack(Files::Read(Current()));
        if (!track) throw std::runtime_error("It holds no battle.");
        opponentReplay->Play(*track);
        Tell("This is what players will see. Press Ready again when all of it was shown.");
    } catch (const std::runtime_error& error) {
        Tell(std::string("No player will see it: ") + error.what());
    }
}

void DadiZazeFigureTester::StopDisplays() {
    if (spellDisplay) spellDisplay->StopDisplay();
    if (opponentReplay) opponentReplay->Stop();
}

void DadiZazeFigureTester::DeleteCurrent() {
    Settle([](const Path& file) {
        Files::Delete(file);
        return "Deleted";
    });
}

void DadiZazeFigureTester::MoveCurrentToReady() {
    if (!Validate()) return;
    if (opponentReplay && !_isSeen) return ShowAsInBattle();
    Settle([this](const Path& file) {
        MoveFile(file, readyFolder / file.filename());
        return "Moved to " + readyFolder;
    });
}

void DadiZazeFigureTester::AdvanceIndex() {
    if (!Validate()) return;
    battleSaves.erase(battleSaves.begin() + current);
    _isSeen = false;
    StopDisplays();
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
    StopDisplays();
    Tell("The list is cleared. Its files stay.");
}

bool DadiZazeFigureTester::Validate() {
    if (battleSaves.empty() || !spellDisplay) {
        LogWarning(Signed(battleSaves.empty() ? "Список файлов пуст!" : "Не назначен SpellBattleDisplayForTest!"));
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
