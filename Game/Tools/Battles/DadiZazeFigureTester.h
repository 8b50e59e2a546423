// Goes through files of recorded battles: each replays, and is deleted, moved to those that are ready, or left alone.
// None is ready that wasn't seen as players will see it.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/UI/Widgets.h"
#include "Game/Tools/Battles/OpponentReplay.h"
#include "Game/Tools/Battles/SpellBattleDisplayForTest.h"
#include "Game/Tools/Frame/PaperFrame.h"

namespace quenrel {

class DadiZazeFigureTester : public Component {
public:
    std::vector<Path> battleSaves;
    Ref<SpellBattleDisplayForTest> spellDisplay;
    Ref<OpponentReplay> opponentReplay;
    Ref<Button> deleteButton, nextButton, replayButton, skipButton, clearButton;
    Ref<PaperFrame> paper;
    Ref<Label> statusText;
    std::string readyFolder = "_DadiZaze/Test/Ready/";
    int current = 0;
    FIELDS(spellDisplay, opponentReplay, deleteButton, nextButton, replayButton, skipButton, clearButton, paper,
           statusText, readyFolder, current)

    void ShowCurrent();
    void ReplayCurrent() { ShowCurrent(); }
    // Both go on to the next one, unless they fail. No file that is ready already is overwritten.
    void DeleteCurrent();
    void MoveCurrentToReady();  // the first time, it is only shown as in a battle
    void AdvanceIndex();        // takes the present one off the list
    void ClearList();           // the files stay

    void OnCreated() override;
    void OnStarted() override { ShowCurrent(); }

private:
    bool Validate();
    void ShowAsInBattle();
    void StopDisplays();
    void Settle(const std::function<std::string(const Path&)>& deal);
    const Path& Current() const { return battleSaves[static_cast<size_t>(current)]; }
    std::string Signed(std::string_view text) const;
    void Tell(const std::string& info);

    std::string _outcome;  // of the last decision
    RoutineHandle _look;   // before the next
    bool _isSeen = false;  // as players will see it
};

}  // namespace quenrel
