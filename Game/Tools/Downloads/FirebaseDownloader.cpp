#include "Game/Tools/Downloads/FirebaseDownloader.h"

#include <fmt/format.h>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

constexpr const char* kTag = "[FirebaseDownloader] ";

// What one operation asks of the server. An open request is given up when the operation ends, however it does.
struct Requests {
    Requests(IGameServer& server, const DownloadSettings& settings)
        : storage(&server, {.bucket = settings.bucketName, .moderatorKey = settings.moderatorKey}) {}
    ~Requests() { giveUp.Cancel(); }

    CloudStorage storage;
    CancelSource giveUp;
};

std::string Explain(const NetworkError& error, const DownloadSettings& settings) {
    const auto* refusal = dynamic_cast<const StorageError*>(&error);
    if (!refusal || refusal->answer.status != 403) return error.what();
    return fmt::format("{}. Uploads are read with the server's moderator key, and {}.", error.what(),
                       settings.moderatorKey.empty() ? "none was given" : "this is another one");
}

bool IsGone(const NetworkError& error) {
    const auto* refusal = dynamic_cast<const StorageError*>(&error);
    return refusal && refusal->answer.status == 404;
}

// How the names begin that Load lists.
FirebaseDownloader::Paths Wanted(const DownloadSettings& settings) {
    return settings.names.empty() ? FirebaseDownloader::Paths{settings.folderPrefix} : settings.names;
}

// Names end up in the terminal and among the decisions, a line each: a line break in one would forge another.
bool IsDrawingName(const std::string& name) {
    return !HasControlCharacter(name) && ToLowerInvariant(name).ends_with(".json");
}

std::string ItemId(const std::string& path) {
    const std::string name = LocalModerationCache::NameWithoutExtension(path);
    return IsBlank(name) ? fmt::format("{:X}", Fnv1a32(path)) : name;
}

}  // namespace

void FirebaseDownloader::Construct(INetwork* network, std::unique_ptr<IServerAddress> address) {
    _address = std::move(address);
    _connection.emplace(network, _address.get());
    _server.emplace(_address.get(), &*_connection, nullptr);  // a moderator is no player, and never signs in
}

void FirebaseDownloader::OnCreated() {
    SetFolderPrefix(settings.folderPrefix);
    Cache();
}

std::string FirebaseDownloader::NormalizePrefix(std::string_view prefix) {
    if (IsBlank(prefix)) return {};
    std::string normal;
    for (const char c : Trim(prefix)) {
        if (c != '/' && c != '\\') {
            normal += c;
        } else if (!normal.empty() && !normal.ends_with('/')) {
            normal += '/';
        }
    }
    return normal.ends_with('/') ? normal : normal + '/';
}

// --- operations -----------------------------------------------------------------------------------------------------

void FirebaseDownloader::LoadFileList() { StartAfterFirebaseReady(LoadFileListRoutine()); }

void FirebaseDownloader::DownloadAllListedOrLoadList() {
    StartAfterFirebaseReady(DownloadAllListedOrLoadListRoutine());
}

void FirebaseDownloader::DownloadSelected(Paths selectedStoragePaths) {
    if (!selectedStoragePaths.empty()) {
        return StartAfterFirebaseReady(DownloadFilesRoutine(std::move(selectedStoragePaths)));
    }
    Warn("DownloadSelected called with empty list.");
    OnItemsLoaded.Raise({});
}

void FirebaseDownloader::StartAfterFirebaseReady(Routine operation) {
    StopRoutine(_currentRoutine);
    _currentRoutine = StartRoutine(RunWhenReady(std::move(operation)));
}

Routine FirebaseDownloader::RunWhenReady(Routine operation) {
    if (_serverUrl.empty() && _address) {
        const Task<std::string> finding = _address->FindAsync();
        co_await finding;
        try {
            _serverUrl = finding.Result();
        } catch (const NetworkError& error) {
            Warn(error.what());
        }
    }
    if (_serverUrl.empty()) co_return Error("Firebase dependencies not resolved.");
    co_await std::move(operation);
}

Routine FirebaseDownloader::LoadFileListRoutine() {
    _lastListedPaths.clear();
    _hasListingFailed = true;
    SetFolderPrefix(settings.folderPrefix);
    Paths paths;
    for (const std::string& beginning : Wanted(settings)) {
        std::optional<Paths> listed;
        if (IsDrawingName(beginning)) {
            listed = Paths{beginning};
        } else {
            co_await ListRoutine(beginning, listed);
        }
        if (!listed) co_return;  // the next load would take half a listing for all
        std::ranges::move(*listed, std::back_inserter(paths));
    }

    _lastListedPaths = std::move(paths);
    _hasListingFailed = false;
    Log(fmt::format("Listed {} JSON files from: {}", _lastListedPaths.size(), fmt::join(Wanted(settings), ", ")));
    OnFileListLoaded.Raise(_lastListedPaths);
}

Routine FirebaseDownloader::ListRoutine(std::string prefix, std::optional<Paths>& listed) {
    if (IsBlank(settings.bucketName)) co_return Error("bucketName is empty.");
    Requests requests(*_server, settings);
    Paths found;
    const auto hasRoom = [&] { return std::ssize(found) < settings.maxFilesToDownload; };
    std::string pageToken;
    do {
        Log("Requesting file list: " + _serverUrl + requests.storage.ListPath(prefix, pageToken));
        const Task<CloudStorage::Page> page = requests.storage.ListAsync(prefix, pageToken, requests.giveUp.Token());
        co_await page;
        try {
            for (const std::string& name : page.Result().names) {
                if (hasRoom() && IsDrawingName(name)) found.push_back(name);
            }
            pageToken = page.Result().nextPageToken;
        } catch (const NetworkError& error) {
            const auto* refusal = dynamic_cast<const StorageError*>(&error);
            const bool hasAnswered = refusal && refusal->answer.IsSuccess();
            co_return Error((hasAnswered ? "Failed to parse file list JSON: " : "Failed to get file list: ") +
                            Explain(error, settings));
        }
    } while (hasRoom() && !IsBlank(pageToken));
    listed = std::move(found);
}

Routine FirebaseDownloader::DownloadFilesRoutine(Paths storagePaths) {
    const int target = std::min(settings.maxFilesToDownload, static_cast<int>(storagePaths.size()));
    Log(fmt::format("Downloading up to {} JSON files...", target));
    Requests requests(*_server, settings);
    ModerationItems items;
    std::string failure;
    for (int i = 0; i < target; ++i) {
        const std::string& path = storagePaths[i];
        if (IsBlank(path)) continue;
        std::optional<std::string> json = settings.skipAlreadyCached ? Cache().TryLoadJson(path) : std::nullopt;
        if (json) {
            Log(fmt::format("({}/{}) Loaded from cache: {}", i + 1, target, path));
        } else {
            const Task<CloudStorage::Recording> download =
                requests.storage.DownloadAsync(path, requests.giveUp.Token());
            co_await download;
            try {
                json = download.Result().json;
            } catch (const NetworkError& error) {
                const std::string why = "Failed to download " + path + ": " + Explain(error, settings);
                Warn(why);
                if (!IsGone(error)) failure = why;
                continue;
            }
            Cache().SaveJson(path, *json);
            Log(fmt::format("({}/{}) Downloaded and cached: {}", i + 1, target, path));
        }
        if (auto item = CreateItem(path, std::move(*json))) items.push_back(std::move(*item));
    }
    if (items.empty() && !failure.empty()) co_return Error(failure);  // or they would seem to be gone
    Log(fmt::format("Ready moderation items: {}", items.size()));
    OnItemsLoaded.Raise(items);
}

Routine FirebaseDownloader::DownloadAllListedOrLoadListRoutine() {
    if (_lastListedPaths.empty()) co_await LoadFileListRoutine();
    if (_hasListingFailed) co_return;  // it has said why, and the queue stays
    if (_lastListedPaths.empty()) {
        Warn(fmt::format("No JSON files found at: {}", fmt::join(Wanted(settings), ", ")));
        co_return OnItemsLoaded.Raise({});
    }
    co_await DownloadFilesRoutine(_lastListedPaths);
}

std::optional<ModerationDrawingItem> FirebaseDownloader::CreateItem(const std::string& storagePath, std::string json) {
    if (IsBlank(json)) {
        Warn("Empty JSON: " + storagePath);
        return std::nullopt;
    }
    ModerationDrawingItem item{.Id = ItemId(storagePath),
                               .StoragePath = storagePath,
                               .LocalPath = Cache().GetLocalPath(storagePath),
                               .JsonText = std::move(json)};
    if (!item.Analyze(settings.qualityRules)) item.Status = ModerationStatus::Error;
    return item;
}

// --- the cache and the log ------------------------------------------------------------------------------------------

ModerationItems FirebaseDownloader::LoadCachedItems() {
    ModerationItems items = Cache().LoadCachedItems(settings.qualityRules);
    Log(fmt::format("Loaded {} cached moderation items.", items.size()));
    return items;
}

void FirebaseDownloader::ClearLocalCache() {
    Cache().ClearAll();
    Log("Local moderation cache cleared: " + Cache().RootPath.string());
}

LocalModerationCache& FirebaseDownloader::Cache() { return _cache ? *_cache : _cache.emplace(); }

void FirebaseDownloader::Log(const std::string& text) {
    LogInfo(kTag + text);
    OnLog.Raise(kTag + text);
}

void FirebaseDownloader::Warn(const std::string& text) {
    LogWarning(kTag + text);
    OnLog.Raise(kTag + text);
}

void FirebaseDownloader::Error(const std::string& text) {
    LogError(kTag + text);
    OnError.Raise(kTag + text);
}

}  // namespace quenrel
