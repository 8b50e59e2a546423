#include "Server/Shell/CommandLine.h"

#include <charconv>

#include "Engine/Data/Files.h"

namespace quenrel::server {

const char* const CommandLine::kHelp =
    R"(quenrel-server [--listen HOST:PORT] [--data DIR] [--database URL] [--region CODE[=URL]]...
               [--behind-proxy] [--no-limits]
quenrel-server --delete-player CODE [--data DIR] [--database URL]

Accounts, friends, invitations, recordings and rooms for Quenrel: HTTP and WebSocket on one port.

  --listen HOST:PORT   default 127.0.0.1:7420; 0.0.0.0 or [::] for all networks; port 0 picks a free one
  --data DIR           where all is kept; default ~/.local/share/quenrel-server
  --database URL       PostgreSQL, shared by any number of servers, instead of one SQLite file in DIR;
                       DIR/objects is then a shared folder. Also QUENREL_DATABASE
  --region CODE        serves this region's rooms here; default eu
  --region CODE=URL    names a region that is served elsewhere: us=wss://us.example.org/v1/rooms/us
  --behind-proxy       believes the last entry of X-Forwarded-For; only behind a reverse proxy
  --no-limits          doesn't count tries by address or player; sizes and times stay bounded
  --delete-player CODE deletes the account with this friend code, the profile's Support ID, and all its uploads,
                       approved or not; then it ends. The server may be running
  --help               this text

Once it answers it prints one line, "listening on http://HOST:PORT". SIGTERM ends it in good order within 2 s,
with exit code 0. A port that is taken, a folder that can't be written or a database that isn't there ends it
with one line that says so, and exit code 1.
)";

namespace {

Path DefaultData() {
    const auto namesAFolder = [](const char* variable) {
        const char* value = std::getenv(variable);
        return value && *value == '/';
    };
    // A bare service has neither, and would keep its players in /tmp.
    if (!namesAFolder("XDG_DATA_HOME") && !namesAFolder("HOME"))
        throw std::runtime_error("There is no HOME: say with --data where all is kept");
    return Files::DataFolder() += "-server";
}

void ReadListen(const std::string& value, CommandLine& line) {
    const size_t colon = value.rfind(':');
    const char* end = value.data() + value.size();
    const auto read = std::from_chars(value.data() + (colon + 1), end, line.port);
    if (colon == 0 || colon == value.npos || read.ec != std::errc() || read.ptr != end)
        throw std::runtime_error("--listen takes HOST:PORT, such as 127.0.0.1:7420");
    line.host = value.substr(0, colon);
    if (line.host.starts_with('[') && line.host.ends_with(']')) line.host = line.host.substr(1, colon - 2);
}

void ReadRegion(const std::string& value, std::vector<Region>& regions) {
    const size_t sign = value.find('=');
    const Region region{value.substr(0, sign), sign == value.npos ? "" : value.substr(sign + 1)};
    const auto fitsAPath = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    if (region.code.empty() || !std::ranges::all_of(region.code, fitsAPath) ||
        (sign != value.npos && !region.url.starts_with("ws://") && !region.url.starts_with("wss://")))
        throw std::runtime_error("--region takes a code such as eu, or us=wss://us.example.org/v1/rooms/us");
    if (std::ranges::count(regions, region.code, &Region::code) > 0)
        throw std::runtime_error("The region " + region.code + " is named twice");
    regions.push_back(region);
}

}  // namespace

CommandLine CommandLine::Parse(std::span<const std::string> arguments) {
    CommandLine line;
    if (const char* database = std::getenv("QUENREL_DATABASE")) line.api.database = database;
    std::vector<Region> regions;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        const auto value = [&] {
            if (++i == arguments.size()) throw std::runtime_error(word + " needs a value; see --help");
            return arguments[i];
        };
        if (word == "--listen") {
            ReadListen(value(), line);
        } else if (word == "--data") {
            line.api.data = value();
        } else if (word == "--database") {
            line.api.database = value();
        } else if (word == "--region") {
            ReadRegion(value(), regions);
        } else if (word == "--behind-proxy") {
            line.behindProxy = true;
        } else if (word == "--no-limits") {
            line.api.limits = false;
        } else if (word == "--delete-player") {
            line.deletedPlayer = value();
        } else if (word == "--help") {
            line.help = true;
        } else {
            throw std::runtime_error("There is no option " + word.substr(0, word.find_first_of("=:")) + "; see --help");
        }
    }
    if (!regions.empty()) line.api.regions = regions;
    if (line.api.data.empty() && !line.help) line.api.data = DefaultData();
    return line;
}

}  // namespace quenrel::server
