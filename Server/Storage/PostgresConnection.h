// One connection to PostgreSQL that never waits without a limit. Once it is broken it stays so.
#pragma once

#include <chrono>
#include <unordered_map>

#include "Server/Storage/Libpq.h"

namespace quenrel::server {

class PostgresConnection {
public:
    using Patience = std::chrono::milliseconds;
    using Result = std::unique_ptr<PGresult, decltype(PQclear)>;

    explicit PostgresConnection(const std::string& url);  // begins to connect

    bool Connect(Patience patience);  // goes on with it; false when it needs more time
    Result Run(Sql sql, SqlValues values, Patience patience);
    std::vector<std::string> TakeNotifications();
    bool IsBroken() const { return _broken; }

private:
    using Deadline = std::chrono::steady_clock::time_point;

    [[noreturn]] void Break(std::string_view why);
    bool WaitFor(short events, Deadline deadline) const;
    Result Finish(int sent, Deadline deadline);

    std::unique_ptr<PGconn, decltype(PQfinish)> _connection;
    PostgresPollingStatusType _connecting = PGRES_POLLING_WRITING;
    bool _broken = false;
    std::unordered_map<const char*, std::string> _prepared;  // their names
};

}  // namespace quenrel::server
