#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Log.h"

namespace quenrel {

// Log lines with a tag in a colour of its own, so that those of one component are found at a glance.
class ILogService {
public:
    virtual ~ILogService() = default;
    virtual bool IsEnabled(LogLevel level) const = 0;
    // "{0}", "{1}" ... in the message stand for the args; without args it is taken as it is.
    virtual void Log(LogLevel level, const std::string& tag, const std::string& message,
                     const std::vector<std::string>& args = {}) = 0;
};

}  // namespace quenrel
