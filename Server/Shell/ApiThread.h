// The one thread that may wait for disk and database, so that no connection and no room ever does.
#pragma once

#include <condition_variable>
#include <thread>

#include "Server/Common/Http.h"
#include "Server/Sockets/Quota.h"
#include "Server/Sockets/Turns.h"

namespace quenrel::server {

// Api's two calls, with the time left to whoever fills them in.
struct Backend {
    std::function<void(const Request&, Reply)> handle;
    std::function<void()> tick;
};

class ApiThread {
public:
    explicit ApiThread(Backend backend);
    ~ApiThread();  // finishes the request in hand and forgets the others

    // False when too much waits already, of all or of this address. The reply comes on this thread.
    bool Submit(Request request, Reply reply);

private:
    struct Job {
        Request request;
        Reply reply;
        Quota::Share waiting;
    };

    void Run();

    const Backend _backend;
    std::mutex _mutex;
    std::condition_variable _wake;
    Quota _waiting;
    Turns<Job> _jobs;
    bool _stopping = false;
    std::thread _thread;
};

}  // namespace quenrel::server
