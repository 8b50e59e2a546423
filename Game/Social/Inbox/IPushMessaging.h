#pragma once

#include <map>
#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Base/Event.h"

namespace quenrel {

using PushData = std::map<std::string, std::string>;

// How the server reaches this device unasked.
class IPushMessaging {
public:
    virtual ~IPushMessaging() = default;
    Event<const std::string&> TokenReceived;  // the device has a new one
    Event<const PushData&> MessageReceived;

    virtual Task<std::string> GetTokenAsync() = 0;  // messages come from the first call on
    virtual Task<> RequestPermissionAsync() = 0;
};

}  // namespace quenrel
