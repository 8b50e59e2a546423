/*
 * Keeps drawn parts as JSON objects in cloud storage. An upload writes a new object into the
 * part's folder; a load lists the approved folder, picks one name at random and downloads it. Both
 * refuse until Init has set `_isReady`, which WaitUntilReady lets a caller wait for. Failures are
 * logged here and come back as false or as no value.
 */
#include "Game/Multiplayer/Storage/FirebaseMultiplayerService.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"

namespace quenrel {

namespace {

constexpr double kSecondsToGetReady = 5;
constexpr size_t kLoggedOfABody = 300;  // bytes

std::string PartFolder(std::string_view tree, const std::string& drawingId, int partIndex) {
    // "Drawings", "cat" and 1 give "Drawings/cat/cat_1/". The closing slash keeps part 1 from
    // matching the folder of part 10.
    return fmt::format("{0}/{1}/{1}_{2}/", tree, drawingId, partIndex);
}

void WarnOfFailedGet(const NetworkError& error, const std::string& url) {
    // Only a StorageError carries an answer from the server. Other errors are logged with code 0
    // and an empty body.
    const auto* refusal = dynamic_cast<const StorageError*>(&error);
    LogWarning(fmt::format("[Firebase] HTTP failed: code={} result={} err={}\nurl={}\nbody={}",
                           refusal ? refusal->answer.status : 0, refusal ? "ProtocolError" : "ConnectionError",
                           error.what(), url, refusal ? refusal->answer.body.substr(0, kLoggedOfABody) : ""));
}

}  // namespace

bool FirebaseMultiplayerService::CheckReady() const {
    if (!_isReady) LogError("Firebase is not initialized.");
    return _isReady;
}

Task<bool> FirebaseMultiplayerService::WaitUntilReady(CancelToken ct) {
    _storage->BeginMatch();
    // Checked once a frame against real time. Cancelling ends the wait early without throwing.
    const double end = Time::RealNow() + kSecondsToGetReady;
    while (!_isReady && !ct.IsCancelled() && Time::RealNow() < end) co_await NextFrame{};
    co_return _isReady;
}

Task<bool> FirebaseMultiplayerService::UploadPlayerDrawing(std::string drawingId, int partIndex, std::string jsonData) {
    if (!CheckReady()) co_return false;
    // Checked before anything is sent; a text of exactly LargestObject bytes still passes.
    if (jsonData.size() > CloudStorage::LargestObject) {
        LogError("JSON file size exceeds 1MB.");
        co_return false;
    }
    // The fresh GUID gives each upload its own object, so a second try for the same part doesn't
    // overwrite the first.
    const std::string name = PartFolder("player_drawings", drawingId, partIndex) +
                             fmt::format("{}_{}_{}.json", drawingId, partIndex, NewGuid(false));
    try {
        co_await _storage->UploadAsync(name, std::move(jsonData));
        co_return true;
    } catch (const std::exception& error) {
        LogError(std::string("[Firebase] Error uploading JSON file: ") + error.what());
    }
    co_return false;
}

Task<std::optional<ApprovedPartJson>> FirebaseMultiplayerService::LoadApprovedPartJson(std::string drawingId,
                                                                                       int partIndex, CancelToken ct) {
    if (!CheckReady()) co_return std::nullopt;
    const std::string folder = PartFolder("Drawings", drawingId, partIndex);
    try {
        const std::string name = co_await PickName(folder, ct);
        // PickName has already logged why, if there was a reason to log.
        if (name.empty()) co_return std::nullopt;
        CloudStorage::Recording part = co_await Download(name, ct);
        if (!part.json.empty()) co_return ApprovedPartJson{EscapeUrlPart(part.name), std::move(part.json)};
        LogError("[Firebase] Failed to download JSON from " + _storage->DownloadPath(name));
    } catch (const std::exception& error) {
        LogError("[Firebase] Error retrieving file from " + folder + ": " + error.what());
    }
    co_return std::nullopt;
}

Task<std::string> FirebaseMultiplayerService::PickName(std::string folder, CancelToken ct) {
    try {
        const std::vector<std::string> names = (co_await _storage->ListAsync(folder, "", ct)).names;
        // The upper bound is exclusive: three names give an index from 0 to 2.
        if (!names.empty()) co_return names[static_cast<size_t>(Random::Range(0, static_cast<int>(names.size())))];
        LogWarning("[Firebase] No available files in " + folder + ".");
        co_return "";
    } catch (const Cancelled&) {  // not the network's fault
    } catch (const NetworkError& error) {
        const auto* refusal = dynamic_cast<const StorageError*>(&error);
        // Three cases: a failed request or a refusal is logged in detail, a success with an empty
        // body goes straight to the message below, and a success whose body can't be read as a
        // list is thrown on for LoadApprovedPartJson to log.
        if (!refusal || !refusal->answer.IsSuccess()) {
            WarnOfFailedGet(error, _storage->ListPath(folder));
        } else if (!refusal->answer.body.empty()) {
            throw;  // an answer, but no list
        }
    }
    LogError("[Firebase] Failed to retrieve file list from " + folder);
    co_return "";
}

Task<CloudStorage::Recording> FirebaseMultiplayerService::Download(std::string name, CancelToken ct) {
    try {
        // Awaited inside the try, so that a failure is caught here and becomes an empty recording.
        co_return co_await _storage->DownloadAsync(name, ct);
    } catch (const Cancelled&) {
    } catch (const NetworkError& error) {
        WarnOfFailedGet(error, _storage->DownloadPath(name));
    }
    co_return {};
}

}  // namespace quenrel
