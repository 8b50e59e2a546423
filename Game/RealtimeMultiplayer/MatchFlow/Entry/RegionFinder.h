// A room exists in one region only. This keeps the player's choice of one, and finds the best when that is "Auto".
#pragma once

#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/RealtimeRegionCatalog.h"

namespace quenrel {

class ILocalizationService;
class IRealtimeMultiplayerService;

class RegionFinder {
public:
    RegionFinder(IRealtimeMultiplayerService* realtime, ILocalizationService* localization)
        : _realtime(realtime), _localization(localization) {}

    Event<const std::string&> OnPhase;  // what it is waiting for, ready to be shown
    Event<> OnRegionsChanged;           // the catalogue may have a new list

    void Reset();  // "Auto", and nothing known
    void OnRegionSelected(const std::string& region);
    // The server's own list. A choice that isn't in it becomes "Auto".
    void HandleRegionsReady(const std::vector<std::string>& regions, const std::string& current);
    const std::string& SelectedRegion() const { return _selectedRegion; }
    bool HasExplicitSelection() const { return !RealtimeRegionCatalog::IsAuto(_selectedRegion); }

    // Both end as cancelled when they don't get there, whatever the cause.
    Task<> GoToRegionForNewRoomAsync(CancelToken ct);                  // the chosen one, or the quickest right now
    Task<std::vector<std::string>> GetJoinOrderAsync(CancelToken ct);  // all regions; it goes to the first

    // Best, current, then the others; each once.
    static std::vector<std::string> BuildJoinRegionOrder(const std::vector<std::string>& regions,
                                                         const std::string& current, const std::string& best);

private:
    Task<> EnsureRegionsReadyBeforeActionAsync(bool pingAfresh, CancelToken ct);
    Task<bool> SwitchRegionAsync(std::string region, CancelToken ct);
    void ShowPhase(const char* key, const char* fallback, CancelToken ct, const std::string& region = {});

    IRealtimeMultiplayerService* _realtime;
    ILocalizationService* _localization;

    std::string _selectedRegion = RealtimeRegionCatalog::Auto;
    std::vector<std::string> _cachedRegions;
    std::string _cachedBestRegion;
};

}  // namespace quenrel
