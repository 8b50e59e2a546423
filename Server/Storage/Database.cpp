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
    database.Run("BEGIN");
    try {
        work();
        database.Run("COMMIT");
    } catch (...) {
        database.RollBack();
        throw;
    }
}

}  // namespace quenrel::server
