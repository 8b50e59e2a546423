/*
 * Counts days in a row with a finished drawing, by local calendar days. Each completed drawing
 * leads to UpdateStreak, which saves the new count before it evaluates the achievement and tells
 * the listeners. The record lives in the preferences as JSON and is loaded on construction.
 */
#include "Game/Achievement/Progress/DailyDrawStreakService.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Progress/IProgressService.h"

namespace quenrel {

namespace {

constexpr const char* kStreakDataKey = "DailyDrawStreakData";

Ticks MidnightOf(Ticks moment) { return moment - moment % kTicksPerDay; }
Ticks Today() { return MidnightOf(WallClock::LocalNow()); }

}  // namespace

DailyDrawStreakService::DailyDrawStreakService(IProgressService* progressService, IAchievementService* achievements)
    : _progressService(progressService), _achievements(achievements) {
    // Loaded before subscribing, so that a drawing builds on the stored count and not on an empty
    // one.
    LoadData();
    _progressService->OnDrawingCompleted.Subscribe(this, &DailyDrawStreakService::UpdateStreak);
}

// The progress service must therefore still exist when this one goes.
DailyDrawStreakService::~DailyDrawStreakService() { _progressService->OnDrawingCompleted.UnsubscribeAll(this); }

bool DailyDrawStreakService::IsStreakActive() const { return MidnightOf(_streak.lastOpenDateTicks) == Today(); }

void DailyDrawStreakService::UpdateStreak() {
    // Whole days between two midnights: 0 changes nothing, 1 extends the streak, anything else,
    // also a negative number, begins at 1. A new record holds day 0, so the first drawing gives 1
    // as well.
    const Ticks days = (Today() - MidnightOf(_streak.lastOpenDateTicks)) / kTicksPerDay;
    if (days == 0) return;
    // A clock that was set back starts anew, like a day without a drawing.
    _streak.dayCount = days == 1 ? _streak.dayCount + 1 : 1;
    _streak.lastOpenDateTicks = Today();
    SaveData();
    _achievements->Evaluate(AchievementId::DrawStreak, _streak.dayCount);
    OnStreakUpdated.Raise(_streak.dayCount);
}

void DailyDrawStreakService::ResetStreak() {
    _streak = {1, Today()};
    SaveData();
    OnStreakUpdated.Raise(1);
}

void DailyDrawStreakService::LoadData() {
    // Cleared first, so that an empty or unreadable record leaves a count of 0.
    _streak = {};
    if (!Preferences::Has(kStreakDataKey)) {
        SaveData();
        return;
    }
    const std::string json = Preferences::GetText(kStreakDataKey);
    if (json.empty()) return;
    try {
        _streak = FromJson<DailyDrawStreak>(json);
    } catch (const JsonError& error) {
        LogWarning(std::string("The daily streak starts anew, its record can't be read: ") + error.what());
    }
}

void DailyDrawStreakService::SaveData() {
    Preferences::SetText(kStreakDataKey, ToJson(_streak));
    Preferences::Save();
}

}  // namespace quenrel
