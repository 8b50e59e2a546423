// What quenrel-server is told when it is started.
#pragma once

#include <span>

#include "Server/Api/Api.h"

namespace quenrel::server {

struct CommandLine {
    // Throws std::runtime_error with one clear line, which never repeats a database's URL: it may hold a password.
    static CommandLine Parse(std::span<const std::string> arguments);
    static const char* const kHelp;

    bool help = false;
    std::optional<std::string> deletedPlayer;  // a friend code: instead of serving
    std::string host = "127.0.0.1";            // IPv6 without its brackets
    uint16_t port = 7420;
    bool behindProxy = false;
    ApiOptions api;
};

}  // namespace quenrel::server
