#include "Server/Storage/PostgresConnection.h"

#include <poll.h>

namespace quenrel::server {

namespace {

using Clock = std::chrono::steady_clock;

constexpr Oid kBigint = 20, kText = 25;

// The lines after the first may quote values.
DatabaseError ErrorFrom(std::string_view why) {
    return DatabaseError("Can't use the database: " + std::string(why.substr(0, why.find('\n'))));
}

// A password with a bare / or @ is taken in part for the port, the host or the database's name.
bool IsMisread(const PQconninfoOption* options) {
    for (const PQconninfoOption* option = options; option->keyword; ++option) {
        const std::string_view key = option->keyword, value = option->val ? option->val : "";
        const bool isSocket = key == "host" && (value.starts_with('/') || value.starts_with('@'));
        if ((key == "host" || key == "dbname") && !isSocket && value.find('@') != value.npos) return true;
        if (key == "port" && value.find_first_not_of("0123456789,") != value.npos) return true;
    }
    return false;
}

}  // namespace

PostgresConnection::PostgresConnection(const std::string& url) {
    // libpq's own complaints would quote the URL, with its password.
    PQconninfoOption* parsed = PQconninfoParse(url.c_str(), nullptr);
    if (!parsed) Break("that is no PostgreSQL URL");
    const bool misread = IsMisread(parsed);
    PQconninfoFree(parsed);
    if (misread) Break("in the URL's password write %2F for / and %40 for @, and the port in digits");

    const char* keys[] = {"dbname", "client_encoding", "fallback_application_name", nullptr};
    const char* values[] = {url.c_str(), "UTF8", "quenrel-server", nullptr};
    _connection.reset(PQconnectStartParams(keys, values, true));
    if (PQstatus(_connection.get()) == CONNECTION_BAD) Break(PQerrorMessage(_connection.get()));
    PQsetNoticeProcessor(_connection.get(), [](void*, const char*) {}, nullptr);
}

bool PostgresConnection::Connect(Patience patience) {
    const Deadline deadline = Clock::now() + patience;
    while (_connecting != PGRES_POLLING_OK) {
        if (!WaitFor(_connecting == PGRES_POLLING_READING ? POLLIN : POLLOUT, deadline)) return false;
        _connecting = PQconnectPoll(_connection.get());
        if (_connecting == PGRES_POLLING_FAILED) Break(PQerrorMessage(_connection.get()));
    }
    PQsetnonblocking(_connection.get(), true);
    return true;
}

PostgresConnection::Result PostgresConnection::Run(Sql sql, SqlValues values, Patience patience) {
    const Deadline deadline = Clock::now() + patience;
    std::vector<Oid> types;
    std::vector<std::string> texts;
    for (const auto& value : values) {
        const auto* text = std::get_if<std::string_view>(&value);
        types.push_back(text ? kText : kBigint);
        texts.push_back(text ? std::string(*text) : std::to_string(std::get<int64_t>(value)));
    }
    std::vector<const char*> pointers;
    for (const std::string& text : texts) pointers.push_back(text.c_str());
    const int count = static_cast<int>(values.size());

    if (!_prepared.contains(sql.text)) {
        const std::string name = std::to_string(_prepared.size());
        Finish(PQsendPrepare(_connection.get(), name.c_str(), sql.text, count, types.data()), deadline);
        _prepared[sql.text] = name;
    }
    const char* name = _prepared[sql.text].c_str();
    return Finish(PQsendQueryPrepared(_connection.get(), name, count, pointers.data(), nullptr, nullptr, 0), deadline);
}

std::vector<std::string> PostgresConnection::TakeNotifications() {
    if (!PQconsumeInput(_connection.get())) Break(PQerrorMessage(_connection.get()));
    std::vector<std::string> words;
    while (PGnotify* notification = PQnotifies(_connection.get())) {
        words.emplace_back(notification->extra);
        PQfreemem(notification);
    }
    return words;
}

void PostgresConnection::Break(std::string_view why) {
    _broken = true;
    throw ErrorFrom(why);
}

bool PostgresConnection::WaitFor(short events, Deadline deadline) const {
    for (pollfd socket{PQsocket(_connection.get()), events, 0};;) {
        const Patience left = std::max(std::chrono::ceil<Patience>(deadline - Clock::now()), Patience(0));
        const int ready = poll(&socket, 1, static_cast<int>(left.count()));
        if (ready >= 0 || errno != EINTR) return ready > 0;
    }
}

PostgresConnection::Result PostgresConnection::Finish(int sent, Deadline deadline) {
    PGconn* connection = _connection.get();
    if (!sent) Break(PQerrorMessage(connection));
    Result result;
    for (;;) {
        const int unsent = PQflush(connection);
        if (unsent < 0) Break(PQerrorMessage(connection));
        if (unsent || PQisBusy(connection)) {
            if (!WaitFor(unsent ? POLLIN | POLLOUT : POLLIN, deadline)) Break("it doesn't answer");
            if (!PQconsumeInput(connection)) Break(PQerrorMessage(connection));
        } else if (PGresult* next = PQgetResult(connection)) {
            result.reset(next);
        } else {
            break;
        }
    }
    if (PQstatus(connection) == CONNECTION_BAD) Break(PQerrorMessage(connection));
    const ExecStatusType status = PQresultStatus(result.get());
    if (status != PGRES_COMMAND_OK && status != PGRES_TUPLES_OK) throw ErrorFrom(PQresultErrorMessage(result.get()));
    return result;
}

}  // namespace quenrel::server
