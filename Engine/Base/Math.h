// Vectors, rotations, matrices, boxes, and the few numeric rules that have to be the same everywhere.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>

namespace quenrel {

inline constexpr float kPi = 3.14159265358979323846f;
inline constexpr float kDegToRad = kPi / 180.0f;
inline constexpr float kRadToDeg = 180.0f / kPi;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    // Zero when the vector is too short to have a direction.
    Vec2 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec2{};
    }
    constexpr Vec2 Perpendicular() const { return {-y, x}; }  // turned left by 90 degrees
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vec2 XY() const { return {x, y}; }

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vec3 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec3{};
    }
};

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
// On the way from a to b.
template <class Vec>
constexpr Vec NearestOnSegment(Vec p, Vec a, Vec b) {
    const Vec way = b - a;
    const float length2 = way.LengthSquared();
    const float share = length2 < 1e-12f ? 0 : std::clamp(Dot(p - a, way) / length2, 0.0f, 1.0f);
    return a + way * share;
}
template <class Vec>
constexpr float SquaredDistanceToSegment(Vec p, Vec a, Vec b) {
    return (p - NearestOnSegment(p, a, b)).LengthSquared();
}
inline bool IsFinite(Vec2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }
inline bool IsFinite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
// Counter-clockwise from a to b, in degrees, in (-180, 180].
inline float SignedAngle(Vec2 a, Vec2 b) {
    return std::atan2(Cross(a, b) + 0.0f, Dot(a, b)) * kRadToDeg;  // + 0: minus zero would turn the other way
}

template <class T>
constexpr T Lerp(T a, T b, float t) {
    return a + (b - a) * t;
}
constexpr float Clamp01(float v) { return v > 0 ? (v < 1 ? v : 1) : 0; }  // not-a-number gives 0
constexpr float SmoothStep(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}
inline bool Approximately(float a, float b) {
    return std::abs(a - b) <
           std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// Halves go to the even neighbour: the rule of the whole game unless a place says otherwise.
// Values beyond the range of int stop at its ends; not-a-number gives 0.
int RoundHalfEven(double value);
int RoundHalfAwayFromZero(double value);

struct Mat4;

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quat&) const = default;
    // Turns about x, y and z in degrees, applied in the order z, x, y.
    static Quat FromEuler(Vec3 degrees);
    static Quat AboutZ(float degrees) { return FromEuler({0, 0, degrees}); }
    Vec3 ToEuler() const;  // each angle in [0, 360)
    Quat operator*(const Quat& o) const;
    Vec3 operator*(Vec3 v) const;
    Quat Inverse() const;
    Quat Normalized() const;  // identity for a zero quaternion
};
Quat Slerp(Quat a, Quat b, float t);

// Row r, column c is at(r, c); points are columns, so (a * b) applies b first.
struct Mat4 {
    std::array<float, 16> columns = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    constexpr float& at(int row, int column) { return columns[column * 4 + row]; }
    constexpr float at(int row, int column) const { return columns[column * 4 + row]; }
    constexpr bool operator==(const Mat4&) const = default;
    static Mat4 Pose(Vec3 position, Quat rotation, Vec3 scale);
    static Mat4 Ortho(float left, float right, float bottom, float top, float near, float far);
    Mat4 operator*(const Mat4& o) const;
    Vec3 Point(Vec3 p) const;      // without a perspective divide
    Vec3 Direction(Vec3 d) const;  // without the translation
    Mat4 Inverse() const;          // identity when there is none
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    constexpr bool Overlaps(const Rect& o) const {
        return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
    }
    static constexpr Rect Between(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    Rect Intersection(const Rect& o) const;  // of no size where they don't meet
    Rect Union(const Rect& o) const;         // the box around both
};

// An axis-aligned box that starts empty and grows.
struct Bounds {
    Vec3 min{std::numeric_limits<float>::max(), std::numeric_limits<float>::max(), std::numeric_limits<float>::max()};
    Vec3 max{-min.x, -min.y, -min.z};

    static Bounds Around(Vec3 center, Vec3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    constexpr bool operator==(const Bounds&) const = default;
    bool IsEmpty() const { return min.x > max.x; }
    Vec3 Center() const { return IsEmpty() ? Vec3{} : (min + max) * 0.5f; }
    Vec3 Size() const { return IsEmpty() ? Vec3{} : max - min; }
    void Add(Vec3 point);
    void Add(const Bounds& other);
    bool Overlaps(const Bounds& o) const;
    Bounds Transformed(const Mat4& m) const;
};

// Smooth noise in about 0..1, the same for the same place.
float PerlinNoise(float x, float y);

}  // namespace quenrel
