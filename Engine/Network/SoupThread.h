// The thread on which all real sockets live. It is not one of the workers, which a step of test time waits for.
#pragma once

#include <libsoup/soup.h>

#include <functional>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

namespace quenrel {

struct GUnref {
    void operator()(void* object) const { g_object_unref(object); }
};
template <class T>
using GOwned = std::unique_ptr<T, GUnref>;

class SoupThread {
public:
    // A request or a line. It is kept from Start until it calls Finish, since the library's callbacks point at it.
    class Job : public std::enable_shared_from_this<Job> {
    public:
        virtual ~Job() = default;
        virtual void Begin(SoupThread& thread) = 0;
        virtual void Abort() = 0;  // it finishes without waiting for the other side
    };

    SoupThread();
    ~SoupThread();  // only once it has ended
    // Aborts what is under way. False if it hasn't ended within a second: a server that sends without a pause keeps it.
    bool End();

    // From any thread, in order.
    void Post(std::function<void()> action);
    void Start(std::shared_ptr<Job> job);

    // On the thread itself.
    SoupSession* SessionFor(SoupMessage* message);
    void Finish(Job& job) { _jobs.erase(job.shared_from_this()); }

private:
    struct Road {
        bool isNear, isSecure;
        auto operator<=>(const Road&) const = default;
    };
    void Run();
    void EndJobs();
    GOwned<SoupSession> MakeSession(Road road) const;

    const std::string _authoritiesFile;
    GMainContext* const _context = g_main_context_new();
    std::mutex _mutex;
    std::vector<std::function<void()>> _posted;

    bool _isEnding = false;
    std::map<Road, GOwned<SoupSession>> _sessions;
    std::set<std::shared_ptr<Job>> _jobs;
    std::future<void> _running;
};

}  // namespace quenrel
