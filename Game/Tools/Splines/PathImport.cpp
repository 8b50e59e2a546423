/*
 * Turns path data into one spline, in a single pass from left to right. ExtractCurvesFromPath cuts
 * the text at its letters, Split cuts what follows a letter into words, and Outline keeps the pen
 * between commands and collects the knots. Lines are curves with empty tangents, so CurveTo makes
 * all the knots. A bad point is logged in ParsePoint and replaced by the last position, while a
 * bad number for H or V ends that command in ExtractCurvesFromPath.
 */
#include "Game/Tools/Splines/PathImport.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/FromText.h"

namespace quenrel {

namespace {

using Parameters = std::span<const std::string>;

// Drawing programs leave out the gap before a sign and before a second point: "5-2.5.5" are three numbers.
std::vector<std::string> Split(std::string_view text) {
    std::vector<std::string> words;
    bool isInWord = false, hasPoint = false;
    for (const char c : text) {
        if (c == ',' || std::isspace(static_cast<unsigned char>(c))) {
            isInWord = false;
            continue;
        }
        // The exchange stands first so that it runs for each character and marks the word as
        // begun, whatever starts it. After this check there is a word for back() to add to.
        if (!std::exchange(isInWord, true) || c == '-' || c == '+' || (c == '.' && hasPoint)) {
            words.emplace_back();
            hasPoint = false;
        }
        words.back() += c;
        hasPoint |= c == '.';
    }
    return words;
}

float ParseNumber(Parameters parameters, size_t index) {
    if (index >= parameters.size()) throw std::invalid_argument("a number is missing");
    const std::string_view word = parameters[index];
    float number = 0;
    // The bool counts as 0 or 1, so "+1" is read as "1".
    if (!FromText(word.substr(word.starts_with('+')), number)) {
        throw std::invalid_argument(fmt::format("{} is no number", word));
    }
    return number;
}

Vec3 ParsePoint(Parameters parameters, bool isRelative, Vec3 last) {
    // The pen stays where it was: in "M1 1 M7 L2 2" the second move changes nothing and the line
    // starts at (1, -1).
    if (parameters.size() < 2) {
        LogWarning("Invalid point data");
        return last;
    }
    try {
        // The SVG's y points down and the world's up. The last point is turned already, so a
        // relative step only needs its own y negated.
        return (isRelative ? last : Vec3()) + Vec3(ParseNumber(parameters, 0), -ParseNumber(parameters, 1));
    } catch (const std::invalid_argument& error) {
        LogError(fmt::format("Error parsing point: {}", error.what()));
        return last;
    }
}

class Outline {
public:
    // A command goes on for as long as it has whole sets of parameters.
    void Follow(char command, Parameters parameters) {
        const bool isRelative = std::islower(static_cast<unsigned char>(command));
        auto kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command)));
        if (kind == 'Z') return Close();
        if (std::string_view("MLHVCS").find(kind) == std::string_view::npos) {
            return LogWarning(fmt::format("Unsupported SVG command: {}", command));
        }
        // How many numbers one set of the command takes.
        const size_t count = kind == 'C' ? 6 : kind == 'S' ? 4 : kind == 'H' || kind == 'V' ? 1 : 2;
        // The first round runs even with too few numbers, so that Draw can complain of them. Later
        // rounds need a whole set; fewer numbers left over are dropped without a word.
        do {
            Draw(kind, isRelative, parameters);
            parameters = parameters.subspan(std::min(count, parameters.size()));
            // Further pairs after a move are lines: "m1 1 2 0 0 2" moves once and draws two lines.
            if (kind == 'M') kind = 'L';
        } while (parameters.size() >= count);
    }

    Spline Finish() {
        // Close has drawn back to the start, so that place has a knot at both ends. The last one
        // takes over the way out and the first goes: "M10 20 L30 40 Z" leaves (30, -40) and (10,
        // -20). If drawing went on after the Z and ended elsewhere, both stay.
        if (_isClosed && _knots.back().position == _knots.front().position) {  // the two are one
            _knots.back().tangentOut = _knots.front().tangentOut;
            _knots.erase(_knots.begin());
        }
        return Spline(std::move(_knots), _isClosed);
    }

private:
    void Draw(char kind, bool isRelative, Parameters parameters) {
        const Vec3 origin = isRelative ? _at : Vec3();
        // The index counts points, not numbers. A start past the end is clamped, which gives an
        // empty span that ParsePoint reports.
        const auto point = [&](size_t index) {
            return ParsePoint(parameters.subspan(std::min(2 * index, parameters.size())), isRelative, _at);
        };
        if (kind == 'M') {
            _start = _at = point(0);
            _isPenDown = false;
        } else if (kind == 'L') {
            LineTo(point(0));
        } else if (kind == 'H') {
            LineTo({origin.x + ParseNumber(parameters, 0), _at.y});
        } else if (kind == 'V') {
            LineTo({_at.x, origin.y - ParseNumber(parameters, 0)});
        } else if (kind == 'C') {
            CurveTo(point(0), point(1), point(2));
        } else {
            // The first control point of S mirrors the one before it. After a curve that arrived
            // at (3, 0) from (2, 0), tangentIn is (-1, 0) and the new one lies at (4, 0). After a
            // line it is the pen's own place.
            CurveTo(_isPenDown ? _at - _knots.back().tangentIn : _at, point(0), point(1));
        }
    }
    void CurveTo(Vec3 leaving, Vec3 arriving, Vec3 end) {
        // The starting knot is made when something is drawn, so "M1 1" gives none. A move between
        // two curves adds a knot to the same spline, and its empty tangents leave a straight join.
        if (!std::exchange(_isPenDown, true)) _knots.push_back({_at, {}, {}});
        _knots.back().tangentOut = leaving - _at;
        _knots.push_back({end, arriving - end, {}});
        _at = end;
    }
    void LineTo(Vec3 end) { CurveTo(_at, end, end); }
    void Close() {
        LineTo(_start);
        _isClosed = true;
    }

    std::vector<Knot> _knots;
    Vec3 _at, _start;
    bool _isPenDown = false;  // the last knot is where the pen is; a move alone leaves none
    bool _isClosed = false;
};

}  // namespace

Spline ExtractCurvesFromPath(std::string_view dValue) {
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    Outline outline;
    for (auto begin = dValue.begin(); begin != dValue.end();) {
        // The search starts behind the command's own letter, so the loop moves on even when two
        // letters stand side by side.
        const auto end = std::find_if(begin + 1, dValue.end(), isLetter);
        // The braces evaluate from left to right: the piece starts at the old begin, while begin
        // already goes to the next letter.
        const std::string_view piece = Trim({std::exchange(begin, end), end});
        if (piece.empty()) continue;
        try {
            outline.Follow(piece.front(), Split(piece.substr(1)));
        } catch (const std::invalid_argument& error) {
            // What the command drew before the bad number stays, and the next command goes on from
            // there.
            LogError(fmt::format("Error processing command '{}': {}", piece, error.what()));
        }
    }
    return outline.Finish();
}

}  // namespace quenrel
