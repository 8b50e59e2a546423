/*
 * Builds the short queries on Each, and transactions and table upgrades on top of them. TakeSteps
 * opens no transaction itself: its caller wraps it in one, so that the new tables and the new
 * count are committed together or not at all.
 */
#include "Server/Storage/Database.h"

namespace quenrel::server {

int IDatabase::Run(Sql sql, SqlValues values) {
    return Each(sql, values, [](const IRow&) {});
}

std::optional<int64_t> IDatabase::Number(Sql sql, SqlValues values) {
    std::optional<int64_t> number;
    Each(sql, values, [&](const IRow& row) { number = row.Number(0); });
    return number;
}

std::optional<std::string> IDatabase::Text(Sql sql, SqlValues values) {
    std::optional<std::string> text;
    Each(sql, values, [&](const IRow& row) { text = row.Text(0); });
    return text;
}

void InTransaction(IDatabase& database, const std::function<void()>& work) {
    database.Begin();
    try {
        work();
        // Inside the try, so that a commit that fails is rolled back and thrown on too.
        database.Run("COMMIT");
    } catch (...) {
        database.RollBack();
        throw;
    }
}

void TakeSteps(IDatabase& database, std::span<const Step> steps) {
    if (steps.empty()) return;
    database.Run("CREATE TABLE IF NOT EXISTS steps (taken INTEGER NOT NULL)");
    const auto taken = static_cast<size_t>(database.Number("SELECT taken FROM steps").value_or(0));
    if (taken > steps.size()) {
        throw DatabaseError("This quenrel-server is older than its database: start the newer one that has used it");
    }
    if (taken == steps.size()) return;
    // With 3 taken of 5, this runs the fourth and fifth. New steps therefore belong at the end of
    // the list.
    for (const Step step : steps.subspan(taken)) {
        for (const Sql statement : step) database.Run(statement);
    }
    // Replaces the row instead of updating it, since a new table has none.
    database.Run("DELETE FROM steps");
    database.Run("INSERT INTO steps (taken) VALUES ($1)", {static_cast<int64_t>(steps.size())});
}

}  // namespace quenrel::server
