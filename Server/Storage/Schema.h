// The tables, the same in both databases. Times are Unix seconds; of a token there is only its hash.
#pragma once

#include "Server/Storage/Database.h"

namespace quenrel::server {

using PlayerId = int64_t;  // never leaves the server; rows are found by it several times as fast as by uid

// "IF NOT EXISTS", because the first release didn't count its steps.
inline constexpr Sql kFirstTables[] = {
    R"(CREATE TABLE IF NOT EXISTS players (
        id INTEGER PRIMARY KEY,
        uid TEXT NOT NULL UNIQUE,
        code TEXT NOT NULL UNIQUE,
        refresh_hash TEXT NOT NULL UNIQUE,
        seen BIGINT NOT NULL,
        name TEXT NOT NULL DEFAULT '',
        avatar TEXT NOT NULL DEFAULT ''))",

    R"(CREATE TABLE IF NOT EXISTS id_tokens (
        hash TEXT PRIMARY KEY,
        player INTEGER NOT NULL,
        expires BIGINT NOT NULL))",
    "CREATE INDEX IF NOT EXISTS id_tokens_by_expiry ON id_tokens (expires)",

    // What the other is to the player. A friendship and a request have a row for each side, a block only one.
    R"(CREATE TABLE IF NOT EXISTS links (
        player INTEGER NOT NULL,
        other INTEGER NOT NULL,
        kind INTEGER NOT NULL,
        since BIGINT NOT NULL,
        PRIMARY KEY (player, other)))",
    "CREATE INDEX IF NOT EXISTS links_as_listed ON links (player, kind, since, other)",

    R"(CREATE TABLE IF NOT EXISTS invitations (
        receiver INTEGER NOT NULL,
        sender INTEGER NOT NULL,
        id TEXT NOT NULL,
        code TEXT NOT NULL,
        password TEXT NOT NULL,
        drawing TEXT NOT NULL,
        room TEXT NOT NULL,
        created BIGINT NOT NULL,
        expires BIGINT NOT NULL,
        PRIMARY KEY (receiver, sender)))",
    "CREATE INDEX IF NOT EXISTS invitations_by_expiry ON invitations (expires)",

    // A push waits for the device until `due_until`.
    R"(CREATE TABLE IF NOT EXISTS devices (
        hash TEXT PRIMARY KEY,
        player INTEGER NOT NULL,
        registered BIGINT NOT NULL,
        due_until BIGINT NOT NULL DEFAULT 0))",
    "CREATE INDEX IF NOT EXISTS devices_by_player ON devices (player)",
};

// Whose an upload is, by the name that it was given. A moderator may have moved or deleted its file since.
inline constexpr Sql kUploads[] = {
    R"(CREATE TABLE uploads (
        name TEXT PRIMARY KEY,
        player INTEGER NOT NULL))",
    "CREATE INDEX uploads_by_player ON uploads (player)",
};

// A change to the tables is a new step at the end: databases have taken the others as they are. While servers of two
// releases share one database, the older has to get on with what the newer has changed.
inline constexpr Step kSteps[] = {kFirstTables, kUploads};

}  // namespace quenrel::server
