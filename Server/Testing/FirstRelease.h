// A small database as the first release wrote it: two friends.
#pragma once

#include "Server/Storage/Database.h"

namespace quenrel::server {

inline constexpr char kFirstUid[] = "WafpaZF3M6ISatRZbsED1EPv6VYO", kSecondUid[] = "jEZjKnEKxuqXyRQtSLrJg2BW2Iqz",
                      kFirstRefreshToken[] = "f0fec2da478882d97e9f19368a8ba1f1ea8d97dde823a294d450987b304cdbec";

inline constexpr Sql kFirstRelease[] = {
    R"(CREATE TABLE players (
        id INTEGER PRIMARY KEY,
        uid TEXT NOT NULL UNIQUE,
        code TEXT NOT NULL UNIQUE,
        refresh_hash TEXT NOT NULL UNIQUE,
        seen BIGINT NOT NULL,
        name TEXT NOT NULL DEFAULT '',
        avatar TEXT NOT NULL DEFAULT ''))",
    R"(INSERT INTO players VALUES
        (716819660, 'jEZjKnEKxuqXyRQtSLrJg2BW2Iqz', 'JQ-TT573F',
         'ec1dce5d9ff43c83c4318bf441ba5ac57ed77e9dbde340bcd1c8d9bd911694a5', 1798327976, 'Бен', ''),
        (993785780, 'WafpaZF3M6ISatRZbsED1EPv6VYO', 'JQ-VG3NWP',
         'f8bde3197eea24ee3a94433bd054e9125c9153bae1cf5bd9ae757fe314923004', 1798327976, 'Little Fox',
         '{"layers":[{"alias":"Hat","colorId":"","optionId":"a"}],"schemaVersion":1}'))",
    R"(CREATE TABLE id_tokens (
        hash TEXT PRIMARY KEY,
        player INTEGER NOT NULL,
        expires BIGINT NOT NULL))",
    R"(CREATE TABLE links (
        player INTEGER NOT NULL,
        other INTEGER NOT NULL,
        kind INTEGER NOT NULL,
        since BIGINT NOT NULL,
        PRIMARY KEY (player, other)))",
    "INSERT INTO links VALUES (993785780, 716819660, 0, 1798327976), (716819660, 993785780, 0, 1798327976)",
    R"(CREATE TABLE invitations (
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
    R"(CREATE TABLE devices (
        hash TEXT PRIMARY KEY,
        player INTEGER NOT NULL,
        registered BIGINT NOT NULL,
        due_until BIGINT NOT NULL DEFAULT 0))",
    "CREATE INDEX id_tokens_by_expiry ON id_tokens (expires)",
    "CREATE INDEX links_as_listed ON links (player, kind, since, other)",
    "CREATE INDEX invitations_by_expiry ON invitations (expires)",
    "CREATE INDEX devices_by_player ON devices (player)",
};

}  // namespace quenrel::server
