/*
 * Plays the game's server for the robot's players. Each running game has a Port: Send only puts
 * its parcels aside, Turn moves the clocks on and lets the ports serve them, and what the server
 * says gathers in _answers. Requests go to Api and lines to Rooms, both built when first needed
 * and dropped by Stop, while the options stay for the next start. Rooms counts in _uptime, which
 * never goes back, and Api in _date, which can.
 */
#include "Game/Robot/LocalServer.h"

#include "Engine/Base/Time.h"
#include "Engine/Data/Shipped.h"

namespace quenrel {

namespace {

using server::UnixMillis;

constexpr UnixMillis kBetweenTicks = 100;
constexpr const char* kIsStopped = "The server is stopped";

// Path and query.
std::string TargetOf(const std::string& url) {
    return url.substr(std::min(url.find('/', url.find("//") + 2), url.size()));
}

}  // namespace

class LocalServer::Port::Line final : public server::IRoomsPeer {
public:
    Line(Port& port, int id) : _port(port), _id(id) {}

    void Send(std::string_view frame) override { _port.Tell(_id, {LineEvent::Kind::Frame, std::string(frame)}); }
    void Close(server::CloseCode code, std::string_view reason) override {
        _port.Tell(_id, {LineEvent::Kind::Closed, std::string(reason), static_cast<int>(code)});
    }

    // Stays 0 until Rooms has admitted the line, as 0 is also the id of a refusal.
    server::Rooms::ConnectionId connection = 0;

private:
    Port& _port;
    int _id;
};

// The count behind the address only grows, so a game that starts again comes from a new one.
LocalServer::Port::Port(LocalServer& server)
    : _server(server), _address("10.0.0." + std::to_string(++server._portsEver)) {
    _server._ports.push_back(this);
}

LocalServer::Port::~Port() {
    // What the game sent just before its end still reaches the server; only then do its lines
    // drop.
    Serve();
    for (const auto& [id, line] : _lines) _server.Rooms().Disconnect(line->connection, _server._uptime);
    std::erase(_server._ports, this);
}

void LocalServer::Port::Send(Parcels parcels) { std::ranges::move(parcels, std::back_inserter(_sent)); }

void LocalServer::Port::Serve() {
    // Takes the list away first, so that the loop can't be upset by parcels that arrive while it
    // runs. Frames for a line that is gone are dropped without a word.
    for (Parcel& parcel : std::exchange(_sent, {})) {
        const auto line = _lines.find(parcel.id);
        if (parcel.kind == Parcel::Kind::Request) {
            Ask(std::move(parcel));
        } else if (parcel.kind == Parcel::Kind::Connect) {
            Connect(parcel);
        } else if (line != _lines.end() && parcel.kind == Parcel::Kind::Frame) {
            _server.Rooms().Receive(line->second->connection, parcel.text, _server._uptime);
        } else if (line != _lines.end()) {
            _server.Rooms().Disconnect(line->second->connection, _server._uptime);
            _lines.erase(line);
        }
    }
}

void LocalServer::Port::Ask(Parcel request) {
    const int id = request.id;
    if (!_server._isRunning) return Answer({.kind = Parcel::Kind::NoAnswer, .id = id, .text = kIsStopped});
    // Noted before the call, because the response may come within it, and Answer then strikes the
    // id out again.
    _unanswered.insert(id);
    _server.Api().Handle(
        {request.method, TargetOf(request.url), request.headers["Authorization"], request.headers["X-Device-Token"],
         std::move(request.text), _address},
        _server._date, [self = Ref<Port>(this), id](server::Response response) {
            // The response may also come after the game has ended and its port is gone.
            if (!self) return;
            self->Answer(
                {.kind = Parcel::Kind::Answer, .id = id, .text = std::move(response.body), .code = response.status});
        });
}

void LocalServer::Port::Connect(const Parcel& request) {
    constexpr std::string_view kRooms = "/v1/rooms/", kVersion = "?version=";
    if (!_server._isRunning) return Tell(request.id, {LineEvent::Kind::Refused, kIsStopped});
    const std::string target = TargetOf(request.url);
    // With the target /v1/rooms/eu?version=7 the region is eu and the version 7. Without a version
    // the query starts at the end of the text, and the version is empty.
    const size_t query = std::min(target.find(kVersion), target.size());
    const server::Rooms::Origin origin{
        target.starts_with(kRooms) ? target.substr(kRooms.size(), query - kRooms.size()) : "",
        target.substr(std::min(query + kVersion.size(), target.size())), _address};

    // On the heap, because Rooms gets a reference to the line, which must still hold after the
    // move into _lines.
    auto line = std::make_unique<Line>(*this, request.id);
    Tell(request.id, {LineEvent::Kind::Opened});  // before the welcome
    const server::Rooms::Admission admission = _server.Rooms().Connect(origin, *line, _server._uptime);
    if (admission.id == 0) {
        // Takes back the Opened told above. This relies on Connect sending nothing to a peer it
        // refuses, or the last answer would be another one.
        _answers.pop_back();
        return Tell(request.id, {LineEvent::Kind::Refused, "The server has refused", admission.status});
    }
    line->connection = admission.id;
    _lines[request.id] = std::move(line);
}

void LocalServer::Port::Answer(Parcel answer) {
    _unanswered.erase(answer.id);
    _answers.push_back(std::move(answer));
}

void LocalServer::Port::Tell(int line, LineEvent event) {
    _answers.push_back({.kind = Parcel::Kind::Event,
                        .id = line,
                        .text = std::move(event.text),
                        .code = event.code,
                        .event = event.kind});
}

void LocalServer::Port::LoseServer() {
    // Walks over a copy, since Answer erases from the set itself.
    for (const int id : std::set(_unanswered)) Answer({.kind = Parcel::Kind::NoAnswer, .id = id, .text = kIsStopped});
    for (const auto& [id, line] : std::exchange(_lines, {})) line->Close(server::CloseCode::GoingAway, kIsStopped);
}

LocalServer::LocalServer(Path data) {
    options.data = std::move(data);
    options.shippedObjects = ShippedFolder("Recordings");
}

LocalServer::~LocalServer() = default;

// Built on first use, so changes to the options count until then, and again after a Stop.
server::Api& LocalServer::Api() {
    if (!_api) _api = std::make_unique<server::Api>(options);
    return *_api;
}

server::Rooms& LocalServer::Rooms() {
    if (_rooms) return *_rooms;
    server::RoomsOptions rooms{.regions = {}, .limits = options.limits};
    for (const server::Region& region : options.regions) {
        // Only regions without a url of their own are served here.
        if (region.url.empty()) rooms.regions.push_back(region.code);
    }
    _rooms = std::make_unique<server::Rooms>(rooms);
    return *_rooms;
}

// The date follows the wall clock wherever that is set, and never moves slower than test time: waits end on time even
// while the wall clock is the real one.
void LocalServer::ReadClocks() {
    _elapsed += std::max(0.0, Time::RealNow() - _gameTime);  // a game that starts again counts from nought
    _gameTime = Time::RealNow();
    // Rounds the sum and not each step, so no fractions get lost: three steps of 16.67 ms give 17,
    // 16 and 17, together 50.
    const UnixMillis passed = std::llround(_elapsed * 1000) - _uptime;
    _uptime += passed;
    const UnixMillis wallClock = (WallClock::UtcNow() - kUnixEpochTicks) / (kTicksPerSecond / 1000);
    // A wall clock that was set back takes the date with it. If it stands still at 1000 while 100
    // ms pass, the date moves on to 1100; if it jumps to 5000, the date follows.
    _date = wallClock < _wallClock ? wallClock : std::max(wallClock, _date + passed);
    _wallClock = wallClock;
}

void LocalServer::Turn() {
    const UnixMillis before = _uptime;
    ReadClocks();
    // True when a multiple of the beat lies between the two times: with a beat of 100, from 190 to
    // 210 but not from 210 to 290. A long step over several beats counts once.
    const auto hasPassed = [&](UnixMillis beat) { return _uptime / beat != before / beat; };
    for (Port* port : _ports) {
        port->Serve();
        if (!hasPassed(server::kPingAfterSilence)) continue;
        for (const auto& [id, line] : port->_lines) port->Tell(id, {LineEvent::Kind::Alive});
    }
    if (!hasPassed(kBetweenTicks)) return;
    if (_api) _api->Tick(_date);
    if (_rooms) _rooms->Tick(_uptime);
}

void LocalServer::Stop() {
    _isRunning = false;
    _api.reset();
    // Rooms must go before the ports lose their lines, because it refers to them.
    _rooms.reset();
    for (Port* port : _ports) port->LoseServer();
}

void LocalServer::Start() { _isRunning = true; }

void LocalServer::ApproveUploads() {
    namespace fs = std::filesystem;
    const Path objects = options.data / "objects";
    for (const auto& [from, to] : {std::pair{"player_drawings", "Drawings"}, {"player_battles", "dadi_zaze_battles"}}) {
        if (!Files::Exists(objects / from)) continue;
        // Lists all uploads before the first is moved, since a folder that changes during the walk
        // may show files twice or not at all.
        const std::vector<fs::directory_entry> uploads(fs::recursive_directory_iterator(objects / from), {});
        for (const fs::directory_entry& upload : uploads) {
            if (!upload.is_regular_file()) continue;
            // Keeps the path below the folder: a/b.png in player_drawings becomes a/b.png in
            // Drawings.
            const Path approved = objects / to / upload.path().lexically_relative(objects / from);
            fs::create_directories(approved.parent_path());
            fs::rename(upload, approved);
        }
    }
}

}  // namespace quenrel
