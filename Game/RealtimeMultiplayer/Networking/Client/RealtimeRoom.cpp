/*
 * Keeps a room's two maps in step and answers what needs both of them. Those present are stored
 * under the actor number of their stay, those away under the number that outlasts it, so SitDown
 * and GetUp change the key as they move somebody across.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"

#include <algorithm>

namespace quenrel {

namespace {

constexpr size_t kLargestRoom = 1 << 20;  // in bytes

// A key "map" with the text "desert" counts sizeof value + 3 + 6; a number or flag adds nothing
// beyond the fixed size.
size_t SizeOf(const Properties& properties) {
    size_t size = 0;
    for (const auto& [key, value] : properties) {
        const auto* text = std::get_if<std::string>(&value);
        size += sizeof value + key.size() + (text ? text->size() : 0);
    }
    return size;
}

}  // namespace

const RealtimePlayer* RealtimeRoom::FindMember(int number) const {
    const auto here = std::ranges::find(Players, number, [](const auto& entry) { return entry.second.Number; });
    if (here != Players.end()) return &here->second;
    const auto away = Away.find(number);
    return away == Away.end() ? nullptr : &away->second;
}

std::map<int, int> RealtimeRoom::SeatsByOwner() const {
    std::map<int, int> seats;
    for (const auto* players : {&Players, &Away}) {
        for (const auto& [_, player] : *players) {
            // A guest's seat is left out, since it belongs to somebody else.
            if (!player.IsGuest) seats[player.Number] = player.Seat;
        }
    }
    return seats;
}

bool RealtimeRoom::IsTooLarge() const {
    size_t size = SizeOf(CustomProperties);
    for (const auto* players : {&Players, &Away}) {
        for (const auto& [_, player] : *players) {
            size += sizeof player + player.NickName.size() + SizeOf(player.CustomProperties);
        }
    }
    return size > kLargestRoom;
}

void RealtimeRoom::SitDown(const RealtimePlayer& player) {
    std::erase_if(Players, [&](const auto& entry) { return entry.second.Number == player.Number; });  // it still hung
    // An absent guest gives way to whoever takes the seat, an absent owner to a new owner but not
    // to a guest.
    std::erase_if(Away, [&](const auto& entry) {
        const RealtimePlayer& other = entry.second;
        return other.Number == player.Number || (other.Seat == player.Seat && (other.IsGuest || !player.IsGuest));
    });
    Players[player.ActorNumber] = player;
}

void RealtimeRoom::GetUp(const RealtimePlayer& player) {
    // `player` must not refer into Players: its entry goes here, and its seat is read afterwards.
    Players.erase(player.ActorNumber);
    const auto hasTheirSeat = [&](const auto& entry) { return entry.second.Seat == player.Seat; };
    if (std::ranges::any_of(Players, hasTheirSeat)) return;  // and they had to go
    RealtimePlayer& away = Away[player.Number] = player;
    away.ActorNumber = 0;
}

}  // namespace quenrel
