// What a player's lists show of the others. Among many players each of them lies on another page of the database, and
// finding those pages is what a list costs. So cards are kept at hand, where no other server can change them.
#pragma once

#include <unordered_map>

#include "Server/Accounts/Accounts.h"

namespace quenrel::server {

struct Card {
    std::string_view uid, name, avatar;  // only a friend's has the avatar
    UnixSeconds seen;
};

class Cards {
public:
    using Reader = std::function<void(int64_t kind, UnixSeconds since, const Card&)>;

    explicit Cards(IDatabase& database) : _database(database), _outsideChanges(database.OutsideChanges()) {}

    // A player's links, kind by kind and from the oldest on. Anybody may ask, and a list too long for the game would
    // take the friends along: of the requests that wait it is the newest 500. So it is of blocks, which an older
    // release didn't bound.
    void EachLinkedTo(PlayerId player, const Reader& read);

    // Whoever changes a player's row says so.
    void NoteSeen(PlayerId player, UnixSeconds seen);
    void Forget(PlayerId player);
    // Somebody may have edited the file by hand. Throws DatabaseError.
    void LookForOutsideChanges();

private:
    struct Kept {
        std::string text;  // uid, name and avatar
        uint32_t uidSize, nameSize;
        UnixSeconds seen;
        bool hasAvatar;
        size_t Bytes() const { return text.size() + 100; }  // with what the map needs for it
    };

    bool ReadKept(PlayerId player, const Reader& read);  // all, or none if one is missing
    void Keep(PlayerId player, const Card& card, bool hasAvatar);
    void ForgetAll();

    IDatabase& _database;
    std::optional<int64_t> _outsideChanges;
    std::unordered_map<PlayerId, Kept> _kept;
    size_t _bytes = 0;
};

}  // namespace quenrel::server
