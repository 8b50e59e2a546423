// A connection that speaks HTTP: one request at a time, each with its time limit, until it ends or becomes a WebSocket.
#pragma once

#include "Server/Common/Refusal.h"
#include "Server/Shell/ApiThread.h"
#include "Server/Shell/HttpText.h"
#include "Server/Shell/SharedRooms.h"
#include "Server/Sockets/Quota.h"

namespace quenrel::server {

// What all of them share.
struct HttpContext {
    ApiThread& api;
    SharedRooms& rooms;
    Quota& unfinished;  // bytes of requests that are not whole yet
    bool behindProxy;
};

class HttpConnection final : public Connection, public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(std::shared_ptr<Wire> wire, std::string address, Loop& loop, const HttpContext& context);
    ~HttpConnection() override { *_hungUp = true; }

    void OnBytes(std::string_view bytes) override;
    void OnEnd() override;
    void OnDrained() override;
    void OnStopping() override;

private:
    enum class Step { Idle, Reading, Asking, Answering };

    void CheckTime(UnixMillis now) override;
    void Begin(Step step);
    void Read();
    std::string AddressOf(const Arrived& arrived) const;
    void Dispatch(Arrived arrived);
    void Upgrade(const Arrived& arrived);
    void Answer(const Response& response);
    void Refuse(const Refusal& refusal);  // and closes: where the next request would begin is not known

    Loop& _loop;
    const HttpContext _context;
    const std::string _peer;  // its address, which may be a proxy's
    const std::shared_ptr<std::atomic<bool>> _hungUp = std::make_shared<std::atomic<bool>>(false);
    std::string _input;
    std::optional<RequestReader> _reader;
    Quota::Share _unfinished;
    Step _step = Step::Idle;
    UnixMillis _since = 0;
    bool _keepAlive = false, _headOnly = false, _continued = false, _stopping = false;
};

}  // namespace quenrel::server
