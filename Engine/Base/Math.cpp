/*
 * Holds the engine's arithmetic: rounding, rotations, matrices, boxes and noise. Quaternions and
 * matrices both act on column vectors, so in a product the right-hand factor applies first; Pose
 * turns a rotation into matrix columns, and Bounds::Transformed sends corners through such a
 * matrix. Degenerate quaternions and matrices give a default value where dividing would produce
 * infinities. The noise reads a table that is filled on first use and not changed afterwards.
 */
#include "Engine/Base/Math.h"

namespace quenrel {

namespace {

// Converting a double outside int's range is undefined in C++, so NaN becomes 0 and the rest is
// clamped first.
int ToInt(double value) {
    if (std::isnan(value)) return 0;
    return static_cast<int>(std::clamp(value, -2147483648.0, 2147483647.0));
}

// fmod keeps the sign of its input, so -90 stays -90 and needs the added 360 to become 270.
float Wrap360(float degrees) {
    const float wrapped = std::fmod(degrees, 360.0f);
    const float positive = wrapped < 0 ? wrapped + 360.0f : wrapped;
    return positive < 360.0f ? positive : 0;  // a hair below 0 rounds to 360
}

}  // namespace

// A half goes to the even neighbour: 2.5 gives 2, 3.5 gives 4, and -2.5 has floor -3, which is
// odd, so it gives -2.
int RoundHalfEven(double value) {
    const double floor = std::floor(value);
    const double rest = value - floor;
    const bool up = rest > 0.5 || (rest == 0.5 && std::fmod(floor, 2.0) != 0.0);
    return ToInt(up ? floor + 1 : floor);
}

int RoundHalfAwayFromZero(double value) { return ToInt(std::round(value)); }

// Turns about z first, then x, then y. ToEuler takes apart exactly this order, so the two must
// change together.
Quat Quat::FromEuler(Vec3 degrees) {
    const Vec3 half = degrees * (0.5f * kDegToRad);
    const Quat aboutX{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quat aboutY{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quat aboutZ{0, 0, std::sin(half.z), std::cos(half.z)};
    return aboutY * aboutX * aboutZ;
}

Vec3 Quat::ToEuler() const {
    // Rounding can push the sine slightly past 1, where asin would give NaN.
    const float sinX = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    Vec3 radians;
    radians.x = std::asin(sinX);
    if (std::abs(sinX) > 0.99999f) {  // looking straight up or down: y and z turn about the same axis
        // Only the combined turn can be recovered here, and y gets all of it: x = 90, y = 50, z =
        // 20 comes back with y = 30.
        radians.y = 2 * std::atan2(y, w);
    } else {
        radians.y = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y));
        radians.z = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z));
    }
    return {Wrap360(radians.x * kRadToDeg), Wrap360(radians.y * kRadToDeg), Wrap360(radians.z * kRadToDeg)};
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

// Gives the same as q * v * inverse(q) with two cross products. It holds for unit quaternions
// only.
Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 axis{x, y, z};
    const Vec3 t = Cross(axis, v) * 2;
    return v + t * w + Cross(axis, t);
}

// Dividing by the squared length makes this right for quaternions that aren't of unit length too.
Quat Quat::Inverse() const {
    const float lengthSquared = x * x + y * y + z * z + w * w;
    if (lengthSquared < 1e-12f) return {};
    return {-x / lengthSquared, -y / lengthSquared, -z / lengthSquared, w / lengthSquared};
}

Quat Quat::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    // Written as a negation so that a NaN length also ends in the default.
    if (!(length > 1e-6f)) return {};
    return {x / length, y / length, z / length, w / length};
}

Quat Slerp(Quat a, Quat b, float t) {
    t = Clamp01(t);
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // q and -q are the same rotation, so flipping b changes only the path taken.
    if (cosine < 0) {  // the short way round
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float fromA = 1 - t, fromB = t;
    // For nearly equal rotations sin(angle) approaches 0, so the plain linear weights stay;
    // Normalized mends the length.
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        fromA = std::sin((1 - t) * angle) / std::sin(angle);
        fromB = std::sin(t * angle) / std::sin(angle);
    }
    return Quat{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
                a.w * fromA + b.w * fromB}
        .Normalized();
}

// Scales, then rotates, then moves. The columns are the images of the three scaled axes, with the
// position in the fourth.
Mat4 Mat4::Pose(Vec3 position, Quat q, Vec3 scale) {
    Mat4 m;
    const Vec3 axes[3] = {q * Vec3{scale.x, 0, 0}, q * Vec3{0, scale.y, 0}, q * Vec3{0, 0, scale.z}};
    for (int c = 0; c < 3; ++c) {
        m.at(0, c) = axes[c].x;
        m.at(1, c) = axes[c].y;
        m.at(2, c) = axes[c].z;
    }
    m.at(0, 3) = position.x;
    m.at(1, 3) = position.y;
    m.at(2, 3) = position.z;
    return m;
}

// Maps the box to -1..1 on each axis, near to -1 and far to 1. With left 0 and right 800, x = 200
// lands at 200 / 400 - 1 = -0.5. The two ends of an axis must differ.
Mat4 Mat4::Ortho(float left, float right, float bottom, float top, float near, float far) {
    Mat4 m;
    m.at(0, 0) = 2 / (right - left);
    m.at(1, 1) = 2 / (top - bottom);
    m.at(2, 2) = 2 / (far - near);
    m.at(0, 3) = -(right + left) / (right - left);
    m.at(1, 3) = -(top + bottom) / (top - bottom);
    m.at(2, 3) = -(far + near) / (far - near);
    return m;
}

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 result;
    for (int r = 0; r < 4; ++r) {
        for (int c = 0; c < 4; ++c) {
            float sum = 0;
            for (int k = 0; k < 4; ++k) sum += at(r, k) * o.at(k, c);
            result.at(r, c) = sum;
        }
    }
    return result;
}

// The bottom row is ignored and nothing is divided by w, so this suits poses and Ortho, not
// perspective.
Vec3 Mat4::Point(Vec3 p) const { return Direction(p) + Vec3{at(0, 3), at(1, 3), at(2, 3)}; }

Vec3 Mat4::Direction(Vec3 d) const {
    return {at(0, 0) * d.x + at(0, 1) * d.y + at(0, 2) * d.z, at(1, 0) * d.x + at(1, 1) * d.y + at(1, 2) * d.z,
            at(2, 0) * d.x + at(2, 1) * d.y + at(2, 2) * d.z};
}

Mat4 Mat4::Inverse() const {
    // Gauss-Jordan on doubles; matrices are few and a vanishing scale must not give infinities.
    double a[4][8] = {};
    for (int r = 0; r < 4; ++r) {
        for (int c = 0; c < 4; ++c) a[r][c] = at(r, c);
        // The right half starts as the identity; the steps that turn the left half into the
        // identity turn this one into the inverse.
        a[r][4 + r] = 1;
    }
    for (int column = 0; column < 4; ++column) {
        // Taking the largest value in the column limits rounding errors and copes with a zero on
        // the diagonal.
        int pivot = column;
        for (int r = column + 1; r < 4; ++r) {
            if (std::abs(a[r][column]) > std::abs(a[pivot][column])) pivot = r;
        }
        // No usable pivot means the matrix has no inverse, as with a scale of 0 on one axis; the
        // caller gets a default Mat4.
        if (std::abs(a[pivot][column]) < 1e-20) return {};
        std::swap(a[pivot], a[column]);
        const double scale = 1 / a[column][column];
        for (double& value : a[column]) value *= scale;
        for (int r = 0; r < 4; ++r) {
            if (r == column) continue;
            const double factor = a[r][column];
            for (int c = 0; c < 8; ++c) a[r][c] -= factor * a[column][c];
        }
    }
    Mat4 result;
    for (int r = 0; r < 4; ++r) {
        for (int c = 0; c < 4; ++c) result.at(r, c) = static_cast<float>(a[r][4 + c]);
    }
    return result;
}

Rect Rect::Intersection(const Rect& o) const {
    const Vec2 min{std::max(x, o.x), std::max(y, o.y)};
    const Vec2 max{std::min(x + width, o.x + o.width), std::min(y + height, o.y + o.height)};
    return {min.x, min.y, std::max(0.0f, max.x - min.x), std::max(0.0f, max.y - min.y)};
}

Rect Rect::Union(const Rect& o) const {
    return Between({std::min(x, o.x), std::min(y, o.y)},
                   {std::max(x + width, o.x + o.width), std::max(y + height, o.y + o.height)});
}

void Bounds::Add(Vec3 p) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
}

void Bounds::Add(const Bounds& other) {
    if (other.IsEmpty()) return;
    Add(other.min);
    Add(other.max);
}

// Boxes that merely touch count as overlapping.
bool Bounds::Overlaps(const Bounds& o) const {
    return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y && min.z <= o.max.z &&
           o.min.z <= max.z;
}

Bounds Bounds::Transformed(const Mat4& m) const {
    Bounds result;
    if (IsEmpty()) return result;
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of corner choose max or min for x, y and z: 5 is max.x, min.y, max.z. The
        // result encloses the turned box and is usually larger, so transforming step by step grows
        // it more than one combined matrix would.
        result.Add(m.Point({corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z}));
    }
    return result;
}

namespace {

// A fixed shuffle of 0..255, made once by a small generator, so that noise is the same on every machine.
const std::array<uint8_t, 256>& NoiseTable() {
    static const std::array<uint8_t, 256> table = [] {
        std::array<uint8_t, 256> t{};
        for (int i = 0; i < 256; ++i) t[i] = static_cast<uint8_t>(i);
        uint32_t state = 2463534242u;
        // Swaps each place, from the last down, with one at or before it, so each value stays in
        // the table exactly once. Changing the start value or the shifts changes all noise made
        // with it.
        for (int i = 255; i > 0; --i) {
            state ^= state << 13;
            state ^= state >> 17;
            state ^= state << 5;
            std::swap(t[i], t[state % (i + 1)]);
        }
        return t;
    }();
    return table;
}

// The low three bits pick one of eight directions, four diagonal and four along the axes; the
// result is the dot product with the offset from the corner.
float Slope(int hash, float x, float y) {
    switch (hash & 7) {
        case 0:
            return x + y;
        case 1:
            return x - y;
        case 2:
            return -x + y;
        case 3:
            return -x - y;
        case 4:
            return x;
        case 5:
            return -x;
        case 6:
            return y;
        default:
            return -y;
    }
}

// Runs from 0 to 1 with no slope at either end, so neighbouring cells join without a visible
// crease.
float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
    const auto& table = NoiseTable();
    const float floorX = std::floor(x), floorY = std::floor(y);
    // fmod keeps large coordinates within int before the cast, and the mask brings negative cells
    // round: -1 becomes 255. The pattern therefore repeats after 256 units.
    const int cellX = static_cast<int>(std::fmod(floorX, 256.0f)) & 255;
    const int cellY = static_cast<int>(std::fmod(floorY, 256.0f)) & 255;
    const float dx = x - floorX, dy = y - floorY;
    auto corner = [&](int ox, int oy) {
        // Looking up x first and adding y before the second lookup makes the direction depend on
        // both.
        const int hash = table[(table[(cellX + ox) & 255] + cellY + oy) & 255];
        return Slope(hash, dx - static_cast<float>(ox), dy - static_cast<float>(oy));
    };
    const float bottom = Lerp(corner(0, 0), corner(1, 0), Fade(dx));
    const float top = Lerp(corner(0, 1), corner(1, 1), Fade(dx));
    // Moves -1..1 to 0..1. At whole coordinates the offset from the corner is zero, so the noise
    // there is exactly 0.5.
    return 0.5f + 0.5f * Lerp(bottom, top, Fade(dy));
}

}  // namespace quenrel
