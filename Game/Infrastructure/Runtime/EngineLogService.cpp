/*
 * Writes log lines as "[tag] message", with the tag in a colour derived from its text. Log drops
 * disabled levels first, then fills the message and picks the engine's log function by level.
 */
#include "Game/Infrastructure/Runtime/EngineLogService.h"

#include <fmt/format.h>

#include "Engine/Base/Color.h"
#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

namespace {

Rgba8 ColorOf(const std::string& tag) {
    // Depends on nothing but the tag's code points, so a tag keeps its colour from run to run. An
    // empty tag leaves the start value, and 2166136261 % 360 = 61 gives a yellow hue.
    uint32_t hash = 2166136261u;
    for (const char32_t c : ToCodePoints(tag)) hash = (hash ^ c) * 16777619u;
    // Of one lightness (0.55) and saturation (0.65), whatever the hue, so that all tags read equally well.
    return Rgba8::From(FromHsv({static_cast<float>(hash % 360) / 360.0f, 0.694362f, 0.8425f}));
}

}  // namespace

void EngineLogService::Log(LogLevel level, const std::string& tag, const std::string& message,
                           const std::vector<std::string>& args) {
    if (!IsEnabled(level)) return;
    TextArgs numbered;
    // The size before each insertion is the name, so the args become "0", "1" and so on.
    for (const std::string& arg : args) numbered.emplace_back(std::to_string(numbered.size()), arg);
    const std::string line = "[" + ColoredTag(tag) + "] " + TextFormatter::FormatTemplate(message, numbered);
    if (level >= LogLevel::Error) {
        LogError(line);
    } else if (level == LogLevel::Warning) {
        LogWarning(line);
    } else {
        LogInfo(line);
    }
}

const std::string& EngineLogService::ColoredTag(const std::string& tag) {
    std::string& colored = _coloredTags[tag];
    // Empty means just inserted: a finished entry always holds at least the colour tags.
    if (colored.empty()) {
        const Rgba8 color = ColorOf(tag);
        colored = fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>", color.r, color.g, color.b, tag);
    }
    return colored;
}

}  // namespace quenrel
