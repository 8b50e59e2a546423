/*
 * Serves recordings as files below one or two root folders. Upload puts a player's file into an
 * uploads folder of the server's own root, while List and Read look through that root and the
 * shipped one. The start of a name decides who may read it: approved folders are open, uploads
 * folders need the moderators' key, and the rest is closed. An upload's approved name follows from
 * its own, so moving the file needs no note in the database, which holds only who sent what.
 */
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

// Where the uploads of a kind wait, and to where a moderator moves them.
struct Kind {
    // Both end in a slash, so that a folder such as "DrawingsOld/" doesn't pass for "Drawings/".
    std::string_view uploads, approved;
};
constexpr Kind kDrawings{"player_drawings/", "Drawings/"}, kBattles{"player_battles/", "dadi_zaze_battles/"};

bool IsApproved(std::string_view name) {
    return name.starts_with(kDrawings.approved) || name.starts_with(kBattles.approved);
}
bool IsUpload(std::string_view name) {
    return name.starts_with(kDrawings.uploads) || name.starts_with(kBattles.uploads);
}
// Swaps the folder and keeps the rest: "player_drawings/a/1.json" gives "Drawings/a/1.json". The
// name has to be an upload's, since whatever isn't a drawing is taken for a battle.
std::string OnceApproved(std::string_view upload) {
    const Kind& kind = upload.starts_with(kDrawings.uploads) ? kDrawings : kBattles;
    return std::string(kind.approved).append(upload.substr(kind.uploads.size()));
}

void CheckName(std::string_view name) {
    if (!IsObjectName(name)) throw Refusal{Refused::InvalidArgument, "no object can have this name"};
}

struct Item {
    std::string name;
    FIELDS(name)
};

struct Page {
    // Stays unset when nothing was found, so that the answer leaves it out.
    std::optional<std::vector<Item>> items;
    std::optional<std::string> nextPageToken;  // the last name
    FIELDS(items, nextPageToken)
};

}  // namespace

Objects::Objects(IDatabase& database, const Path& data, const Path& shipped, bool limits)
    : _database(database),
      _roots{data / "objects"},
      _waiting(_roots.front(), {kDrawings.uploads, kBattles.uploads}, limits) {
    MakePrivateFolder(_roots.front());
    // Added last, because front() has to stay the server's own root, where uploads are written and
    // deleted.
    if (!shipped.empty()) _roots.push_back(shipped);

    const Path keyFile = data / "moderator.key";
    WriteNewFile(keyFile, NewToken());
    const std::string key(Trim(Files::Read(keyFile)));
    // The hash of an empty key would match every request that comes with an empty one.
    if (key.empty()) throw IoError(keyFile.string() + " is empty. Delete it to get a new key.");
    _keyHash = HashOf(key);
}

std::string Objects::List(const std::string& prefix, const std::string& pageToken, std::string_view key) const {
    CheckKeyFor(prefix, key);
    const bool moderator = IsModerator(key);
    // CheckKeyFor stops only a prefix that lies within an uploads folder. A shorter one such as
    // "player_" gets past it, and here the uploads are left out for all but moderators.
    const auto mayRead = [&](std::string_view name) { return IsApproved(name) || (moderator && IsUpload(name)); };
    // One more than a page, to learn whether another follows: of 1001 names the last is dropped
    // and the 1000th becomes the token, after which the next call goes on. Exactly 1000 give no
    // token.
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
    // Before the name is joined onto a root, since only a checked one stays below it.
    CheckName(name);
    CheckKeyFor(name, key);
    if (!IsApproved(name) && !IsUpload(name)) throw Refusal{Refused::PermissionDenied, "nobody reads there"};
    for (const Path& root : _roots) {
        std::error_code missing;
        if (!std::filesystem::is_regular_file(root / name, missing)) continue;
        // The file may have been moved since the line above. Then the next root is tried, and at
        // last it counts as not found.
        if (std::optional<std::string> content = Files::TryRead(root / name)) return std::move(*content);
    }
    throw Refusal{Refused::NotFound, "there is no such object"};
}

void Objects::Upload(const std::string& name, const Request& request, const Player& sender, UnixMillis now) {
    CheckName(name);
    if (!IsUpload(name)) throw Refusal{Refused::PermissionDenied, "players don't write there"};
    Payload::Check(request.body);
    const Refusal taken{Refused::AlreadyExists, "this name is taken"};
    // An approved one keeps its name, or it would get another owner, and one that ships, or it would be hidden.
    for (const Path& root : _roots) {
        if (Files::Exists(root / name) || Files::Exists(root / OnceApproved(name))) throw taken;
    }
    // No folder has a file's name, or the one could be in the other's way when its owner is noted already.
    if (name.find(".json/") != name.npos) throw taken;
    // After the checks for a taken name, so that those refusals use up no space, and before
    // anything is written.
    _waiting.Admit(name, request.body.size(), request.address, now);
    // The owner first, so that no kill leaves an upload without one.
    _database.Run("INSERT INTO uploads (name, player) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET player = $2",
                  {name, sender.id});
    // Another request may have written the same name since the check above. The first file stays.
    if (!WriteNewFile(_roots.front() / name, request.body)) throw taken;
}

int Objects::DeleteUploadsOf(PlayerId player) {
    int deleted = 0;
    _database.Each("SELECT name FROM uploads WHERE player = $1", {player}, [&](const IRow& row) {
        // A moderator may have moved the upload, so both places are tried. Shipped files lie in
        // another root and stay.
        for (const std::string& place : {std::string(row.Text(0)), OnceApproved(row.Text(0))}) {
            const Path file = _roots.front() / place;
            deleted += Files::Exists(file);
            Files::Delete(file);
        }
    });
    // Last, so that when deleting a file throws, the names are still there for another try.
    _database.Run("DELETE FROM uploads WHERE player = $1", {player});
    return deleted;
}

// How long it takes to compare hashes tells nothing about the key.
bool Objects::IsModerator(std::string_view key) const { return HashOf(key) == _keyHash; }

void Objects::CheckKeyFor(std::string_view nameOrPrefix, std::string_view key) const {
    if (IsUpload(nameOrPrefix) && !IsModerator(key)) throw Refusal{Refused::PermissionDenied, "only for moderators"};
}

}  // namespace quenrel::server
