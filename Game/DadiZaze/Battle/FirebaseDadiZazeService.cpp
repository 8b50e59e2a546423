#include "Game/DadiZaze/Battle/FirebaseDadiZazeService.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/Social/Cloud/CloudStorage.h"

namespace quenrel {

namespace {

// The player waits for the result meanwhile, but not twice for the same server. A slow upload still goes on by itself.
constexpr double kUploadPatience = 5;

// With four decimals, like every number in the document.
std::string Timestamp(Ticks utc) {
    const Date date = Date::From(utc);
    const TimeOfDay time = TimeOfDay::From(utc);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:04}Z", date.year, date.month, date.day, time.hour,
                       time.minute, time.second, time.fraction / 1000);
}

}  // namespace

bool FirebaseDadiZazeService::CheckReady() const {
    if (!_isReady) LogError("[Firebase] Not initialised");
    return _isReady;
}

Task<bool> FirebaseDadiZazeService::SaveBattleAsync(std::string levelId, std::shared_ptr<const SpellBattleTrack> track,
                                                    bool isWin, int myHp, int enemyHp, int linesDrawn) {
    if (!CheckReady()) co_return false;
    std::string json = JsonConvertor::SerializeEngineObject(
        DadiZazeBattleSave{levelId, isWin, myHp, enemyHp, linesDrawn, Timestamp(WallClock::UtcNow()), track});
    if (json.size() > CloudStorage::LargestObject) {
        LogWarning("[Firebase] Battle JSON > 1 MB, skip upload");
        co_return false;
    }
    const std::string name = "player_battles/" + levelId + "/battle_" + NewGuid(false) + ".json";
    const CancelSource patience;
    patience.CancelAfter(_storage->IsServerAway() ? 0 : kUploadPatience);
    try {
        co_return co_await OrCancelled(UploadAsync(name, std::move(json)), patience.Token());
    } catch (const Cancelled&) {
        LogError("[Firebase] SaveBattle error: no answer in time");
    }
    co_return false;
}

// Tells of its failure itself, since nobody may wait for it any more.
Task<bool> FirebaseDadiZazeService::UploadAsync(std::string name, std::string json) {
    try {
        co_await _storage->UploadAsync(std::move(name), std::move(json));
        co_return true;
    } catch (const std::exception& error) {
        LogError(std::string("[Firebase] SaveBattle error: ") + error.what());
    }
    co_return false;
}

Task<std::optional<BattleJson>> FirebaseDadiZazeService::LoadRandomBattleAsync(std::string levelId) {
    if (!CheckReady()) co_return std::nullopt;
    _storage->BeginMatch();
    try {
        const CloudStorage::Page page = co_await _storage->ListAsync("dadi_zaze_battles/" + levelId + "/", "", {});
        if (page.names.empty()) co_return std::nullopt;
        const std::string& name =
            page.names[static_cast<size_t>(Random::Range(0, static_cast<int>(page.names.size())))];
        if (name.empty()) co_return std::nullopt;
        CloudStorage::Recording battle = co_await _storage->DownloadAsync(name, {});
        if (!battle.json.empty()) co_return BattleJson{std::move(battle.json), EscapeUrlPart(battle.name)};
    } catch (const std::exception& error) {
        LogError(std::string("[Firebase] LoadRandomBattle error: ") + error.what());
    }
    co_return std::nullopt;
}

}  // namespace quenrel
