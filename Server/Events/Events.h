// What games tell their server: a file a day, a line of JSON an event. The oldest days make room for new ones. Reports
// on players have files of their own, so that no flood of other events washes them away.
#pragma once

#include "Engine/Data/Files.h"
#include "Server/Accounts/Accounts.h"

namespace quenrel::server {

class Events {
public:
    explicit Events(Path folder) : _folder(std::move(folder)) {}

    // Throws Refusal and IoError, and then a batch may be there in part.
    void Record(const Payload& batch, const Player& sender, const std::string& address, Limits& limits, UnixMillis now);

private:
    struct Days {
        std::string start;  // of their files' names
        uint64_t most;      // bytes
        uint64_t unchecked = most;
    };

    void Append(Days& days, const std::string& lines, UnixSeconds now);
    void DropOldest(const Days& days) const;

    const Path _folder;
    Days _others{"", 1 << 30}, _reports{"reports-", 128 << 20};
};

}  // namespace quenrel::server
