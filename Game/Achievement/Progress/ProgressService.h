/*
 * Declares the progress service on top of small counters, each tied to one key in the preferences.
 * A counter reads its value when it is built and writes it back at each addition; the getters
 * answer from memory.
 */
#pragma once

#include "Game/Achievement/Progress/IProgressService.h"

namespace quenrel {

class IAchievementService;
enum class AchievementId;

// Every count is in the preferences before anyone hears of it, and earns its rewards at once.
class ProgressService : public IProgressService {
public:
    explicit ProgressService(IAchievementService* achievements);

    void IncrementCompletedDrawings() override;
    int GetCompletedDrawingsCount() const override { return _completedDrawings.value; }
    void AddExperience(int amount) override;
    int GetExperience() const override { return _experience.value; }
    // This counter and those for battles played and four-player wins are just stored: they raise
    // no event and evaluate no achievement.
    void IncrementPrecision95Win() override { _precision95Wins.Add(1); }
    void IncrementArtBattlePlayed() override { _artBattlePlayed.Add(1); }
    void IncrementArtBattleWin() override;
    void IncrementArtBattle4PWin() override { _artBattle4PWins.Add(1); }
    std::string GetLanguage() const override { return "en"; }
    void SetLanguage(const std::string&) override {}
    int GetArtBattlePlayed() const override { return _artBattlePlayed.value; }
    int GetArtBattleWins() const override { return _artBattleWins.value; }
    int GetArtBattle4PWin() const { return _artBattle4PWins.value; }
    int GetPrecision95Win() const { return _precision95Wins.value; }

private:
    struct Counter {
        explicit Counter(const char* key);
        void Add(int amount);
        // The pointer is kept, not the text, so it must outlive the counter, as the literals below
        // do.
        const char* key;
        int value;
    };

    IAchievementService* _achievements;
    // These are initialised before the constructor's body runs, which already evaluates three of
    // them. The keys name stored values: under a changed key the player's old count would no
    // longer be found.
    Counter _completedDrawings{"CompletedDrawings"};
    Counter _experience{"PlayerExperience"};
    Counter _artBattlePlayed{"AB_Played"};
    Counter _artBattleWins{"AB_Win"};
    Counter _artBattle4PWins{"AB_4P_Win"};  // against more than two
    Counter _precision95Wins{"AB_Prec95"};  // with an accuracy of at least 0.95
};

}  // namespace quenrel
