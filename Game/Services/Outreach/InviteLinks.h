// The links that we make. They lead to the web host that is set, else to the server's page, which opens the game.
// The game's own server has no page that others could reach: then they open the game directly.
#pragma once

#include <string>

namespace quenrel {

class IGameServer;
struct Settings;

class InviteLinks {
public:
    InviteLinks(const Settings* settings, IGameServer* server) : _settings(settings), _server(server) {}

    std::string JoinUrl() const;  // "https://host/join"
    std::string Room(const std::string& inviteCode, const std::string& password, const std::string& drawingId) const;

private:
    const Settings* _settings;
    IGameServer* _server;
};

class FriendInviteLinkBuilder {
public:
    explicit FriendInviteLinkBuilder(InviteLinks* links) : _links(links) {}

    std::string BaseUrl() const { return _links->JoinUrl() + "/?friendCode="; }
    std::string Build(const std::string& friendCode) const;

    // "jqab12cd" and "--AB12CD" are "JQ-AB12CD"; a blank code is empty.
    static std::string NormalForm(const std::string& friendCode);

private:
    InviteLinks* _links;
};

}  // namespace quenrel
