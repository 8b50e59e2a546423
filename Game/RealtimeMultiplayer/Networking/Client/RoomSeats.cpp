/*
 * Keeps track of who sits where while connections come and go. An Entry is a person and outlives
 * single connections: _stays leads from each actor number to its entry and the seat it had then,
 * while _sitters tells who has a seat now. Someone who enters under an id that is still present
 * waits in _claims until the old connection leaves, or until they begin to draw. Open has to come
 * first, as it makes the seats, and Recall does nothing before EnterSelf.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/RoomSeats.h"

#include <algorithm>
#include <climits>

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Client/ReturnKeys.h"

namespace quenrel {

namespace {

// Makes " Ben" and "ben" the same name for whoever returns without a known id.
std::string PlainName(const std::string& name) { return ToLowerInvariant(Trim(name)); }

}  // namespace

// _stays, _sitters and _self point to entries that _players owns, so they are all dropped
// together. Zero or fewer seats still give one.
void RoomSeats::Open(int seats) {
    _stays.clear();
    _claims.clear();
    _sitters.assign(static_cast<size_t>(std::max(seats, 1)), nullptr);
    _self = nullptr;
    _players.clear();
    _departures = 0;
}

void RoomSeats::ForgetAbsent() {
    const auto isGone = [this](const Entry& player) { return !player.isHere && &player != _self; };
    // The stays and seats of those who are gone must be dropped while their entries still exist,
    // since the test looks into them. We ourselves are kept even when absent.
    std::erase_if(_stays, [&](const auto& stay) { return isGone(*stay.second.player); });
    for (Entry*& sitter : _sitters) {
        if (sitter && isGone(*sitter)) sitter = nullptr;
    }
    std::erase_if(_players, [&](const auto& player) { return isGone(*player); });
    // Nobody is left whose seat was only borrowed, so nobody is a guest any more. Sitting down
    // again renews the stay and gives a freed seat to those who had none.
    for (const auto& player : _players) {
        player->isGuest = false;
        if (player->isHere) SitDown(*player, player->ActorNumber);
    }
}

// --- coming ----------------------------------------------------------------------------------------------------------

void RoomSeats::EnterSelf(int actorNumber, const std::string& id, const std::string& key) {
    if (!_self) _self = &Add();
    _self->Id = id;  // or a stranger could claim it, and pass for us with whoever gets our snapshot
    _self->key = key;
    SitDown(*_self, actorNumber);
}

// Looks for the person from the surest sign to the weakest: a known actor number, an absent player
// with this id, a present one with this id, and last an absent one with this name. Whoever matches
// nobody becomes a new player.
void RoomSeats::Enter(int actorNumber, const std::string& id, const std::string& name, const std::string& key) {
    if (const auto stay = _stays.find(actorNumber); stay != _stays.end()) {
        // Here all the while that we were away. An earlier number is a connection that the room hasn't missed yet.
        Entry& player = *stay->second.player;
        if (player.ActorNumber == actorNumber) player.isHere = true;
        return;
    }
    Entry* returning = FindAbsent(id, &Entry::Id, key);
    if (Entry* here = returning ? nullptr : FindHere(id, key)) {
        // Others can copy the key while the old connection hangs.
        if (here != _self && !here->key.empty()) here->key = key;
        return _claims.push_back({actorNumber, id, name, key});
    }
    if (!returning) returning = FindAbsent(PlainName(name), &Entry::plainName, key);
    // An id that belongs to another entry isn't handed out a second time. Someone who names the id
    // of a present player without the right key becomes a new player with an empty id.
    const bool isSomebodyElses = Knows(id) && (!returning || returning->Id != id);
    if (!returning) returning = &Add();
    Introduce(*returning, isSomebodyElses ? "" : id, name);
    returning->key = key;
    SitDown(*returning, actorNumber);
}

// A player without a stored key can be taken over by anyone with the matching id or name.
bool RoomSeats::HasKeyTo(const Entry& player, const std::string& key) {
    return player.key.empty() || ReturnKeys::IsLater(key, player.key);
}

void RoomSeats::Learn(int actorNumber, const std::string& id) {
    const auto stay = _stays.find(actorNumber);
    // An earlier actor number of a player who has since come back under a new one may not change
    // the id any more.
    if (stay == _stays.end() || stay->second.player->ActorNumber != actorNumber || IsBlank(id)) return;
    Entry& player = *stay->second.player;
    if (&player == _self || !Knows(id)) player.Id = id;
}

void RoomSeats::BeginToDraw(int actorNumber) {
    const auto claim = std::ranges::find(_claims, actorNumber, &Claim::actorNumber);
    // Without a free seat the claim stands: it may be the other one who is somebody else, and leaves.
    if (claim == _claims.end() || FindFreeSeat() == kNone) return;
    Entry& player = Add();
    Introduce(player, "", claim->name);
    // The name is copied before this, as erasing ends the life of what `claim` points to.
    _claims.erase(claim);
    SitDown(player, actorNumber);
}

void RoomSeats::Recall(int actorNumber, const std::string& id) {
    // A number that is yet to come would be somebody's whom we don't know.
    if (actorNumber <= 0 || !_self || actorNumber > _self->ActorNumber || _stays.contains(actorNumber)) return;
    const auto isMeant = [&](const auto& player) { return player.get() != _self && !IsBlank(id) && player->Id == id; };
    const auto known = std::ranges::find_if(_players, isMeant);
    if (known == _players.end()) {
        Entry& added = Add();
        Introduce(added, id, "");
        SitDown(added, actorNumber);
        // Where no seat is free, it was ours. What was drawn there is seen beside the last part.
        const int last = static_cast<int>(_sitters.size()) - 1;
        // SitDown has found no seat and noted none. With four seats the last is 3, so the stay is
        // given 3, or 2 if 3 is ours.
        if (added.Seat == kNone) _stays[actorNumber] = {&added, _self->Seat == last ? last - 1 : last, true};
        // Sitting down marked the player as present. Leaving at once makes them absent again, and
        // gives them a place in the order of departures.
        return Leave(actorNumber);
    }
    Entry& player = **known;
    _stays[actorNumber] = {&player, player.Seat, player.isGuest};
    // An absent player counts under the latest number: 2 becomes 5 when 5 is recalled, and
    // recalling 3 afterwards leaves it at 5.
    if (!player.isHere) player.ActorNumber = std::max(player.ActorNumber, actorNumber);
}

// `what` chooses between id and plain name. A blank value matches nobody, or all players without
// an id would be taken for one another, and our own entry is never given away.
RoomSeats::Entry* RoomSeats::FindAbsent(const std::string& value, std::string Entry::* what,
                                        const std::string& key) const {
    const auto isMeant = [&](const auto& player) {
        return !player->isHere && player.get() != _self && (*player).*what == value && HasKeyTo(*player, key);
    };
    const auto found = IsBlank(value) ? _players.end() : std::ranges::find_if(_players, isMeant);
    return found == _players.end() ? nullptr : found->get();
}

RoomSeats::Entry* RoomSeats::FindHere(const std::string& id, const std::string& key) const {
    const auto isMeant = [&](const auto& player) {
        // We may have been let in before without hearing of it.
        return player->isHere && player->Id == id && (player.get() == _self || HasKeyTo(*player, key));
    };
    const auto found = IsBlank(id) ? _players.end() : std::ranges::find_if(_players, isMeant);
    return found == _players.end() ? nullptr : found->get();
}

// Each entry has its own allocation, so pointers to it hold however _players grows. New ones go to
// the end, and SitDown reads the order of coming from that.
RoomSeats::Entry& RoomSeats::Add() { return *_players.emplace_back(std::make_unique<Entry>()); }

void RoomSeats::Introduce(Entry& player, const std::string& id, const std::string& name) {
    player.Id = id;
    player.Name = name;
    player.plainName = PlainName(name);
}

void RoomSeats::SitDown(Entry& player, int actorNumber) {
    if (player.FirstActorNumber == 0) player.FirstActorNumber = actorNumber;
    player.ActorNumber = actorNumber;
    player.isHere = true;
    if (player.Seat == kNone) {
        player.Seat = FindFreeSeat();
        // Someone already noted for this seat is absent and may return, so we only borrow it. This
        // has to be read before _sitters is overwritten below.
        player.isGuest = player.Seat != kNone && _sitters[static_cast<size_t>(player.Seat)];
    }
    _stays[actorNumber] = {&player, player.Seat, player.isGuest};
    if (player.Seat == kNone) return;
    _sitters[static_cast<size_t>(player.Seat)] = &player;
    // Whoever came later has only had it meanwhile.
    for (auto later = _players.rbegin(); later->get() != &player; ++later) {
        // If A leaves seat 1 and B borrows it, A's return takes it back and B is left without one.
        // B's stay still says 1, so what B drew there keeps its place.
        if ((*later)->Seat == player.Seat) (*later)->Seat = kNone;
    }
    Taken.Raise(player);
}

// Prefers a seat that nobody has had, which counts as 0, then the one whose sitter left first, as
// departures count from 1. Among equals the lowest seat wins. A seat whose sitter is present or
// has finished is never given.
int RoomSeats::FindFreeSeat() const {
    int longestFree = kNone, earliest = INT_MAX;
    for (size_t seat = 0; seat < _sitters.size(); ++seat) {
        const Entry* sitter = _sitters[seat];
        if (sitter && (sitter->isHere || sitter->hasFinished)) continue;
        const int left = sitter ? sitter->departure : 0;
        if (left >= earliest) continue;
        earliest = left;
        longestFree = static_cast<int>(seat);
    }
    return longestFree;
}

// --- and going -------------------------------------------------------------------------------------------------------

void RoomSeats::Leave(int actorNumber) {
    std::erase_if(_claims, [&](const Claim& claim) { return claim.actorNumber == actorNumber; });
    const auto stay = _stays.find(actorNumber);
    // A late farewell of an old connection is ignored: whoever came back as 5 isn't sent away when
    // 2 leaves.
    if (stay == _stays.end() || stay->second.player->ActorNumber != actorNumber) return;
    Entry& player = *stay->second.player;
    player.isHere = false;
    player.departure = ++_departures;
    const auto claim = std::ranges::find(_claims, player.Id, &Claim::id);
    if (claim == _claims.end()) return;
    const int returnedAs = claim->actorNumber;
    if (player.key.empty()) player.key = claim->key;
    // The number is copied out before the claim goes. The claimant then takes over the same entry,
    // and with it the seat and the name.
    _claims.erase(claim);
    SitDown(player, returnedAs);
}

void RoomSeats::LeaveAll() {
    // Must come first, or Leave would let a claimant in at once and the player would be present
    // again.
    _claims.clear();
    for (const auto& player : _players) {
        if (player->isHere) Leave(player->ActorNumber);
    }
}

// From here on FindFreeSeat passes over the seat, even after the player has left.
void RoomSeats::Finish(int actorNumber) {
    if (Sits(actorNumber)) _stays.at(actorNumber).player->hasFinished = true;
}

// --- who is who ------------------------------------------------------------------------------------------------------

bool RoomSeats::Knows(const std::string& id) const {
    return std::ranges::any_of(_players, [&](const auto& player) { return player->Id == id; });
}

const RoomSeats::Player* RoomSeats::Find(int actorNumber) const {
    const auto stay = _stays.find(actorNumber);
    return stay == _stays.end() ? nullptr : stay->second.player;
}

// The seat as it was during that stay, which can differ from where the player sits now. Sits asks
// about the present.
int RoomSeats::SeatOf(int actorNumber) const {
    const auto stay = _stays.find(actorNumber);
    return stay == _stays.end() ? kNone : stay->second.seat;
}

bool RoomSeats::IsGuest(int actorNumber) const {
    const auto stay = _stays.find(actorNumber);
    return stay != _stays.end() && stay->second.isGuest;
}

// The sitter may be absent, and is null for a seat that nobody has had. A seat out of range
// throws.
const RoomSeats::Player* RoomSeats::SitterIn(int seat) const { return _sitters.at(static_cast<size_t>(seat)); }

bool RoomSeats::Sits(int actorNumber) const {
    const Player* player = Find(actorNumber);
    return player && player->ActorNumber == actorNumber && player->Seat != kNone;
}

bool RoomSeats::IsLocal(int actorNumber) const { return _self && Find(actorNumber) == _self; }

// One number for a person through all their connections: someone who came as 2 and returned as 5
// is 2 for both. An unknown number stands for itself.
int RoomSeats::PlayerOf(int actorNumber) const {
    const Player* player = Find(actorNumber);
    return player ? player->FirstActorNumber : actorNumber;
}

}  // namespace quenrel
