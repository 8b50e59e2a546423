/*
 * Turns the text of SVG paths and transform lists into splines and affine maps. A Reader eats the
 * text from the front, SplineFromSvgPath works out which points each command means, and a Pen
 * makes cubic pieces of them and collects the knots. Points stay in the path's own units until the
 * Pen stores them, when they go through the transform and then DrawingToWorld. Text that makes no
 * sense ends in a DrawingError, so no half-read curve gets out.
 */
#include "Game/GuidedDrawing/Templates/SvgPath.h"

#include <charconv>
#include <numbers>
#include <optional>

namespace quenrel {

namespace {

constexpr float kHalfTurn = std::numbers::pi_v<float>;
constexpr float kLargestNumber = 1e6f;

class Reader {
public:
    Reader(std::string_view text, const char* what) : _text(text), _what(what) {}

    // Skips blanks and commas before it looks, so it changes the text. Take and TakeCommand rely
    // on this to stand at the next word.
    bool IsAtEnd() {
        _text.remove_prefix(std::min(_text.find_first_not_of(" ,\t\r\n"), _text.size()));
        return _text.empty();
    }
    bool Take(std::string_view word) {
        if (IsAtEnd() || !_text.starts_with(word)) return false;
        _text.remove_prefix(word.size());
        return true;
    }
    // The next letter; none when numbers follow, which go on with the last command.
    std::optional<char> TakeCommand() {
        if (IsAtEnd() || !std::isalpha(static_cast<unsigned char>(_text.front()))) return std::nullopt;
        const char command = _text.front();
        _text.remove_prefix(1);
        return command;
    }
    float TakeNumber() {
        float number = 0;
        // from_chars accepts neither a leading plus nor leading blanks. Take drops both, the
        // blanks even when there is no plus.
        Take("+");
        const auto [end, error] = std::from_chars(_text.data(), _text.data() + _text.size(), number);
        // Written as a negated comparison so that NaN, which from_chars can read, fails as well.
        if (error != std::errc() || !(std::abs(number) <= kLargestNumber)) Fail("a number");
        _text.remove_prefix(static_cast<size_t>(end - _text.data()));
        return number;
    }
    Vec2 TakePair() {
        const float x = TakeNumber();
        return {x, TakeNumber()};
    }
    // One digit, which the next number may follow without a gap.
    bool TakeFlag() {
        // From "0110" two flags take the 0 and the 1, and 10 is left for the next number.
        if (Take("1")) return true;
        if (!Take("0")) Fail("a 0 or a 1");
        return false;
    }
    [[noreturn]] void Fail(const std::string& missing) const {
        throw DrawingError(missing + " is missing in its " + _what);
    }

private:
    std::string_view _text;
    const char* _what;
};

Affine Turn(float degrees) {
    const float angle = degrees * kHalfTurn / 180;
    return {{std::cos(angle), std::sin(angle)}, {-std::sin(angle), std::cos(angle)}, {}};
}
Affine Shift(Vec2 by) { return {.origin = by}; }
Affine Stretch(Vec2 by) { return {{by.x, 0}, {0, by.y}, {}}; }

Affine TakeTransform(Reader& in) {
    std::vector<float> n;
    // On a match, n gets the numbers up to the closing bracket. If that bracket never comes,
    // TakeNumber fails at the end of the text.
    const auto takes = [&](std::string_view name) {
        if (!in.Take(name)) return false;
        if (!in.Take("(")) in.Fail("a bracket");
        while (!in.Take(")")) n.push_back(in.TakeNumber());
        return true;
    };
    const auto slope = [&] { return std::tan(n[0] * kHalfTurn / 180); };
    if (takes("matrix")) {
        // A wrong count of numbers leaves the chain of branches and reaches the throw below.
        if (n.size() == 6) return {{n[0], n[1]}, {n[2], n[3]}, {n[4], n[5]}};
    } else if (takes("translate")) {
        if (n.size() == 1 || n.size() == 2) return Shift({n[0], n.size() == 2 ? n[1] : 0});
    } else if (takes("scale")) {
        // With one number, back() is that number again: scale(2) stretches by 2 and 2, scale(2 3)
        // by 2 and 3.
        if (n.size() == 1 || n.size() == 2) return Stretch({n[0], n.back()});
    } else if (takes("rotate")) {
        if (n.size() == 1) return Turn(n[0]);
        // The rightmost applies first: the centre moves to the origin, the turn happens there, and
        // the centre moves back.
        if (n.size() == 3) return Shift({n[1], n[2]}) * Turn(n[0]) * Shift({-n[1], -n[2]});
    } else if (takes("skewX")) {
        if (n.size() == 1) return {.up = {slope(), 1}};
    } else if (takes("skewY")) {
        if (n.size() == 1) return {.right = {1, slope()}};
    }
    throw DrawingError("its transform makes no sense");
}

// Follows a path's commands in the path's own units, and leaves knots in the world's.
class Pen {
public:
    Pen(const Affine& transform, Vec2 start) : _transform(transform), _start(start), _at(start) {
        _knots.push_back({InWorld(start), {}, {}});
    }
    Vec2 At() const { return _at; }

    // Lines, bows and arcs all end up here. A knot's tangentOut is known only when the next curve
    // leaves it, so it is filled in then. Tangents are offsets from their knot, in world units.
    void CurveTo(Vec2 leaving, Vec2 arriving, Vec2 end) {
        _knots.back().tangentOut = InWorld(leaving) - _knots.back().position;
        _knots.push_back({InWorld(end), InWorld(arriving) - InWorld(end), {}});
        _at = end;
    }
    void LineTo(Vec2 end) { CurveTo(Lerp(_at, end, 1 / 3.0f), Lerp(_at, end, 2 / 3.0f), end); }
    // A quadratic curve equals the cubic whose handles lie two thirds of the way from each end to
    // its single handle.
    void BowTo(Vec2 handle, Vec2 end) { CurveTo(Lerp(_at, handle, 2 / 3.0f), Lerp(end, handle, 2 / 3.0f), end); }

    // Worked out where the ellipse is the unit circle, and drawn in quarters at most.
    void ArcTo(Vec2 radii, float degrees, bool isLarge, bool isForward, Vec2 end) {
        if (end == _at) return;
        Affine ellipse = Turn(degrees) * Stretch({std::abs(radii.x), std::abs(radii.y)});
        if (ellipse.IsFlat()) return LineTo(end);
        // Half the chord, measured where the radius is 1. A chord of 20 with radii of 5 gives a
        // length of 2, so the radii double to 10 and half shrinks to 1.
        Vec2 half = ellipse.Inverse().Direction((end - _at) / 2);
        if (const float reach = Distance(half, Vec2()); reach > 1) {  // too small to get there: it grows
            ellipse = ellipse * Stretch({reach, reach});
            half = half / reach;
        }
        // The sine of half the angle the arc spans. The cap keeps rounding from putting a negative
        // number under the root below.
        const float sine = std::min(Distance(half, Vec2()), 1.0f);
        // The centre lies at a right angle to the chord, sqrt(1 - sine * sine) from its middle:
        // 0.8 for a sine of 0.6. The two flags choose the side.
        const Vec2 centre =
            Vec2{-half.y, half.x} * ((isLarge != isForward ? 1 : -1) * std::sqrt(1 - sine * sine) / sine);
        ellipse.origin = (_at + end) / 2 + ellipse.Direction(centre);

        const float angle = isLarge ? 2 * (kHalfTurn - std::asin(sine)) : 2 * std::asin(sine);
        // The 0.01 keeps rounding from adding a piece: a half circle gives 1.99, hence 2 pieces.
        const int pieces = std::max(1, static_cast<int>(std::ceil(2 * angle / kHalfTurn - 0.01f)));
        const float step = (isForward ? angle : -angle) / static_cast<float>(pieces);
        // The handle length that fits a cubic to an arc of this step, about 0.552 for a quarter.
        // It is negative for a backward arc, which turns the handles round too.
        const float handle = 4 / 3.0f * std::tan(step / 4);
        Vec2 from = -half - centre;
        for (int i = 1; i <= pieces; ++i) {
            const Vec2 to = Turn(step * 180 / kHalfTurn).Direction(from);
            // The last piece ends on the given end itself, so rounding in the turns doesn't carry
            // over into the next command.
            CurveTo(ellipse.Point(from + Vec2{-from.y, from.x} * handle),
                    ellipse.Point(to - Vec2{-to.y, to.x} * handle), i == pieces ? end : ellipse.Point(to));
            from = to;
        }
    }

    Spline Finish(bool isClosed) {
        if (isClosed) {
            // The last knot and the first are one.
            if (Distance(_knots.back().position, _knots.front().position) > 1e-3f) LineTo(_start);
            // The closing curve arrives at the last knot, so its tangent has to move to the first
            // before the last is dropped.
            _knots.front().tangentIn = _knots.back().tangentIn;
            _knots.pop_back();
        }
        if (_knots.size() < 2) throw DrawingError("a path needs at least two points");
        return Spline(std::move(_knots), isClosed);
    }

private:
    Vec3 InWorld(Vec2 p) const { return DrawingToWorld(_transform.Point(p)); }

    Affine _transform;
    Vec2 _start, _at;
    std::vector<Knot> _knots;
};

}  // namespace

// The y axis flips, since drawings count downwards: (1100, 400) becomes (1, 1).
Vec3 DrawingToWorld(Vec2 p) { return {(p.x - 1000) / 100, (500 - p.y) / 100}; }
Vec2 WorldToDrawing(Vec3 p) { return {1000 + 100 * p.x, 500 - 100 * p.y}; }

Affine ReadSvgTransform(std::string_view list) {
    Affine transform;
    // Each entry is multiplied on the right, so the last one applies first: "translate(10 0)
    // scale(2)" takes (5, 0) to (20, 0).
    for (Reader in(list, "transform"); !in.IsAtEnd();) transform = transform * TakeTransform(in);
    if (transform.IsFlat()) throw DrawingError("its transform leaves nothing of it");
    return transform;
}

Spline SplineFromSvgPath(std::string_view path, const Affine& transform) {
    Reader in(path, "path");
    const char first = in.TakeCommand().value_or(' ');
    if (first != 'M' && first != 'm') throw DrawingError("a path has to begin with M");
    Pen pen(transform, in.TakePair());

    Vec2 handle;  // the last one, which S and T go on from
    char before = 'M';
    // Pairs that follow the M without a letter are lines, relative ones after m. Later, numbers
    // without a letter repeat the last command.
    for (char command = first == 'M' ? 'L' : 'l'; !in.IsAtEnd();) {
        command = in.TakeCommand().value_or(command);
        const auto kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command)));
        // Capitals count from zero, small letters from where the command began. The copy in at
        // stays put while the pen moves.
        const Vec2 at = pen.At(), origin = kind == command ? Vec2() : at;
        const auto point = [&] { return origin + in.TakePair(); };
        // Mirrors the last handle about the current point, if the command before was of the same
        // family: handle (30, 0) at (50, 20) gives (70, 40). Otherwise the handle is the current
        // point.
        const auto mirrored = [&](std::string_view after) {
            return after.find(before) != after.npos ? at * 2 - handle : at;
        };
        if (kind == 'L') {
            pen.LineTo(point());
        } else if (kind == 'H') {
            pen.LineTo({origin.x + in.TakeNumber(), at.y});
        } else if (kind == 'V') {
            pen.LineTo({at.x, origin.y + in.TakeNumber()});
        } else if (kind == 'C' || kind == 'S') {
            const Vec2 leaving = kind == 'C' ? point() : mirrored("CS");
            handle = point();
            pen.CurveTo(leaving, handle, point());
        } else if (kind == 'Q' || kind == 'T') {
            handle = kind == 'Q' ? point() : mirrored("QT");
            pen.BowTo(handle, point());
        } else if (kind == 'A') {
            const Vec2 radii = in.TakePair();
            const float degrees = in.TakeNumber();
            const bool isLarge = in.TakeFlag(), isForward = in.TakeFlag();
            pen.ArcTo(radii, degrees, isLarge, isForward, point());
        } else if (kind == 'Z') {
            if (in.IsAtEnd()) return pen.Finish(true);
            throw DrawingError("a path is one curve, and nothing comes after its Z: break it apart");
        } else if (kind == 'M') {
            throw DrawingError("a path is one curve, with one M: break it apart");
        } else {
            throw DrawingError(std::string("a path knows no command ") + command);
        }
        before = kind;
    }
    return pen.Finish(false);
}

}  // namespace quenrel
