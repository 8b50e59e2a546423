// What a match hands to its result screen for each ghost, which may still be drawing by then.
#pragma once

#include <memory>
#include <string>

#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"

namespace quenrel {

struct MultiplayerOpponentResult {
    int Index = 0;
    std::string Name;
    std::string PartPath;
    std::shared_ptr<RemoteDrawingData> Data;
    Ref<RemoteDrawingDisplay> Display;

    bool IsReplayCompleted() const { return !Display || Display->IsCompleted(); }
    bool HasData() const { return Data != nullptr; }
    std::string ResolvedName() const;  // never blank
    void SetData(std::shared_ptr<RemoteDrawingData> data) { Data = std::move(data); }
    void PauseReplayForAd() const;

    template <class Owner>
    using OnCompleted = void (Owner::*)(int index, std::shared_ptr<RemoteDrawingData> data);
    template <class Owner>
    void SubscribeReplayCompleted(Owner* owner, OnCompleted<Owner> handler) const {
        if (Display) Display->OnDrawingComplete.Subscribe(owner, handler);
    }
    template <class Owner>
    void UnsubscribeReplayCompleted(Owner* owner, OnCompleted<Owner> handler) const {
        if (Display) Display->OnDrawingComplete.Unsubscribe(owner, handler);
    }
};

// "Player 1" for slot 0: who has no name.
std::string NameOfSlot(int index);

}  // namespace quenrel
