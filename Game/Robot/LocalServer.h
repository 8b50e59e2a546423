// The real server's library without its sockets, on the game's clock: for tests and robot scripts.
// It touches no disk before the first request.
#pragma once

#include <set>

#include "Engine/Data/Files.h"
#include "Game/Robot/Parcel.h"
#include "Server/Api/Api.h"
#include "Server/Rooms/Rooms.h"

namespace quenrel {

class LocalServer {
public:
    // Where one game is plugged in. Ending it ends that game's lines, as a killed process does.
    class Port : public Object {
    public:
        explicit Port(LocalServer& server);
        ~Port() override;

        void Send(Parcels parcels);  // the server takes them in its next turn
        Parcels TakeAnswers() { return std::exchange(_answers, {}); }

    private:
        friend class LocalServer;
        class Line;

        void Serve();
        void Ask(Parcel request);
        void Connect(const Parcel& request);
        void Answer(Parcel answer);
        void Tell(int line, LineEvent event);
        void LoseServer();

        LocalServer& _server;
        const std::string _address;
        Parcels _sent, _answers;
        std::set<int> _unanswered;
        std::map<int, std::unique_ptr<Line>> _lines;
    };

    explicit LocalServer(Path data);
    ~LocalServer();  // after its ports

    server::ApiOptions options;  // they hold from the next start, which at first is the first request

    void Turn();  // serves all ports in their order, and lets time pass
    void Stop();  // it keeps its data
    void Start();
    void ApproveUploads();  // moves them to where opponents come from

private:
    void ReadClocks();
    server::Api& Api();
    server::Rooms& Rooms();

    bool _isRunning = true;
    std::unique_ptr<server::Api> _api;
    std::unique_ptr<server::Rooms> _rooms;
    std::vector<Port*> _ports;
    int _portsEver = 0;
    double _gameTime = 0, _elapsed = 0;
    server::UnixMillis _wallClock = 0, _date = 0, _uptime = 0;
};

}  // namespace quenrel
