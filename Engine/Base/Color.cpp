/*
 * Converts colours between floats, bytes, HSV and text. Floats become bytes by clamping and
 * rounding, and bytes become floats by dividing by 255. Text is either looked up in a table of
 * names or read digit by digit as hex; both ways end in one 32-bit number with red in the top byte
 * and alpha in the lowest, which FromRgba takes apart.
 */
#include "Engine/Base/Color.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>

#include "Engine/Base/Math.h"

namespace quenrel {

Rgba8 Rgba8::From(Color color) {
    auto byte = [](float channel) { return static_cast<uint8_t>(RoundHalfEven(Clamp01(channel) * 255.0f)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

Color Rgba8::ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

// The hue is found by which channel is largest: red starts at 0, green at 2, blue at 4, and the
// difference of the other two moves it by up to 1 either way. Dividing by 6 brings that to 0..1.
Hsv ToHsv(Color c) {
    const float max = std::max({c.r, c.g, c.b}), min = std::min({c.r, c.g, c.b});
    const float span = max - min;
    Hsv hsv{0, max > 0 ? span / max : 0, max};
    // Greys have no hue and keep 0; going on would divide by zero.
    if (span <= 0) return hsv;
    if (max == c.r) {
        hsv.h = (c.g - c.b) / span;
    } else if (max == c.g) {
        hsv.h = 2 + (c.b - c.r) / span;
    } else {
        hsv.h = 4 + (c.r - c.g) / span;
    }
    hsv.h /= 6;
    // Only hues between magenta and red get here: (1, 0, 1) gives -1, then -1/6, and ends as 5/6.
    if (hsv.h < 0) hsv.h += 1;
    return hsv;
}

// Each channel is the same curve, shifted round the six-part colour circle. For hue 0, red has k =
// 5 and stays at v, while green (k = 3) and blue (k = 1) fall to v - v * s.
Color FromHsv(Hsv hsv, float alpha) {
    auto channel = [&](float shift) {
        const float k = std::fmod(shift + hsv.h * 6, 6.0f);
        return hsv.v - hsv.v * hsv.s * std::max(0.0f, std::min({k, 4 - k, 1.0f}));
    };
    return {channel(5), channel(3), channel(1), alpha};
}

float Luminance(Color c) { return 0.2126f * c.r + 0.7152f * c.g + 0.0722f * c.b; }

float GammaToLinear(float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); }

namespace {

constexpr std::array<std::pair<std::string_view, uint32_t>, 22> kNames = {{
    {"aqua", 0x00FFFFFF},   {"black", 0x000000FF},     {"blue", 0x0000FFFF},    {"brown", 0xA52A2AFF},
    {"cyan", 0x00FFFFFF},   {"darkblue", 0x0000A0FF},  {"fuchsia", 0xFF00FFFF}, {"green", 0x008000FF},
    {"grey", 0x808080FF},   {"lightblue", 0xADD8E6FF}, {"lime", 0x00FF00FF},    {"magenta", 0xFF00FFFF},
    {"maroon", 0x800000FF}, {"navy", 0x000080FF},      {"olive", 0x808000FF},   {"orange", 0xFFA500FF},
    {"purple", 0x800080FF}, {"red", 0xFF0000FF},       {"silver", 0xC0C0C0FF},  {"teal", 0x008080FF},
    {"white", 0xFFFFFFFF},  {"yellow", 0xFFFF00FF},
}};

Color FromRgba(uint32_t value) {
    return Rgba8{static_cast<uint8_t>(value >> 24), static_cast<uint8_t>(value >> 16), static_cast<uint8_t>(value >> 8),
                 static_cast<uint8_t>(value)}
        .ToColor();
}

}  // namespace

// Names match in lower case only; hex digits may be in either case.
std::optional<Color> ParseColor(std::string_view text) {
    if (text.empty()) return std::nullopt;
    if (text[0] != '#') {
        for (const auto& [name, value] : kNames) {
            if (text == name) return FromRgba(value);
        }
        return std::nullopt;
    }
    text.remove_prefix(1);
    const bool isShort = text.size() == 3 || text.size() == 4;
    if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
    uint32_t value = 0;
    for (const char c : text) {
        uint32_t digit;
        if (c >= '0' && c <= '9') {
            digit = c - '0';
        } else if (c >= 'a' && c <= 'f') {
            digit = c - 'a' + 10;
        } else if (c >= 'A' && c <= 'F') {
            digit = c - 'A' + 10;
        } else {
            return std::nullopt;
        }
        value = value << 4 | digit;
        // In the short forms each digit stands for two: "#F0a" reads as FF00AA.
        if (isShort) value = value << 4 | digit;
    }
    // Without alpha digits the colour is opaque.
    if (text.size() == 3 || text.size() == 6) value = value << 8 | 0xFF;
    return FromRgba(value);
}

}  // namespace quenrel
