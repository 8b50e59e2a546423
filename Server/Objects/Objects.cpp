#include "Server/Objects/Objects.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Common/Refusal.h"
#include "Server/Input/Payload.h"
#include "Server/Objects/Names.h"
#include "Server/Storage/PrivateFiles.h"

namespace quenrel::server {

namespace {

constexpr size_t kPage = 1000;

bool IsApproved(std::string_view name) {
    return name.starts_with("Drawings/") || name.starts_with("dadi_zaze_battles/");
}
bool IsUpload(std::string_view name) {
    return name.starts_with("player_drawings/") || name.starts_with("player_battles/");
}

void CheckName(std::string_view name) {
    if (!IsObjectName(name)) throw Refusal{Refused::InvalidArgument, "no object can have this name"};
}

struct Item {
    std::string name;
    FIELDS(name)
};

struct Page {
    std::optional<std::vector<Item>> items;
    std::optional<std::string> nextPageToken;  // the last name
    FIELDS(items, nextPageToken)
};

}  // namespace

Objects::Objects(const Path& data, const Path& shipped) : _roots{data / "objects"} {
    MakePrivateFolder(_roots.front());
    if (!shipped.empty()) _roots.push_back(shipped);

    const Path keyFile = data / "moderator.key";
    WriteNewFile(keyFile, NewToken());
    const std::string key(Trim(Files::Read(keyFile)));
    if (key.empty()) throw IoError(keyFile.string() + " is empty. Delete it to get a new key.");
    _keyHash = HashOf(key);
}

std::string Objects::List(const std::string& prefix, const std::string& pageToken, std::string_view key) const {
    CheckKeyFor(prefix, key);
    const bool moderator = IsModerator(key);
    const auto mayRead = [&](std::string_view name) { return IsApproved(name) || (moderator && IsUpload(name)); };
    std::vector<std::string> names = FindObjects({_roots, prefix, pageToken, kPage + 1, mayRead});

    Page page;
    if (names.size() > kPage) {
        names.pop_back();
        page.nextPageToken = names.back();
    }
    if (!names.empty()) page.items.emplace();
    for (std::string& name : names) page.items->push_back({std::move(name)});
    return ToJson(page, {.leaveOutNone = true});
}

std::string Objects::Read(const std::string& name, std::string_view key) const {
    CheckName(name);
    CheckKeyFor(name, key);
    if (!IsApproved(name) && !IsUpload(name)) throw Refusal{Refused::PermissionDenied, "nobody reads there"};
    for (const Path& root : _roots) {
        std::error_code missing;
        if (!std::filesystem::is_regular_file(root / name, missing)) continue;
        if (std::optional<std::string> content = Files::TryRead(root / name)) return std::move(*content);
    }
    throw Refusal{Refused::NotFound, "there is no such object"};
}

void Objects::Upload(const std::string& name, std::string_view content) const {
    CheckName(name);
    if (!IsUpload(name)) throw Refusal{Refused::PermissionDenied, "players don't write there"};
    Payload::Check(content);
    if (!WriteNewFile(_roots.front() / name, content)) throw Refusal{Refused::AlreadyExists, "this name is taken"};
}

// How long it takes to compare hashes tells nothing about the key.
bool Objects::IsModerator(std::string_view key) const { return HashOf(key) == _keyHash; }

void Objects::CheckKeyFor(std::string_view nameOrPrefix, std::string_view key) const {
    if (IsUpload(nameOrPrefix) && !IsModerator(key)) throw Refusal{Refused::PermissionDenied, "only for moderators"};
}

}  // namespace quenrel::server
