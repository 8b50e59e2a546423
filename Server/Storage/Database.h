// SQLite or PostgreSQL, spoken to in one SQL text:
//
//   database.Each("SELECT name FROM players WHERE id = $1", {id}, [&](const IRow& row) { name = row.Text(0); });
//
// Every failure, a database that is away or a disk that is full, throws DatabaseError.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "Server/Common/Http.h"

namespace quenrel::server {

struct DatabaseError : std::runtime_error {  // one line, without any value or password
    using std::runtime_error::runtime_error;
};

// Known when the program is built, so nothing from outside can become part of it. Its address finds it prepared.
struct Sql {
    consteval Sql(const char* text) : text(text) {}
    const char* text;
};

using SqlValues = std::initializer_list<std::variant<int64_t, std::string_view>>;  // for $1, $2, ...

class IRow {
public:
    virtual std::string_view Text(int column) const = 0;  // good until the next row
    virtual int64_t Number(int column) const = 0;

protected:
    ~IRow() = default;
};

class IDatabase {
public:
    using Reader = std::function<void(const IRow&)>;

    virtual ~IDatabase() = default;

    virtual void Begin() = 0;  // a transaction that is going to write; InTransaction does it
    // How many rows it gave or changed. The reader must not use the database.
    virtual int Each(Sql sql, SqlValues values, const Reader& read) = 0;
    int Run(Sql sql, SqlValues values = {});
    std::optional<int64_t> Number(Sql sql, SqlValues values = {});  // of a statement that gives one row or none
    std::optional<std::string> Text(Sql sql, SqlValues values = {});

    // Tells every server on this database, this one too, once the transaction is committed.
    virtual void Announce(std::string_view word) = 0;
    virtual std::vector<std::string> TakeAnnounced() = 0;  // doesn't wait
    // Another number whenever somebody else has written. None for a database that many servers write all the time.
    virtual std::optional<int64_t> OutsideChanges() = 0;
    // Looks for a database that has gone away, a little each time. Throws nothing.
    virtual void Mend(UnixMillis now) = 0;
    // Throws DatabaseError when it is away, or was damaged at the start.
    virtual void CheckHealth() = 0;

    // Ends the transaction, if there still is one, and keeps nothing of it.
    virtual void RollBack() noexcept = 0;
};

// All of the work, or none of it when it throws.
void InTransaction(IDatabase& database, const std::function<void()>& work);

// What one release has changed about the tables. How many steps a database has taken is its version.
using Step = std::span<const Sql>;

// Takes those that the database hasn't taken yet, inside a transaction that no other server is in. Throws
// DatabaseError when it has taken more, from a newer release.
void TakeSteps(IDatabase& database, std::span<const Step> steps);

// Both bring the tables up to date first. Without steps they leave them as they are.
std::unique_ptr<IDatabase> OpenSqlite(const std::filesystem::path& file, std::span<const Step> steps = {});
std::unique_ptr<IDatabase> OpenPostgres(const std::string& url, std::span<const Step> steps = {});

}  // namespace quenrel::server
