#include "Game/GuidedDrawing/Templates/SvgPath.h"

#include <charconv>
#include <optional>

namespace quenrel {

namespace {

class PathReader {
public:
    explicit PathReader(std::string_view text) : _text(text) {}

    bool IsAtEnd() {
        const size_t start = _text.find_first_not_of(" ,\t\r\n");
        _text.remove_prefix(std::min(start, _text.size()));
        return _text.empty();
    }
    // The next letter; none when numbers follow, which go on with the last command.
    std::optional<char> TakeCommand() {
        if (IsAtEnd() || !std::isalpha(static_cast<unsigned char>(_text.front()))) return std::nullopt;
        const char command = _text.front();
        _text.remove_prefix(1);
        return command;
    }
    Vec3 TakePoint() {
        const float x = TakeNumber();
        return DrawingToWorld({x, TakeNumber()});
    }

private:
    float TakeNumber() {
        float number = 0;
        IsAtEnd();
        const auto [end, error] = std::from_chars(_text.data(), _text.data() + _text.size(), number);
        if (error != std::errc() || !std::isfinite(number)) throw DrawingError("a number is missing in its path");
        _text.remove_prefix(static_cast<size_t>(end - _text.data()));
        return number;
    }

    std::string_view _text;
};

}  // namespace

Vec3 DrawingToWorld(Vec2 p) { return {(p.x - 1000) / 100, (500 - p.y) / 100}; }

Spline SplineFromSvgPath(std::string_view path) {
    PathReader in(path);
    if (in.TakeCommand() != 'M') throw DrawingError("a path has to begin with M");
    std::vector<Knot> knots{{in.TakePoint(), {}, {}}};
    const auto curveTo = [&knots](Vec3 leaving, Vec3 arriving, Vec3 end) {
        knots.back().tangentOut = leaving - knots.back().position;
        knots.push_back({end, arriving - end, {}});
    };
    const auto lineTo = [&](Vec3 end) {
        const Vec3 start = knots.back().position;
        curveTo(Lerp(start, end, 1 / 3.0f), Lerp(start, end, 2 / 3.0f), end);
    };

    bool isClosed = false;
    for (char command = 'L'; !in.IsAtEnd();) {
        if (isClosed) throw DrawingError("a path is one curve, and nothing comes after its Z");
        command = in.TakeCommand().value_or(command);
        if (command == 'C') {
            const Vec3 leaving = in.TakePoint(), arriving = in.TakePoint();
            curveTo(leaving, arriving, in.TakePoint());
        } else if (command == 'L') {
            lineTo(in.TakePoint());
        } else if (command == 'Z' || command == 'z') {
            isClosed = true;
        } else {
            throw DrawingError(std::string("a path may have M, C, L and Z, but not ") + command);
        }
    }
    if (isClosed) {
        // The last knot and the first are one.
        if (Distance(knots.back().position, knots.front().position) > 1e-3f) lineTo(knots.front().position);
        knots.front().tangentIn = knots.back().tangentIn;
        knots.pop_back();
    }
    if (knots.size() < 2) throw DrawingError("a path needs at least two points");
    return Spline(std::move(knots), isClosed);
}

}  // namespace quenrel
