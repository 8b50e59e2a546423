// While the database is away every statement fails at once, and Mend looks for it on the side. So only one request
// ever waits for a silent database, and no transaction goes on over a new connection.
#include "Engine/Base/Log.h"
#include "Server/Storage/PostgresConnection.h"

namespace quenrel::server {

namespace {

using namespace std::chrono_literals;

constexpr PostgresConnection::Patience kAtStart = 5s, kForSteps = 60s, kForStatement = 2s, kOnTheSide = 5ms;
constexpr UnixMillis kBetweenAttempts = 250, kLongestAttempt = 5000;

struct Row final : IRow {
    Row(const PGresult* result, int index) : result(result), index(index) {}

    std::string_view Text(int column) const override {
        return {PQgetvalue(result, index, column), static_cast<size_t>(PQgetlength(result, index, column))};
    }
    int64_t Number(int column) const override { return std::atoll(PQgetvalue(result, index, column)); }

    const PGresult* result;
    int index;
};

class Postgres final : public IDatabase {
public:
    Postgres(const std::string& url, std::span<const Step> steps) : _url(url), _connection(std::in_place, url) {
        if (!_connection->Connect(kAtStart)) throw DatabaseError("Can't use the database: it doesn't answer");
        _inSession = true;
        InTransaction(*this, [&] {
            // Servers that start together would make the same tables at once.
            Run("SELECT pg_advisory_xact_lock(7420)");
            TakeSteps(*this, steps);
        });
        BeginSession();
    }

    void Begin() override { Run("BEGIN"); }

    int Each(Sql sql, SqlValues values, const Reader& read) override {
        if (!IsThere()) throw DatabaseError("The database is away");
        const PostgresConnection::Result result = _connection->Run(sql, values, _patience);
        for (int i = 0; i < PQntuples(result.get()); ++i) read(Row(result.get(), i));
        return std::atoi(PQcmdTuples(result.get()));
    }

    void Announce(std::string_view word) override { Run("SELECT pg_notify('quenrel', $1)", {word}); }

    std::vector<std::string> TakeAnnounced() override {
        return IsThere() ? _connection->TakeNotifications() : std::vector<std::string>();
    }

    std::optional<int64_t> OutsideChanges() override { return std::nullopt; }

    void Mend(UnixMillis now) override {
        try {
            if (!IsThere()) LookForIt(now);
        } catch (const DatabaseError&) {
            Drop();
        }
    }

    void CheckHealth() override { Run("SELECT 1"); }

    void RollBack() noexcept override {
        try {
            Run("ROLLBACK");
        } catch (const DatabaseError&) {
            Drop();  // which rolls back as well
        }
    }

private:
    bool IsThere() const { return _inSession && !_connection->IsBroken(); }

    void Drop() {
        _connection.reset();
        _inSession = false;
    }

    void BeginSession() {
        // A server that hangs must not keep players locked for the others.
        _connection->Run("SET idle_in_transaction_session_timeout = '5s'", {}, kForStatement);
        _connection->Run("SET lock_timeout = '1500ms'", {}, kForStatement);
        _connection->Run("LISTEN quenrel", {}, kForStatement);
        _patience = kForStatement;
        _inSession = true;
    }

    void LookForIt(UnixMillis now) {
        const UnixMillis sinceAttempt = std::abs(now - _attempted);
        if (_inSession || sinceAttempt >= kLongestAttempt) Drop();
        if (!_connection) {
            if (sinceAttempt < kBetweenAttempts) return;
            _attempted = now;
            _connection.emplace(_url);
        }
        if (!_connection->Connect(kOnTheSide)) return;
        BeginSession();
        LogInfo("The database is back");
    }

    std::string _url;
    std::optional<PostgresConnection> _connection;
    PostgresConnection::Patience _patience = kForSteps;  // until the first session begins
    bool _inSession = false;
    UnixMillis _attempted = 0;
};

}  // namespace

std::unique_ptr<IDatabase> OpenPostgres(const std::string& url, std::span<const Step> steps) {
    return std::make_unique<Postgres>(url, steps);
}

}  // namespace quenrel::server
