/*
 * Declares the log service that filters by level and colours tags, remembering each coloured tag
 * so that its hash and markup are worked out only once.
 */
#pragma once

#include <unordered_map>

#include "Game/Infrastructure/Runtime/ILogService.h"

namespace quenrel {

class EngineLogService : public ILogService {
public:
    bool IsEnabled(LogLevel level) const override { return level >= _minLevel; }
    void Log(LogLevel level, const std::string& tag, const std::string& message,
             const std::vector<std::string>& args) override;

private:
    const std::string& ColoredTag(const std::string& tag);

    // Lines below this level are dropped.
    LogLevel _minLevel = LogLevel::Info;
    std::unordered_map<std::string, std::string> _coloredTags;
};

}  // namespace quenrel
