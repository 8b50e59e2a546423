// A recorded battle as players will see it: the battle's own opponent draws it once, only faster and with short waits.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/DadiZaze/Battle/DadiZazeFactory.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Tools/Frame/PaperFrame.h"

namespace quenrel {

class OpponentReplay : public Component {
public:
    Ref<PaperFrame> paper;
    FIELDS(paper)

    Event<> OnAllShown;  // it goes on in another order, as in a long battle

    void Play(const SpellBattleTrack& battle);
    void Stop();

private:
    AssetProvider _assets{nullptr};
    DadiZazeFactory _factory{&_assets};
    Ref<Node> _stage;
};

}  // namespace quenrel
