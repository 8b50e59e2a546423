// What a figure takes from the other side. Each side has its own streak of perfect figures.
#pragma once

#include "Game/DadiZaze/Rules/DadiZazeBalance.h"

namespace quenrel {

struct DamageResult {
    int Damage = 0;
    bool IsPerfect = false;
    int Streak = 0;  // after this hit
};

class IDamageService {
public:
    virtual ~IDamageService() = default;
    virtual void Reset() = 0;
    virtual DamageResult ApplyHit(float accuracy) = 0;
    virtual DamageResult ApplyEnemyHit(float accuracy) = 0;
};

class DadiZazeDamageService : public IDamageService {
public:
    explicit DadiZazeDamageService(const DadiZazeBalance& balance) : _balance(balance) {}

    void Reset() override { _playerStreak = _enemyStreak = 0; }
    DamageResult ApplyHit(float accuracy) override { return Hit(accuracy, _playerStreak); }
    DamageResult ApplyEnemyHit(float accuracy) override { return Hit(accuracy, _enemyStreak); }

private:
    DamageResult Hit(float accuracy, int& streak) const;

    DadiZazeBalance _balance;
    int _playerStreak = 0, _enemyStreak = 0;
};

}  // namespace quenrel
