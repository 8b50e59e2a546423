// The frames between game and room server, as text and as records.
#pragma once

#include <optional>

#include "Game/RealtimeMultiplayer/Networking/Client/RealtimeRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomPropertySizes.h"

namespace quenrel {

// Any frame of the server's; each type fills a few of the members.
struct ServerFrame {
    std::string type;
    int from = 0, actor = 0, master = 0;
    RoomCall call;
    Properties props;
    RoomPropertySizes sizes;  // of those, or of the room's
    std::optional<bool> open, visible;
    bool begun = false;
    std::string ticket;
    RealtimePlayer player;
    RealtimeRoom room;  // with its players, those who are away, and its master
    std::vector<LobbyRoom> rooms;
    RoomRefusal refusal = RoomRefusal::Invalid;
    std::string message;
    int64_t timeMs = 0;

    // Throws JsonError. What other players have put into properties and arguments never makes it throw.
    static ServerFrame Read(std::string_view text);
};

namespace ClientFrames {

inline constexpr size_t kLargest = 16 << 10;  // in bytes; for more the server closes the connection

inline constexpr const char* kPing = R"({"type":"ping","id":1})";
inline constexpr const char* kLobby = R"({"type":"lobby"})";
inline constexpr const char* kLeave = R"({"type":"leave"})";
inline constexpr const char* kFinishPart = R"({"type":"player","props":{},"finished":true})";

std::string Create(const std::string& name, const RoomOptions& options, const RealtimePlayer& player);
std::string Join(const std::string& name, const std::string& password, const std::string& ticket,
                 const Properties& unless, const RealtimePlayer& player);
std::string RoomProperties(const Properties& changes, bool beginsMatch);
std::string RoomDoors(bool isOpen, bool isVisible);
std::string PlayerProperties(const Properties& changes);
// `to` is "others", "master" or an actor number.
std::string Call(const RoomValue& to, std::string_view method, const std::vector<RoomValue>& arguments);

}  // namespace ClientFrames

}  // namespace quenrel
