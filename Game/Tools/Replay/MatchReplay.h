// An upload as children will see it in a match: the ghost's own display draws it, only faster, with short waits, and
// each stroke in a shade of its own. Then it comes alive. With brushes that weak devices replace by plain lines it is
// drawn twice, first as there.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"
#include "Game/Tools/Frame/PaperFrame.h"

namespace quenrel {

class MatchReplay : public Component {
public:
    Ref<RemoteDrawingDisplay> ghost;
    Ref<PaperFrame> paper;
    FIELDS(ghost, paper)

    Event<> OnAllShown;

    // Throws for what nobody can judge here. The path says whose part it is: ".../TeaParty/TeaParty_0/....json".
    void Play(const RemoteDrawingData& drawing, const std::string& path);
    void Stop();

    void OnDestroyed() override { DevicePerformanceManager::ClearForcedTestingProfile(); }

private:
    Routine Show(RemoteDrawingData drawing);

    AssetProvider _assetProvider{nullptr};
    LineTypeSettingsService _lineTypeSettingsService{&_assetProvider};
    FinalDrawingAnimationPlaybackService _playback;
    RoutineHandle _routine;
};

}  // namespace quenrel
