/*
 * Lists, downloads and uploads the objects of one bucket over HTTP, with files below a local
 * folder to fall back on when reading fails. Both reads go through Get, which turns an
 * unsuccessful answer into StorageError; on a NetworkError they ask TakeOver, which either
 * rethrows or returns so that RecordingsBelow supplies the names. A failed list also sets
 * _isServerAway, and from then until BeginMatch neither read asks the server. Uploads pay no heed
 * to that flag and have no local substitute.
 */
#include "Game/Social/Cloud/CloudStorage.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Game/Social/Cloud/FirebaseValue.h"
#include "Game/Social/Cloud/ServerConnection.h"

namespace quenrel {

namespace {

constexpr double kUploadSeconds = 60;

std::string Describe(const HttpAnswer& answer) {
    return "HTTP " + std::to_string(answer.status) + " " +
           (answer.IsSuccess() ? "without a JSON object" : EscapeUrlPart(RefusalCode(answer)));
}

}  // namespace

// The base is built before the member, so Describe reads the refusal before it is moved away.
StorageError::StorageError(HttpAnswer refusal) : NetworkError(Describe(refusal)), answer(std::move(refusal)) {}

std::string CloudStorage::ListPath(const std::string& prefix, const std::string& pageToken) const {
    return Objects() + "?prefix=" + EscapeUrlPart(prefix) + "&alt=json" +
           (pageToken.empty() ? "" : "&pageToken=" + EscapeUrlPart(pageToken));
}

std::string CloudStorage::DownloadPath(const std::string& name) const {
    return Objects() + "/" + EscapeUrlPart(name) + "?alt=media";
}

Task<CloudStorage::Page> CloudStorage::ListAsync(std::string prefix, std::string pageToken, CancelToken ct) {
    try {
        if (!_isServerAway) co_return co_await ListOnServerAsync(prefix, pageToken, ct);
    } catch (const NetworkError& error) {
        TakeOver(error);
        // Reached when TakeOver returns; after a refusal that it rethrows, the next list asks the
        // server again.
        _isServerAway = true;
    }
    // One page holds them all and the page token is ignored, so a failure on page two starts over
    // with the whole local list.
    co_return Page{.names = RecordingsBelow(prefix)};
}

Task<CloudStorage::Page> CloudStorage::ListOnServerAsync(std::string prefix, std::string pageToken, CancelToken ct) {
    const HttpAnswer answer = co_await Get(ListPath(prefix, pageToken), ct);
    const nlohmann::json body = ReadAnswer(answer);
    if (body.is_null()) throw StorageError(answer);
    Page page{.nextPageToken = FirebaseValue::AsString(body, "nextPageToken")};
    if (const nlohmann::json& items = FirebaseValue::At(body, "items"); items.is_array()) {
        for (const nlohmann::json& item : items) page.names.push_back(FirebaseValue::AsString(item, "name"));
    }
    co_return page;
}

Task<CloudStorage::Recording> CloudStorage::DownloadAsync(std::string name, CancelToken ct) {
    try {
        if (!_isServerAway) co_return Recording{name, (co_await Get(DownloadPath(name), ct)).body};
    } catch (const NetworkError& error) {
        TakeOver(error);
    }
    // Only what the list has: a name may come from a server, and lead anywhere.
    const std::vector<std::string> shipped = RecordingsBelow(name.substr(0, name.rfind('/') + 1));
    // The prefix ends at the last slash: "Drawings/Cat/x.json" gives "Drawings/Cat/", while
    // "../secret" gives "../", which no name below the folder starts with.
    if (shipped.empty()) throw NetworkError("No recording ships for this folder");
    if (std::ranges::count(shipped, name) == 0) {
        // Assigned to name, so that the result says which recording was really read.
        name = shipped[static_cast<size_t>(Random::Range(0, static_cast<int>(shipped.size())))];
    }
    co_return Recording{name, Files::Read(_options.recordings / name)};
}

std::vector<std::string> CloudStorage::RecordingsBelow(const std::string& prefix) const {
    std::vector<std::string> names;
    // With an error code, a folder that is missing gives no names instead of an exception.
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(_options.recordings, missing)) {
        std::string name = entry.path().lexically_relative(_options.recordings);
        if (entry.is_regular_file() && name.starts_with(prefix)) names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    return names;
}

// What the server itself refuses stays refused. Others may answer in its place: a proxy, or a hotel's log-in page.
void CloudStorage::TakeOver(const NetworkError& error) {
    const auto* refusal = dynamic_cast<const StorageError*>(&error);
    const bool isItsOwnWord = refusal && refusal->answer.status < 500 && !RefusalCode(refusal->answer).empty();
    // The bare throw passes on the exception being handled, so this has to be called from a catch
    // block. With recordings at hand, a 404 with a refusal code is passed on; a 503, or a 404
    // without a code, is not.
    if (_options.recordings.empty() || isItsOwnWord) throw;
    LogWarning(std::string("[CloudStorage] The recordings that ship answer in the server's place: ") + error.what());
}

Task<> CloudStorage::UploadAsync(std::string name, std::string json) {
    if (json.size() > LargestObject) throw std::length_error("An object has at most 1 MB");
    const HttpAnswer answer = co_await _server->SendAsPlayerAsync({.method = "POST",
                                                                   .url = Objects() + "?name=" + EscapeUrlPart(name),
                                                                   .body = std::move(json),
                                                                   .seconds = kUploadSeconds},
                                                                  {});
    // A log-in page may come with a 200; without a JSON object it must not pass for a stored
    // upload.
    if (!answer.IsSuccess() || ReadAnswer(answer).is_null()) throw StorageError(answer);
}

Task<HttpAnswer> CloudStorage::Get(std::string path, CancelToken ct) {
    HttpRequest request{.url = std::move(path), .largestAnswer = LargestObject};
    if (!_options.moderatorKey.empty()) request.headers["Authorization"] = "Bearer " + _options.moderatorKey;
    HttpAnswer answer = co_await _server->SendAsync(std::move(request), ct);
    if (!answer.IsSuccess()) throw StorageError(std::move(answer));
    co_return answer;
}

}  // namespace quenrel
