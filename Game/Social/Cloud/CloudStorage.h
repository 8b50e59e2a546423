// The server's stored objects: the recordings that opponents come from, and the players' own uploads.
#pragma once

#include <vector>

#include "Engine/Data/Files.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

// The server has refused, or made no sense.
struct StorageError : NetworkError {
    explicit StorageError(HttpAnswer refusal);
    HttpAnswer answer;
};

struct StorageOptions {
    std::string bucket = "quenrel";
    std::string moderatorKey;  // it takes one to read the uploads
    Path recordings;           // those that ship, and answer when no server does; may be empty
};

// All throw NetworkError: reading after 10 s at the latest, an upload after 60 s.
// Once no server has listed its recordings, none is asked until the next match begins: nobody waits twice. An upload
// comes at the match's end, when the server may be back.
class CloudStorage : public Object {
public:
    static constexpr size_t LargestObject = 1 << 20;

    struct Page {
        std::vector<std::string> names;  // in order; an item without a name gives an empty one
        std::string nextPageToken;       // empty on the last page
    };

    struct Recording {
        std::string name, json;
    };

    explicit CloudStorage(IGameServer* server, StorageOptions options = {})
        : _server(server), _options(std::move(options)) {}

    void BeginMatch() { _isServerAway = false; }
    bool IsServerAway() const { return _isServerAway; }
    Task<Page> ListAsync(std::string prefix, std::string pageToken, CancelToken ct);
    // When the server fails after its list, one that ships comes from the same folder.
    Task<Recording> DownloadAsync(std::string name, CancelToken ct);
    // As the player, who is signed in for it. More than LargestObject is std::length_error, and nothing is sent.
    Task<> UploadAsync(std::string name, std::string json);

    // What these ask of the server, for the log.
    std::string ListPath(const std::string& prefix, const std::string& pageToken = {}) const;
    std::string DownloadPath(const std::string& name) const;

private:
    std::string Objects() const { return "/v0/b/" + EscapeUrlPart(_options.bucket) + "/o"; }
    Task<HttpAnswer> Get(std::string path, CancelToken ct);
    Task<Page> ListOnServerAsync(std::string prefix, std::string pageToken, CancelToken ct);
    std::vector<std::string> RecordingsBelow(const std::string& prefix) const;
    void TakeOver(const NetworkError& error);

    IGameServer* _server;
    StorageOptions _options;
    bool _isServerAway = false;
};

}  // namespace quenrel
