#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

std::vector<std::string> CommandLine::Read(size_t least, size_t most) {
    if (std::ranges::count(_words, "--help") > 0) throw HelpWanted{Help()};
    std::vector<std::string> others;
    for (size_t i = 0; i < _words.size(); ++i) {
        const std::string& word = _words[i];
        if (!word.starts_with("--")) {
            others.push_back(word);
            continue;
        }
        const Entry* option = Find(word.substr(2));
        const Entry* negated = word.starts_with("--no-") ? Find(word.substr(5)) : nullptr;
        if (option && option->isSwitch) {
            option->read("true");
        } else if (option) {
            if (++i == _words.size()) throw ToolError(word + " needs a value; see --help");
            if (!option->read(_words[i])) throw ToolError("Can't make sense of " + word + " " + _words[i]);
        } else if (negated && negated->isSwitch) {
            negated->read("false");
        } else {
            throw ToolError("There is no option " + word.substr(0, word.find('=')) + "; see --help");
        }
    }
    if (others.size() < least) throw ToolError("What is there to work on? See --help");
    if (others.size() > most) throw ToolError("Can't make sense of " + others[most] + "; see --help");
    return others;
}

const CommandLine::Entry* CommandLine::Find(std::string_view name) const {
    const auto found = std::ranges::find(_options, name, &Entry::name);
    return found == _options.end() ? nullptr : &*found;
}

std::string CommandLine::Help() const {
    const auto usage = [](const Entry& option) {
        return option.isSwitch ? "--[no-]" + option.name : "--" + option.name + " ...";
    };
    size_t width = 0;
    for (const Entry& option : _options) width = std::max(width, usage(option).size());
    std::string help;
    for (const Entry& option : _options) {
        help += fmt::format("  {:{}}  {}", usage(option), width, option.help);
        help += option.fallback.empty() ? "\n" : " (" + option.fallback + ")\n";
    }
    return help;
}

std::vector<Path> FilesNamed(const std::vector<std::string>& names, std::string_view ending) {
    std::vector<Path> files;
    for (const std::string& name : names) {
        if (!std::filesystem::exists(name)) throw ToolError("There is no " + name);
        if (!std::filesystem::is_directory(name)) {
            files.emplace_back(name);
            continue;
        }
        std::vector<Path> inside;
        for (const auto& entry : std::filesystem::directory_iterator(name)) {
            if (entry.is_regular_file() && entry.path().extension() == ending) inside.push_back(entry.path());
        }
        std::ranges::sort(inside);
        files.insert(files.end(), inside.begin(), inside.end());
    }
    return files;
}

}  // namespace quenrel
