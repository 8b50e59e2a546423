/*
 * Keeps in the database which devices a player has and until when a push is due to each. PushTo
 * sets that time and announces the devices, and TakePush clears it again for the one who delivers.
 */
#include "Server/Push/Devices.h"

namespace quenrel::server {

void RegisterDevice(IDatabase& database, PlayerId player, const std::string& device, UnixSeconds now) {
    // What was due to its former owner is not for the new one.
    database.Run(R"(INSERT INTO devices (hash, player, registered) VALUES ($1, $2, $3)
                    ON CONFLICT (hash) DO UPDATE SET player = $2, registered = $3,
                        due_until = CASE WHEN devices.player = $2 THEN devices.due_until ELSE 0 END)",
                 {device, player, now});
    // Nobody has more than sixteen, and each one is work for whoever invites.
    database.Run(R"(DELETE FROM devices WHERE player = $2 AND hash <> $1 AND hash NOT IN
                        (SELECT hash FROM devices WHERE player = $2 AND hash <> $1 ORDER BY registered DESC LIMIT 15))",
                 {device, player});
}

// The player is compared too, so nobody can unregister a device that has passed to somebody else.
void UnregisterDevice(IDatabase& database, PlayerId player, const std::string& device) {
    database.Run("DELETE FROM devices WHERE hash = $1 AND player = $2", {device, player});
}

void PushTo(IDatabase& database, PlayerId player, UnixSeconds until) {
    std::vector<std::string> devices;
    database.Each("UPDATE devices SET due_until = $2 WHERE player = $1 RETURNING hash", {player, until},
                  [&](const IRow& row) { devices.emplace_back(row.Text(0)); });
    // Only after the update, so that whoever hears of it can find the push due.
    for (const std::string& device : devices) database.Announce(device);
}

// Checks and clears in one statement: of two callers at once only one gets true. At `due_until`
// itself the push has lapsed.
bool TakePush(IDatabase& database, const std::string& device, UnixSeconds now) {
    return database.Run("UPDATE devices SET due_until = 0 WHERE hash = $1 AND due_until > $2", {device, now}) > 0;
}

}  // namespace quenrel::server
