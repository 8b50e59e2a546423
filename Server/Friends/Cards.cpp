#include "Server/Friends/Cards.h"

#include <fmt/format.h>

namespace quenrel::server {

namespace {

constexpr int64_t kFriend = 0;           // the kinds as they are stored
constexpr size_t kMostBytes = 64 << 20;  // some 130,000 players

// With fewer there is no 500th to compare with, and all are listed.
#define AMONG_NEWEST_500_IF(kind_)                                       \
    "(kind <> " kind_                                                    \
    " OR ((since, other) >= ("                                           \
    "SELECT since, other FROM links WHERE player = $1 AND kind = " kind_ \
    " ORDER BY since DESC, other DESC LIMIT 1 OFFSET 499)) IS NOT FALSE) "
#define LISTED_OF_PLAYER \
    "WHERE player = $1 AND " AMONG_NEWEST_500_IF("1") "AND " AMONG_NEWEST_500_IF("3") "ORDER BY kind, since, other"

}  // namespace

void Cards::EachLinkedTo(PlayerId player, const Reader& read) {
    if (!_kept.empty() && ReadKept(player, read)) return;
    _database.Each(
        "SELECT kind, since, other, uid, name, CASE kind WHEN 0 THEN avatar ELSE '' END, seen "
        "FROM links JOIN players ON id = other " LISTED_OF_PLAYER,
        {player}, [&](const IRow& row) {
            const Card card{row.Text(3), row.Text(4), row.Text(5), row.Number(6)};
            if (_outsideChanges) Keep(row.Number(2), card, row.Number(0) == kFriend);
            read(row.Number(0), row.Number(1), card);
        });
}

// In three loops, so that the processor waits for the memory of many cards at once.
bool Cards::ReadKept(PlayerId player, const Reader& read) {
    struct Linked {
        int64_t kind, since, other;
        const Kept* kept = nullptr;
    };
    std::vector<Linked> links;
    links.reserve(64);
    _database.Each("SELECT kind, since, other FROM links " LISTED_OF_PLAYER, {player},
                   [&](const IRow& row) { links.push_back({row.Number(0), row.Number(1), row.Number(2)}); });
    for (Linked& link : links) {
        const auto found = _kept.find(link.other);
        if (found == _kept.end() || (link.kind == kFriend && !found->second.hasAvatar)) return false;
        link.kept = &found->second;
        const std::string& text = link.kept->text;
        for (size_t at = 0; at < std::min<size_t>(text.size(), 512); at += 64) __builtin_prefetch(&text[at]);
    }
    for (const auto& [kind, since, other, kept] : links) {
        const std::string_view text = kept->text;
        read(kind, since,
             {text.substr(0, kept->uidSize), text.substr(kept->uidSize, kept->nameSize),
              text.substr(kept->uidSize + kept->nameSize), kept->seen});
    }
    return true;
}

void Cards::Keep(PlayerId player, const Card& card, bool hasAvatar) {
    if (const auto found = _kept.find(player); found != _kept.end()) {
        if (found->second.hasAvatar || !hasAvatar) return;
        Forget(player);
    }
    if (_bytes > kMostBytes) ForgetAll();
    Kept kept{fmt::format("{}{}{}", card.uid, card.name, card.avatar), static_cast<uint32_t>(card.uid.size()),
              static_cast<uint32_t>(card.name.size()), card.seen, hasAvatar};
    _bytes += kept.Bytes();
    _kept.emplace(player, std::move(kept));
}

void Cards::NoteSeen(PlayerId player, UnixSeconds seen) {
    if (const auto found = _kept.find(player); found != _kept.end()) found->second.seen = seen;
}

void Cards::Forget(PlayerId player) {
    if (const auto gone = _kept.extract(player)) _bytes -= gone.mapped().Bytes();
}

void Cards::ForgetAll() {
    _kept.clear();
    _bytes = 0;
}

void Cards::LookForOutsideChanges() {
    const std::optional<int64_t> changes = _database.OutsideChanges();
    if (std::exchange(_outsideChanges, changes) != changes) ForgetAll();
}

}  // namespace quenrel::server
