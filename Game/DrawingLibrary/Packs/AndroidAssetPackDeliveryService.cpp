/*
 * Tells whether the pack of a drawing is on the device and fetches it on request. Both public
 * calls settle the simple cases first (cancelled, no pack needed, no pack name) and then ask the
 * store for the pack's state again and again. GetStatusAsync only looks. EnsureAvailableAsync also
 * starts downloads, asks about mobile data and records what it learns in the local status cache.
 * Exceptions, cancellation among them, end in the public calls as Unavailable or false.
 */
#include "Game/DrawingLibrary/Packs/AndroidAssetPackDeliveryService.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Packs/AssetPackLocalStatusCache.h"

namespace quenrel {

namespace {

constexpr double kStatePollIntervalSeconds = 0.25;
// Six looks have five waits between them, so patience ends after 5 x 0.25 = 1.25 seconds, plus the
// time the store takes to answer.
constexpr int kUnknownStatusRetryCount = 6;
const std::string kTag = "[AndroidAssetPackDeliveryService] ";

// Asked only after RequiresAssetPackDelivery, so that content which needs no pack may have an
// empty name without an error in the log.
bool HasPackName(const DrawingContentRef& content) {
    if (!IsBlank(content.AssetPackName)) return true;
    LogError(kTag + "AssetPackName is empty for drawingId='" + content.DrawingId + "', groupId='" + content.GroupId +
             "'.");
    return false;
}

AssetPackAvailabilityStatus MapStatus(AssetPackStatus status) {
    switch (status) {
        case AssetPackStatus::Unknown:
        case AssetPackStatus::NotInstalled:
            return AssetPackAvailabilityStatus::NotDownloaded;
        case AssetPackStatus::Pending:
        case AssetPackStatus::Downloading:
        case AssetPackStatus::Transferring:
            return AssetPackAvailabilityStatus::Downloading;
        case AssetPackStatus::Completed:
            return AssetPackAvailabilityStatus::Available;
        case AssetPackStatus::WaitingForWifi:
        case AssetPackStatus::RequiresUserConfirmation:
            return AssetPackAvailabilityStatus::RequiresUserAction;
        // Failed and Canceled end up here.
        default:
            return AssetPackAvailabilityStatus::Unavailable;
    }
}

}  // namespace

// The content is taken by value because the coroutine goes on after the caller's statement has
// ended, and a reference could dangle by then.
Task<AssetPackAvailabilityStatus> AndroidAssetPackDeliveryService::GetStatusAsync(DrawingContentRef contentRef,
                                                                                  CancelToken ct) {
    if (ct.IsCancelled()) co_return AssetPackAvailabilityStatus::Unavailable;
    if (!contentRef.RequiresAssetPackDelivery()) co_return AssetPackAvailabilityStatus::NotRequired;
    if (!HasPackName(contentRef)) co_return AssetPackAvailabilityStatus::Unavailable;
    try {
        // Awaited inside the try, so that a failure is caught here. Returning the task itself
        // would pass it on to the caller.
        co_return co_await WaitForStatusAsync(contentRef.AssetPackName, ct);
    } catch (const std::exception&) {  // logged where it happened
        co_return AssetPackAvailabilityStatus::Unavailable;
    }
}

Task<bool> AndroidAssetPackDeliveryService::EnsureAvailableAsync(DrawingContentRef contentRef, CancelToken ct) {
    if (ct.IsCancelled()) co_return false;
    if (!contentRef.RequiresAssetPackDelivery()) co_return true;
    if (!HasPackName(contentRef)) co_return false;
    const std::string pack = contentRef.AssetPackName;
    // Registered before the first wait, and in force until this coroutine ends: cancelling on the
    // way stops the store's download, while cancelling after the end does nothing. It holds this,
    // so the service must outlive the deliveries it has under way.
    const CancelRegistration cancel = ct.OnCancel([this, pack] { _store->CancelDownload(pack); });
    try {
        co_return co_await DeliverAsync(pack, ct);
    } catch (const std::exception&) {
        co_return false;
    }
}

// None when the store has no word on the pack.
Task<std::optional<AssetPackState>> AndroidAssetPackDeliveryService::GetStateAsync(std::string pack, CancelToken ct) {
    try {
        const std::vector<AssetPackState> states = co_await OrCancelled(_store->GetStates(pack), ct);
        for (const AssetPackState& state : states) {
            if (state.name == pack) co_return state;
        }
        if (states.empty()) co_return std::nullopt;
        // No state bears the pack's name, so the first one is taken as the answer.
        co_return states.front();
    } catch (const Cancelled&) {
        // Passed on without a log entry: a player who leaves is no error.
        throw;
    } catch (const std::exception& error) {
        LogError(kTag + "GetAssetPackStateAsync failed for pack '" + pack + "': " + error.what());
        throw;
    }
}

// Gives the store a moment to make up its mind; never starts a download.
Task<AssetPackAvailabilityStatus> AndroidAssetPackDeliveryService::WaitForStatusAsync(std::string pack,
                                                                                      CancelToken ct) {
    for (int attempt = 1;; ++attempt) {
        const std::optional<AssetPackState> state = co_await GetStateAsync(pack, ct);
        if (state && state->status != AssetPackStatus::Unknown) co_return MapStatus(state->status);
        if (attempt == kUnknownStatusRetryCount) {
            const std::string attempts = " after " + std::to_string(attempt) + " attempts.";
            // The last look decides. With no state at all the pack counts as Unavailable; with one
            // that is still Unknown it counts as NotDownloaded, so it can still be offered for
            // download.
            if (!state) {
                LogWarning(kTag + "No state returned for asset pack '" + pack + "'" + attempts);
                co_return AssetPackAvailabilityStatus::Unavailable;
            }
            LogWarning(kTag + "Asset pack '" + pack + "' is still Unknown" + attempts +
                       " Treating as not downloaded for UI.");
            co_return AssetPackAvailabilityStatus::NotDownloaded;
        }
        co_await Delay(kStatePollIntervalSeconds, ct);
    }
}

Task<bool> AndroidAssetPackDeliveryService::DeliverAsync(std::string pack, CancelToken ct) {
    Task<> download;  // none until this call has asked for one
    int unknownCount = 0;
    // The wait stands in the loop's header, so that both continue and a break out of the switch
    // pass through it. Only co_return or an exception ends the loop.
    for (;; co_await Delay(kStatePollIntervalSeconds, ct)) {
        const std::optional<AssetPackState> state = co_await GetStateAsync(pack, ct);
        if (!state) {
            // Shares its counter with Unknown below: three looks without a state and three Unknown
            // ones in a row make six. Any other status sets it back to 0.
            if (++unknownCount < kUnknownStatusRetryCount) continue;
            LogError(kTag + "No state returned for asset pack '" + pack + "' after " + std::to_string(unknownCount) +
                     " attempts.");
            co_return false;
        }
        if (state->status != AssetPackStatus::Unknown) unknownCount = 0;
        switch (state->status) {
            case AssetPackStatus::Completed:
                AssetPackLocalStatusCache::MarkAvailable(pack);
                co_return true;

            case AssetPackStatus::Pending:
            case AssetPackStatus::Downloading:
            case AssetPackStatus::Transferring:
                // No limit here: a download may run for as long as the store reports progress,
                // until the caller cancels.
                break;

            case AssetPackStatus::Unknown:
                // Five Unknown looks are waited out and the sixth starts a download, as some packs
                // get a status only once they are asked for. If this call has already asked, it
                // just logs a warning and counts from 0 again.
                if (++unknownCount < kUnknownStatusRetryCount) break;
                if (download) {
                    LogWarning(kTag + "Asset pack '" + pack +
                               "' is still Unknown after download request. Continuing to poll.");
                } else {
                    LogWarning(kTag + "Asset pack '" + pack + "' stayed Unknown for " + std::to_string(unknownCount) +
                               " attempts. Trying to start download anyway.");
                    if (!StartDownload(pack, download)) co_return false;
                }
                unknownCount = 0;
                break;

            case AssetPackStatus::NotInstalled:
                // The store's word overrides what the cache may still hold from earlier.
                AssetPackLocalStatusCache::MarkUnavailable(pack);
                if (!StartDownload(pack, download)) co_return false;
                break;

            case AssetPackStatus::Failed:
            case AssetPackStatus::Canceled:
                // A failure seen before this call has asked for anything is left over from an
                // earlier attempt and gets a new try. Failed, Downloading, Completed thus succeeds
                // with one download, while NotInstalled, Downloading, Failed gives up.
                if (download) {  // one attempt is enough
                    LogError(kTag + "Asset pack '" + pack + "' ended with status " + NameOf(state->status) +
                             ". Error=" + state->error);
                    co_return false;
                }
                if (!StartDownload(pack, download)) co_return false;
                break;

            case AssetPackStatus::WaitingForWifi:
            case AssetPackStatus::RequiresUserConfirmation:
                if (!co_await AskForMobileDataAsync(pack, ct)) {
                    LogWarning(kTag + "User did not grant confirmation for asset pack '" + pack + "'.");
                    co_return false;
                }
                if (!StartDownload(pack, download)) co_return false;
                break;

            default:
                LogError(kTag + "Unexpected status '" + NameOf(state->status) + "' for asset pack '" + pack +
                         "'. Error=" + state->error);
                co_return false;
        }
    }
}

Task<bool> AndroidAssetPackDeliveryService::AskForMobileDataAsync(std::string pack, CancelToken ct) {
    try {
        co_return co_await OrCancelled(_store->AskForMobileData(), ct);
    } catch (const Cancelled&) {
        throw;
    } catch (const std::exception& error) {
        LogError(kTag + "RequestToUseMobileDataAsync failed for pack '" + pack + "': " + error.what());
        // A question that can't be put counts as a refusal. Cancellation is passed on instead.
        co_return false;
    }
}

bool AndroidAssetPackDeliveryService::StartDownload(const std::string& pack, Task<>& download) {
    // Makes repeated calls harmless: while the download runs, another NotInstalled look doesn't
    // start a second one.
    if (download && !download.IsDone()) return true;
    download = _store->Download(pack);
    // Catches only a download that has failed by the time the call returns. A later failure shows
    // up in the polled status. The handle is kept either way, and DeliverAsync reads it as the
    // sign that it has asked.
    if (!download.IsFaulted()) return true;
    LogError(kTag + "DownloadAssetPackAsync failed for pack '" + pack + "': " + Describe(download.Fault()));
    return false;
}

}  // namespace quenrel
