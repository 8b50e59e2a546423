// Goes through files of recorded battles. The battle's own opponent plays each as a player will see it; then it is
// deleted, moved to those that are ready, or left alone.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/UI/Widgets.h"
#include "Game/DadiZaze/Battle/DadiZazeFactory.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelDataService.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Tools/Frame/PaperFrame.h"

namespace quenrel {

class DadiZazeFigureTester : public Component {
public:
    std::vector<Path> battleSaves;
    Ref<Button> deleteButton, nextButton, replayButton, skipButton, clearButton;
    Ref<PaperFrame> paper;
    Ref<Label> statusText;
    std::string readyFolder = "_DadiZaze/Test/Ready/";
    int current = 0;
    FIELDS(deleteButton, nextButton, replayButton, skipButton, clearButton, paper, statusText, readyFolder, current)

    void ShowCurrent();
    void ReplayCurrent() { ShowCurrent(); }
    // Both go on to the next one, unless they fail. No file that is ready already is overwritten.
    void DeleteCurrent();
    void MoveCurrentToReady();
    void AdvanceIndex();  // takes the present one off the list
    void ClearList();     // the files stay

    void OnCreated() override;
    void OnStarted() override { ShowCurrent(); }
    void OnDestroyed() override { StopBattle(); }

private:
    bool Validate();
    void Settle(const std::function<std::string(const Path&)>& deal);
    Routine Look();
    void StopBattle();
    void OnFigureDrawn(const SpellStroke& figure);
    const Path& Current() const { return battleSaves[static_cast<size_t>(current)]; }
    std::string Signed(std::string_view text) const;
    void Tell(const std::string& info);

    AssetProvider _assets{nullptr};
    DadiZazeFactory _factory{&_assets};
    DadiZazeLevelDataService _levels{&_assets};

    std::string _outcome;      // of the last decision
    DadiZazeBattleSave _save;  // the present battle
    RoutineHandle _look;
    Ref<Node> _stage;
    // Until all was shown that a player will see.
    size_t _figuresLeft = 0;
    float _secondsLeft = 0;
};

}  // namespace quenrel
