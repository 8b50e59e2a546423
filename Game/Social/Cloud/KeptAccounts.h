// All accounts that the player has had, in a file for each server. A server that has started with other data, or at
// another address, knows the player again as soon as it has its own data back, or is said to be the same one.
#pragma once

#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Data/Files.h"

namespace quenrel {

struct Account {
    std::string uid, refreshToken;  // the token goes to no server but those whose file has it
    FIELDS(uid, refreshToken)
    bool operator==(const Account&) const = default;
};

// What is kept for one server. By itself it is the account in use.
struct KeptAccounts : Account {
    std::vector<Account> all;  // in the order in which signing in tries them
    int64_t visit = 0;         // the highest is that of the server on which the player has been last
    FIELDS_OF_BASE(Account, all, visit)

    void Use(const Account& account) { static_cast<Account&>(*this) = account; }
};

// `server` is an address, or empty for the game's own.
Path AccountsFile(const Path& folder, const std::string& server);
// None when there is no file, or a damaged one, which is put aside. Throws IoError.
KeptAccounts ReadAccounts(const Path& file);
// And notes that the player has been on this server last. Throws IoError.
void WriteAccounts(const Path& file, KeptAccounts accounts);

// The player says that the server at this address is the one on which they have been last. Its accounts join those of
// the new address, and are tried first. `left` is what the settings name until now. False when the player has been on
// no other server than the game's own; throws, with a sentence for the player, when there is doubt which one is meant.
bool BringAccounts(const Path& folder, const std::string& left, const std::string& server);

}  // namespace quenrel
