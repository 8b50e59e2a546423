#include "Game/Social/Cloud/KeptAccounts.h"

#include <algorithm>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/SecretFile.h"
#include "Engine/Network/Network.h"

namespace quenrel {

namespace {

// What is kept for other addresses, that of the last visit first. The game's own server has none.
std::vector<KeptAccounts> OthersThan(const Path& file) {
    std::vector<KeptAccounts> others;
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(file.parent_path(), missing)) {
        const Path& other = entry.path();
        if (other == file || !other.filename().string().starts_with("account-http") || other.extension() != ".json") {
            continue;
        }
        try {
            others.push_back(ReadAccounts(other));
        } catch (const IoError& error) {
            LogWarning(error.what());
        }
    }
    std::erase_if(others, [](const KeptAccounts& accounts) { return accounts.all.empty(); });
    std::ranges::sort(others, std::greater(), &KeptAccounts::visit);
    return others;
}

}  // namespace

Path AccountsFile(const Path& folder, const std::string& server) {
    return folder / ("account-" + (server.empty() ? "own" : EscapeUrlPart(ToLowerInvariant(server))) + ".json");
}

KeptAccounts ReadAccounts(const Path& file) {
    try {
        auto accounts = FromJson<KeptAccounts>(Files::TryRead(file).value_or("{}"));
        if (accounts.refreshToken.empty()) return {};
        if (accounts.all.empty()) accounts.all = {accounts};  // the first release kept no others
        return accounts;
    } catch (const JsonError&) {
        const Path aside = Path(file).replace_extension(".damaged");
        std::error_code ignored;
        std::filesystem::rename(file, aside, ignored);
        LogWarning(file.string() + " is damaged, and put aside as " +
                   aside.filename().string());  // no token in the log
        return {};
    }
}

void WriteAccounts(const Path& file, KeptAccounts accounts) {
    const std::vector<KeptAccounts> others = OthersThan(file);
    if (!others.empty()) accounts.visit = std::max(accounts.visit, others[0].visit + 1);
    WriteSecretFile(file, ToJson(accounts));
}

bool BringAccounts(const Path& folder, const std::string& left, const std::string& server) {
    const Path file = AccountsFile(folder, server), leftFile = AccountsFile(folder, left);
    // A mistyped address has given no account.
    const bool wasThere = !left.empty() && leftFile != file && Files::Exists(leftFile);
    const std::vector<KeptAccounts> others = OthersThan(file);
    if (others.empty()) return false;
    KeptAccounts brought;
    if (wasThere) {
        brought = ReadAccounts(leftFile);
    } else if (others.size() == 1 || others[0].visit > others[1].visit) {
        brought = others[0];
    }
    if (brought.all.empty()) {
        throw std::runtime_error(
            "Which server has moved? Start the game once with --server and its old address, and then again with the "
            "new one and --moved.");
    }
    for (const Account& account : ReadAccounts(file).all) {
        if (std::ranges::count(brought.all, account) == 0) brought.all.push_back(account);
    }
    WriteAccounts(file, brought);
    return true;
}

}  // namespace quenrel
