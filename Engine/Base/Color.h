// Colours: straight alpha, gamma-encoded channels in 0..1 (above 1 only where something glows).
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace quenrel {

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
};

inline constexpr Color kWhite{1, 1, 1, 1};
inline constexpr Color kBlack{0, 0, 0, 1};
inline constexpr Color kClear{0, 0, 0, 0};

// What a vertex carries.
struct Rgba8 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr bool operator==(const Rgba8&) const = default;
    static Rgba8 From(Color color);  // halves to even, clamped
    Color ToColor() const;
};

struct Hsv {
    float h = 0, s = 0, v = 0;  // all 0..1
};
Hsv ToHsv(Color color);
Color FromHsv(Hsv hsv, float alpha = 1);

float Luminance(Color color);  // BT.709 weights on the channels as they are
float GammaToLinear(float channel);

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA", or one of the usual colour names.
std::optional<Color> ParseColor(std::string_view text);

}  // namespace quenrel
