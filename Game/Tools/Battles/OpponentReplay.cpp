#include "Game/Tools/Battles/OpponentReplay.h"

#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"
#include "Game/DadiZaze/Rules/OpponentTrack.h"
#include "Game/Tools/Frame/LookPace.h"

namespace quenrel {

void OpponentReplay::Play(const SpellBattleTrack& battle) {
    Stop();
    const auto track = std::make_shared<SpellBattleTrack>(battle);
    for (SpellStroke& figure : track->Figures) {
        for (SpellStrokeLine& stroke : figure.lines) {
            stroke.DurationSec /= kLookSpeed;
            stroke.PauseBeforeMs = 1000 * LookPause(stroke.PauseBeforeMs / 1000);
        }
    }
    // When the paint of this last dot arrives, all was shown.
    track->Figures.push_back({.IsValid = true, .lines = {{.Points = {{}}}}});

    const DadiZazeBattleManager& stage = *_factory.CreateBattleManager();
    _stage = stage.GetNode();
    SimpleGhostPlayer& ghost = *_factory.CreateGhostPlayer(stage.ghostSpawnPoint.Get());
    const auto corner = [&](Vec2 at) { return ghost.GetNode().WorldPoint(at).XY(); };
    if (paper) paper->Show(Rect::Between(corner(-kOpponentReach), corner(kOpponentReach)));
    // Both players are one here, who stands beside the picture and covers nothing.
    DadiZazeCharacterController* player =
        _factory.CreateCharacter(stage.playerSpawnPoint.Get(), DadiZazeLevelConfig().playerPrefabPath);
    ghost.Play(track, player, player, [this, shown = _stage, last = &track->Figures.back()](const SpellStroke& figure) {
        if (shown && &figure == last) OnAllShown.Raise();
    });
}

void OpponentReplay::Stop() {
    if (_stage) _stage->Destroy();
}

}  // namespace quenrel
