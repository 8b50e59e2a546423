#pragma once

#include <string>

#include "Engine/Base/Event.h"

namespace quenrel {

// What the player has done so far.
class IProgressService {
public:
    virtual ~IProgressService() = default;
    Event<int> OnExperienceChanged;  // with the new total
    Event<> OnDrawingCompleted;

    virtual void IncrementCompletedDrawings() = 0;
    virtual int GetCompletedDrawingsCount() const = 0;
    virtual void AddExperience(int amount) = 0;
    virtual int GetExperience() const = 0;
    virtual void IncrementPrecision95Win() = 0;
    virtual void IncrementArtBattlePlayed() = 0;
    virtual void IncrementArtBattleWin() = 0;
    virtual void IncrementArtBattle4PWin() = 0;
    // Always "en", whatever is set: the player's language is that of ILocalizationService.
    virtual std::string GetLanguage() const = 0;
    virtual void SetLanguage(const std::string& language) = 0;
    virtual int GetArtBattlePlayed() const = 0;
    virtual int GetArtBattleWins() const = 0;
};

}  // namespace quenrel
