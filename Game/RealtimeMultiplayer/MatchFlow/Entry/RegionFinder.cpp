/*
 * Finds the region in which to create a room, and the order of regions in which to look for one.
 * An explicit choice is tried first for a new room; otherwise the service's region list, connected
 * region and best region are gathered, the caches updated, and the connection moved if needed. A
 * join takes the same path without a fresh ping. Each phase is announced through OnPhase, and
 * failure leaves as a Cancelled exception.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RegionFinder.h"

#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;
using Catalog = RealtimeRegionCatalog;
using Codes = std::vector<std::string>;

// Throwing Cancelled lets callers treat a failed search like one that was given up; the cause is
// kept in the log alone.
[[noreturn]] void GiveUp(const std::string& why) {
    LogWarning("[RegionFinder] " + why);
    throw Cancelled();
}

}  // namespace

void RegionFinder::Reset() {
    _selectedRegion = Catalog::Auto;
    _cachedRegions.clear();
    _cachedBestRegion.clear();
}

void RegionFinder::OnRegionSelected(const std::string& region) {
    _selectedRegion = Catalog::IsAuto(region) ? Catalog::Auto : Catalog::Normalize(region);
}

void RegionFinder::HandleRegionsReady(const Codes& regions, const std::string&) {
    Catalog::SaveCachedRegions(regions);
    _cachedRegions = regions;
    // It was chosen from another list: that of the start, or of another server.
    if (std::ranges::count(Catalog::Cleaned(regions), _selectedRegion) == 0) _selectedRegion = Catalog::Auto;
    OnRegionsChanged.Raise();
}

Task<> RegionFinder::GoToRegionForNewRoomAsync(CancelToken ct) {
    if (HasExplicitSelection()) {
        if (co_await SwitchRegionAsync(_selectedRegion, ct)) co_return;
        // The choice is looked at again because HandleRegionsReady may have turned it into "Auto"
        // during the switch. Then the search for the best region takes over instead of failing.
        if (HasExplicitSelection()) GiveUp("Failed to switch to region '" + _selectedRegion + "'.");
    }
    co_await EnsureRegionsReadyBeforeActionAsync(true, ct);
}

Task<Codes> RegionFinder::GetJoinOrderAsync(CancelToken ct) {
    co_await EnsureRegionsReadyBeforeActionAsync(false, ct);
    co_return BuildJoinRegionOrder(_cachedRegions, _realtime->CurrentRegionShort(), _cachedBestRegion);
}

// Best and current go in even if the list lacks them: with best "jp", current "kr" and the list
// eu, us, jp, the order is jp, kr, eu, us.
Codes RegionFinder::BuildJoinRegionOrder(const Codes& regions, const std::string& current, const std::string& best) {
    return Catalog::Cleaned({best, current}, regions);
}

// The service's waits give nothing when their time is up, so each step makes do with what the others have found.
Task<> RegionFinder::EnsureRegionsReadyBeforeActionAsync(bool pingAfresh, CancelToken ct) {
    ShowPhase(Keys::StatusConnecting, "Connecting…", ct);
    ShowPhase(Keys::StatusGettingRegions, "Getting region list…", ct);
    Codes regions = Catalog::Cleaned(co_await _realtime->WaitForRegionsAsync(8, ct));
    const std::string connected = Catalog::Normalize(co_await _realtime->WaitForConnectedRegionAsync(10, ct));
    std::string best;
    if (pingAfresh) {
        ShowPhase(Keys::StatusFindingBestRegion, "Finding best region…", ct);
        best = Catalog::Normalize(co_await _realtime->PingFreshBestRegionAsync(8, ct));
    }
    if (best.empty()) best = Catalog::Normalize(co_await _realtime->WaitForBestRegionAsync(2, ct));
    ct.ThrowIfCancelled();

    Catalog::SaveCachedRegions(regions);
    // This makeshift list is built after the save above, so it isn't stored as if the server had
    // sent it.
    if (regions.empty()) regions = Catalog::Cleaned(_cachedRegions, {connected, best});
    if (regions.empty()) GiveUp("No regions received.");
    _cachedRegions = regions;
    // The list isn't empty here, so front() is valid. With no best and "us" connected it gives
    // "us"; with neither, the first of the list.
    const std::string desired = Catalog::Cleaned({best, connected}, regions).front();
    // If no best was found this time, an earlier one is kept rather than replaced by a fallback.
    if (!best.empty() || _cachedBestRegion.empty()) _cachedBestRegion = desired;
    OnRegionsChanged.Raise();

    const std::string current = Catalog::Normalize(co_await _realtime->WaitForConnectedRegionAsync(3, ct));
    if ((current.empty() ? connected : current) == desired) co_return;
    if (!co_await SwitchRegionAsync(desired, ct)) GiveUp("Failed to switch to region '" + desired + "'.");
    co_await _realtime->WaitForConnectedRegionAsync(5, ct);
}

// The region is taken by value because the task outlasts the call: _selectedRegion may change
// while it waits.
Task<bool> RegionFinder::SwitchRegionAsync(std::string region, CancelToken ct) {
    ShowPhase(Keys::StatusConnectingRegion, "Connecting to {region}…", ct, region);
    co_return co_await _realtime->SwitchRegionAsync(region, ct);
}

// A search that was given up must not make the screen busy again.
void RegionFinder::ShowPhase(const char* key, const char* fallback, CancelToken ct, const std::string& region) {
    ct.ThrowIfCancelled();
    OnPhase.Raise(_localization->Format(key, fallback, {{"region", ToUpperInvariant(region)}}));
}

}  // namespace quenrel
