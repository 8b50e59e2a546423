// Sorts drawings that lie in files: each is replayed, and then deleted or, once it has been seen to its end, moved to
// the folder of those that are ready.
#pragma once

#include "Engine/Data/Files.h"
#include "Game/Tools/Replay/ReplayScreen.h"

namespace quenrel {

class DrawingTester : public ReplayScreen {
public:
    static constexpr const char* DefaultSaveFolder = "_Tobrenvik/Test/Ready/";

    std::vector<Path> drawings;
    Ref<Button> deleteButton, nextButton, replayButton;
    std::string localSaveFolder = DefaultSaveFolder;
    FIELDS_OF_BASE(ReplayScreen, deleteButton, nextButton, replayButton, localSaveFolder)

    void OnCreated() override;
    void OnStarted() override { ShowCurrent(); }

    void ShowCurrent();
    void ReplayCurrent() { ShowCurrent(); }
    // When the file can't go, the list stays as it is. No file is ever moved over another.
    void DeleteCurrent();
    void MoveCurrentToReady();
    void AdvanceIndex();  // takes the current one off the list
    void ClearList();

private:
    bool IsValidSetup();
    void ShowNothing();
    void Tell(void (*log)(std::string_view), const std::string& text);

    size_t _currentIndex = 0;
    RoutineHandle _look;  // before deleting
};

}  // namespace quenrel
