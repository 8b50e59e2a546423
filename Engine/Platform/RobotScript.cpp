/*
 * Turns a script into commands: each line is split into words, remembered values are filled in,
 * and the callback runs the result. Splitting comes first, so a remembered value with blanks,
 * quotes or a # in it stays within its word. Number and Pixel serve the commands that need values,
 * and throw on words that don't fit.
 */
#include "Engine/Platform/RobotScript.h"

#include <cctype>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// Quotes are dropped but brackets stay, since RobotSight::Find needs them: `tap Row[My song]`
// gives `tap` and `Row[My song]`. A quote or bracket left open reaches to the end of the line.
RobotScript::Words Split(std::string_view line) {
    RobotScript::Words words;
    bool inWord = false, quoted = false, bracketed = false;
    for (size_t i = 0; i < line.size(); ++i) {
        const char c = line[i];
        if (!quoted && !bracketed && (c == ' ' || c == '\t' || c == '\r')) {
            inWord = false;
            continue;
        }
        if (!quoted && !inWord && c == '#') break;
        // The word is begun before its quote is dropped, so "" yields an empty word.
        if (!inWord) words.emplace_back();
        inWord = true;
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted && c == '\\' && i + 1 < line.size()) {
            const char next = line[++i];
            words.back() += next == 'n' ? '\n' : next;
        } else {
            // Brackets don't nest: the first ] closes them.
            if (!quoted && (c == '[' || c == ']')) bracketed = c == '[';
            words.back() += c;
        }
    }
    return words;
}

// A $ before anything that was not remembered is just that.
std::string Recall(const std::string& word, const RobotScript::Memory& memory) {
    // With `score` remembered as 12, `$score/20` becomes `12/20`, while `$score2` looks for
    // `score2`. What is filled in isn't searched for another $.
    std::string text;
    for (size_t i = 0, end; i < word.size(); i = end) {
        end = i + 1;
        if (word[i] == '$') {
            while (end < word.size() && (std::isalnum(static_cast<unsigned char>(word[end])) || word[end] == '_'))
                ++end;
        }
        const auto known = word[i] == '$' ? memory.find(word.substr(i + 1, end - i - 1)) : memory.end();
        text += known != memory.end() ? known->second : word.substr(i, end - i);
    }
    return text;
}

}  // namespace

void RobotScript::Play(std::string_view script, const Memory& memory, const std::function<void(const Words&)>& run) {
    // Blank lines and comments count too, so that the number in an error matches the script.
    for (int number = 1; !script.empty(); ++number) {
        const std::string_view line = script.substr(0, script.find('\n'));
        // The last line may have no line break to remove, hence the limit.
        script.remove_prefix(std::min(line.size() + 1, script.size()));
        Words words = Split(line);
        if (words.empty()) continue;
        // Checked before values are filled in, so a remembered "quit" doesn't end the script.
        if (words[0] == "quit") return;
        for (std::string& word : words) word = Recall(word, memory);
        try {
            run(words);
        } catch (const std::exception& error) {
            throw RobotError("line " + std::to_string(number) + ": " + std::string(Trim(line)) + "\n  " + error.what());
        }
    }
}

double RobotScript::Number(const std::string& word) {
    size_t end = 0;
    double value = 0;
    try {
        value = std::stod(word, &end);
    } catch (const std::exception&) {
    }
    // `12px` is refused because reading stops at 2 of 4 characters. If std::stod throws, `end` is
    // still 0.
    if (end == 0 || end != word.size()) throw RobotError("'" + word + "' is not a number");
    return value;
}

Vec2 RobotScript::Pixel(const std::string& word) {
    const size_t comma = word.find(',');
    if (comma == std::string::npos) throw RobotError("'" + word + "' is not a place like 300,400");
    // All that follows the first comma must be one number, so `1,2,3` is refused.
    return {static_cast<float>(Number(word.substr(0, comma))), static_cast<float>(Number(word.substr(comma + 1)))};
}

}  // namespace quenrel
