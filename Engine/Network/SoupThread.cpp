#include "Engine/Network/SoupThread.h"

#include <chrono>
#include <thread>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

constexpr int kConnections = 32;  // the library's two a host would make calls queue behind a poll and an upload

// This machine or its local network, which no proxy could reach for us.
bool IsNear(std::string_view host) {
    if (const GOwned<GInetAddress> address{g_inet_address_new_from_string(std::string(host).c_str())}) {
        const bool isUniqueLocal = host.starts_with("fd");
        return isUniqueLocal || g_inet_address_get_is_loopback(address.get()) ||
               g_inet_address_get_is_site_local(address.get()) || g_inet_address_get_is_link_local(address.get());
    }
    for (const char* ending : {".localhost", ".local", ".lan", ".internal", ".home.arpa"}) {
        if (host.ends_with(ending)) return true;
    }
    return host.find('.') == std::string_view::npos;
}

std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

}  // namespace

SoupThread::SoupThread()
    : _authoritiesFile(Variable("SSL_CERT_FILE")), _running(std::async(std::launch::async, [this] { Run(); })) {}

SoupThread::~SoupThread() { g_main_context_unref(_context); }

bool SoupThread::End() {
    Post([this] { _isEnding = true; });
    return _running.wait_for(std::chrono::seconds(1)) == std::future_status::ready;
}

void SoupThread::Post(std::function<void()> action) {
    const std::lock_guard lock(_mutex);
    if (_posted.empty()) g_main_context_wakeup(_context);
    _posted.push_back(std::move(action));
}

void SoupThread::Start(std::shared_ptr<Job> job) {
    Post([this, job] {
        _jobs.insert(job);
        job->Begin(*this);
    });
}

void SoupThread::Run() {
    g_main_context_push_thread_default(_context);
    for (;;) {
        std::unique_lock lock(_mutex);
        const auto actions = std::exchange(_posted, {});
        lock.unlock();
        for (const auto& action : actions) action();
        if (_isEnding) break;
        g_main_context_iteration(_context, actions.empty());
    }
    EndJobs();
    g_main_context_pop_thread_default(_context);
}

void SoupThread::EndJobs() {
    for (const std::shared_ptr<Job>& job : std::set(_jobs)) job->Abort();
    // What can't be cancelled, such as the search for a proxy, is left behind: quitting doesn't wait.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(200);
    while (std::chrono::steady_clock::now() < end) {
        if (g_main_context_iteration(_context, false)) continue;
        if (_jobs.empty()) break;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    {
        const std::lock_guard lock(_mutex);
        _posted.clear();
    }
    _sessions.clear();
}

SoupSession* SoupThread::SessionFor(SoupMessage* message) {
    GUri* uri = soup_message_get_uri(message);
    const std::string_view scheme = g_uri_get_scheme(uri);
    const Road road{IsNear(g_uri_get_host(uri)), scheme == "https" || scheme == "wss"};
    GOwned<SoupSession>& session = _sessions[road];
    if (!session) session = MakeSession(road);
    return session.get();
}

GOwned<SoupSession> SoupThread::MakeSession(Road road) const {
    GOwned<SoupSession> session(soup_session_new_with_options(
        "max-conns", kConnections, "max-conns-per-host", kConnections, "timeout", 0, "user-agent", "Quenrel", nullptr));
    if (road.isNear) soup_session_set_proxy_resolver(session.get(), nullptr);
    // A packed frame could unpack to any size.
    soup_session_remove_feature_by_type(session.get(), SOUP_TYPE_WEBSOCKET_EXTENSION_MANAGER);
    // All those certificates take memory, which isn't to be spent on a game that only speaks to its own server.
    if (!road.isSecure || _authoritiesFile.empty()) return session;
    if (const GOwned<GTlsDatabase> authorities{g_tls_file_database_new(_authoritiesFile.c_str(), nullptr)}) {
        soup_session_set_tls_database(session.get(), authorities.get());
    } else {
        LogWarning("Can't read the certificates in " + _authoritiesFile);
    }
    return session;
}

}  // namespace quenrel
