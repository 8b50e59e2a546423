// What a tool was started with. A tool names its options once, each with the variable that gets it, and both the
// reading and its --help follow from that:
//
//   void Shrink(CommandLine& line) {
//       float share = 0.2f;                                 // what it holds now is shown as the default
//       line.Option("share", share, "how much goes");
//       for (const std::string& file : line.Read(1)) ...
//   }
#pragma once

#include <fmt/format.h>

#include <functional>
#include <stdexcept>

#include "Engine/Data/Files.h"
#include "Engine/Scene/FromText.h"

namespace quenrel {

// Ends a tool with this line and the exit code 1, as any other exception does.
struct ToolError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class CommandLine {
public:
    // Thrown by Read in place of an answer. No failure, so no std::exception.
    struct HelpWanted {
        std::string options;
    };

    explicit CommandLine(std::vector<std::string> words) : _words(std::move(words)) {}

    // --name VALUE, for all that a template can say. A bool takes no value: it is --name or --no-name.
    template <class T>
    void Option(std::string name, T& value, std::string help) {
        _options.push_back({std::move(name), std::move(help), Shown(value), std::is_same_v<T, bool>,
                            [&value](std::string_view text) { return FromText(text, value); }});
    }

    // Sets the variables and gives the words that are no options. Throws ToolError.
    std::vector<std::string> Read(size_t least = 0, size_t most = SIZE_MAX);

private:
    struct Entry {
        std::string name, help, fallback;
        bool isSwitch;
        std::function<bool(std::string_view)> read;
    };

    template <class T>
    static std::string Shown(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            return std::string(EnumName(value));
        } else if constexpr (std::is_same_v<T, bool>) {
            return value ? "on" : "off";
        } else if constexpr (std::is_same_v<T, Vec2>) {
            return fmt::format("{} {}", value.x, value.y);
        } else if constexpr (std::is_same_v<T, Vec3>) {
            return fmt::format("{} {} {}", value.x, value.y, value.z);
        } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
            return fmt::format("{}", value);
        } else {
            return {};
        }
    }
    const Entry* Find(std::string_view name) const;
    std::string Help() const;

    std::vector<std::string> _words;
    std::vector<Entry> _options;
};

// The files that were named, with each folder replaced by its own files of this ending (".json") in the order of their
// names. Throws ToolError for what isn't there.
std::vector<Path> FilesNamed(const std::vector<std::string>& names, std::string_view ending);

}  // namespace quenrel
