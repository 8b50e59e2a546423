// Fetches a moderator's queue: lists one folder of the server, takes each file from there or from the cache, and holds
// it against the rules. One operation runs at a time, and starting another stops it.
#pragma once

#include "Engine/Base/Event.h"
#include "Engine/Scene/Component.h"
#include "Game/Social/Cloud/CloudStorage.h"
#include "Game/Social/Cloud/GameServer.h"
#include "Game/Tools/Downloads/LocalModerationCache.h"

namespace quenrel {

struct DownloadSettings {
    std::string bucketName = StorageOptions().bucket;
    std::string folderPrefix = "player_drawings/ZediZidOziRur/ZediZidOziRur_1/";
    std::vector<std::string> names;  // to load in place of the folder; a report holds only the beginning of a long one
    int maxFilesToDownload = 100;
    bool skipAlreadyCached = true;
    DrawingQualityRules qualityRules;
    std::string moderatorKey;  // never logged
};

class FirebaseDownloader : public Component {
public:
    using Paths = std::vector<std::string>;

    DownloadSettings settings;

    Event<const Paths&> OnFileListLoaded;
    Event<const ModerationItems&> OnItemsLoaded;
    Event<const std::string&> OnError, OnLog;  // the log has these too

    void Construct(INetwork* network, std::unique_ptr<IServerAddress> address);
    void OnCreated() override;

    void LoadFileList();
    void DownloadAllListedOrLoadList();  // lists only when the last listing is empty
    void DownloadSelected(Paths selectedStoragePaths);
    const Paths& LastListedPaths() const { return _lastListedPaths; }

    ModerationItems LoadCachedItems();
    void ClearLocalCache();

    void SetFolderPrefix(std::string_view prefix) { settings.folderPrefix = NormalizePrefix(prefix); }
    const std::string& GetFolderPrefix() const { return settings.folderPrefix; }
    static std::string NormalizePrefix(std::string_view prefix);

private:
    void StartAfterFirebaseReady(Routine operation);
    Routine RunWhenReady(Routine operation);
    Routine LoadFileListRoutine();
    Routine ListRoutine(std::string prefix, std::optional<Paths>& listed);  // none when it fails, and has said why
    Routine DownloadFilesRoutine(Paths storagePaths);
    Routine DownloadAllListedOrLoadListRoutine();
    std::optional<ModerationDrawingItem> CreateItem(const std::string& storagePath, std::string json);

    LocalModerationCache& Cache();
    void Log(const std::string& text);
    void Warn(const std::string& text);
    void Error(const std::string& text);

    std::unique_ptr<IServerAddress> _address;
    std::optional<ServerConnection> _connection;
    std::optional<GameServer> _server;
    std::string _serverUrl;  // once it has been found
    std::optional<LocalModerationCache> _cache;
    Paths _lastListedPaths;
    bool _hasListingFailed = false;
    RoutineHandle _currentRoutine;
};

// Decisions are written nowhere: approving an upload is moving its file on the server.
class FirebaseUploader : public Component {};

}  // namespace quenrel
