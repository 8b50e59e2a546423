#include <sqlite3.h>

#include "Engine/Base/Log.h"
#include "Server/Storage/Database.h"
#include "Server/Storage/PrivateFiles.h"

namespace quenrel::server {

namespace {

using Connection = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;
using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

struct Row final : IRow {
    explicit Row(sqlite3_stmt* statement) : statement(statement) {}

    std::string_view Text(int column) const override {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
        return {bytes, static_cast<size_t>(sqlite3_column_bytes(statement, column))};
    }
    int64_t Number(int column) const override { return sqlite3_column_int64(statement, column); }

    sqlite3_stmt* statement;
};

class Sqlite final : public IDatabase {
public:
    explicit Sqlite(const Path& file) : _file(file) {
        WriteNewFile(file, "");  // its journal is given the same rights
        sqlite3* opened = nullptr;
        const int outcome =
            sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
        _connection.reset(opened);
        if (outcome != SQLITE_OK) Fail();
        // As when root has put a backup there. SQLite itself would only complain once somebody signs up.
        if (sqlite3_db_readonly(opened, "main"))
            throw DatabaseError("Can't write " + file.string() + ": it can only be read");
        sqlite3_busy_timeout(opened, 1000);  // somebody may be making a backup
        Run("PRAGMA page_size = 2048");      // a player or two: every call writes one page, and finds each friend on
                                             // another
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");       // a commit outlives a kill, and no request waits for the disk
        Run("PRAGMA secure_delete = ON");         // rooms' passwords
        Run("PRAGMA mmap_size = 1073741824");     // else among many players every friend costs a read
        Run("PRAGMA wal_autocheckpoint = 4000");  // pages
        Run("PRAGMA cache_size = -16000");        // KiB: what waits in the journal isn't mapped, and has to fit here

        // Reads all pages: some seconds for a million players. What is whole still serves the others.
        _isSound = Text("PRAGMA quick_check(1)") == "ok";
        if (!_isSound) LogWarning(Damaged().what());
    }

    // Two that read first and write later would each wait for the other.
    void Begin() override { Run("BEGIN IMMEDIATE"); }

    int Each(Sql sql, SqlValues values, const Reader& read) override {
        const Statement running(Prepared(sql), sqlite3_reset);
        sqlite3_stmt* statement = running.get();
        Bind(statement, values);
        int rows = 0, outcome;
        for (; (outcome = sqlite3_step(statement)) == SQLITE_ROW; ++rows) read(Row(statement));
        if (outcome != SQLITE_DONE) Fail();
        return sqlite3_stmt_readonly(statement) ? rows : sqlite3_changes(_connection.get());
    }

    // A file has one server, and stays.
    void Announce(std::string_view word) override { _announced.emplace_back(word); }
    std::vector<std::string> TakeAnnounced() override { return std::exchange(_announced, {}); }
    std::optional<int64_t> OutsideChanges() override { return Number("PRAGMA data_version"); }
    void Mend(UnixMillis) override {}
    void CheckHealth() override {
        if (!_isSound) throw Damaged();
        Run("SELECT id FROM players LIMIT 1");
    }

    void RollBack() noexcept override { sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr); }

private:
    DatabaseError Damaged() const { return DatabaseError(_file.string() + " is damaged: bring back a backup"); }

    [[noreturn]] void Fail() const {
        const int code = sqlite3_errcode(_connection.get());
        if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw Damaged();
        // A full disk is no more than a "disk I/O error" to SQLite, but the system knows.
        const int error = code == SQLITE_IOERR ? sqlite3_system_errno(_connection.get()) : 0;
        const std::string why = error != 0 ? std::generic_category().message(error) : sqlite3_errmsg(_connection.get());
        throw DatabaseError("Can't use the database " + _file.string() + ": " + why);
    }

    sqlite3_stmt* Prepared(Sql sql) {
        if (const auto found = _prepared.find(sql.text); found != _prepared.end()) return found->second.get();
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(_connection.get(), sql.text, -1, &statement, nullptr) != SQLITE_OK) Fail();
        _prepared.emplace(sql.text, Statement(statement, sqlite3_finalize));
        return statement;
    }

    // To SQLite $2 is a name, and its place is where it first appears.
    static void Bind(sqlite3_stmt* statement, SqlValues values) {
        for (int place = 1; place <= sqlite3_bind_parameter_count(statement); ++place) {
            const auto& value = values.begin()[std::atoi(sqlite3_bind_parameter_name(statement, place) + 1) - 1];
            if (const auto* text = std::get_if<std::string_view>(&value)) {
                const char* bytes = text->empty() ? "" : text->data();  // no address would be NULL
                sqlite3_bind_text(statement, place, bytes, static_cast<int>(text->size()), SQLITE_STATIC);
            } else {
                sqlite3_bind_int64(statement, place, std::get<int64_t>(value));
            }
        }
    }

    Path _file;
    bool _isSound = true;
    Connection _connection{nullptr, sqlite3_close};
    std::unordered_map<const char*, Statement> _prepared;
    std::vector<std::string> _announced;
};

}  // namespace

std::unique_ptr<IDatabase> OpenSqlite(const Path& file, std::span<const Step> steps) {
    auto database = std::make_unique<Sqlite>(file);
    InTransaction(*database, [&] { TakeSteps(*database, steps); });
    return database;
}

}  // namespace quenrel::server
