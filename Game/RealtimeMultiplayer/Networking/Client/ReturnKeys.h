// Who comes back into a room shows a key that only they can have: it hashes to the one they showed before. Anybody can
// read a key, but not turn it into the next one.
#pragma once

#include <string>
#include <vector>

namespace quenrel {

class ReturnKeys {
public:
    std::string For(std::string room);  // to be shown at the door; another one each time
    static bool IsLater(const std::string& key, const std::string& earlier);  // both are the same player's

private:
    std::string _room;
    std::vector<std::string> _left;  // the next one last
};

}  // namespace quenrel
