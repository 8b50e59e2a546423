// The colours that the widgets themselves know. All others are in Resources/UI/Colors.json.
#pragma once

#include "Engine/Base/Color.h"

namespace quenrel {

constexpr Color FromHex(uint32_t rgb) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, 1};
}

inline constexpr Color kInk = FromHex(0x232B7A);
inline constexpr Color kPaper = kWhite;
inline constexpr Color kChosenPaint = FromHex(0xB9A2FF);
inline constexpr Color kFocusRing = FromHex(0x1E62E6);
inline constexpr Color kDisabledInk = FromHex(0xA9AECB);
inline constexpr Color kDisabledPaint = FromHex(0xEEF0F7);
inline constexpr Color kDisabledText = FromHex(0x62688E);
inline constexpr float kDisabledPicture = 0.34f;  // Ink this thin on the disabled paint is the disabled ink

}  // namespace quenrel
