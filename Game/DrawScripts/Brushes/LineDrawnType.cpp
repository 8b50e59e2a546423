/*
 * Answers questions about line types: which family a type belongs to, what the player sees it
 * called and which preview picture it has. The families are tested by value ranges and build on
 * each other, so a change to the classic or stamp range also changes what counts as ribbon, brush
 * override or selectable. Names and previews come from one table, read through InfoOf.
 */
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

#include <iterator>

namespace quenrel {

namespace {

struct TypeInfo {
    const char* name;
    const char* displayName;
    const char* preview;
};
// Indexed by the value of LineDrawnType, so the order must match the enumeration. The entry
// without a name fills the gap at 6 and keeps StampSoft at 7; without it, all later types would
// get their neighbour's texts.
constexpr TypeInfo kTypes[] = {
    {"Sketch", "Classic", "Classic"},
    {"Contour", "Classic", "Classic"},
    {"Fill", "Classic", "Classic"},
    {"NeonLine", "Neon", "Classic"},
    {"Pixel", "Pixel", "Classic"},
    {"StampPencil", "Pencil", "Pencil"},
    {nullptr, "Brush", "Classic"},
    {"StampSoft", "Soft Brush", "StampMarker"},
    {"StampCrayon", "Crayon", "StampCrayon"},
    {"StampHighlighter", "Highlighter", "StampHighlighter"},
    {"StampCharcoal", "Charcoal", "StampCharcoal"},
    {"StampSpray", "Spray", "Spray"},
    {"StampWatercolor", "Watercolor", "StampWatercolor"},
};
constexpr TypeInfo kUnknown = kTypes[6];

const TypeInfo& InfoOf(LineDrawnType type) {
    // A negative value becomes a huge index here, so the one comparison below catches both ends:
    // -1 and 13 both give kUnknown.
    const auto index = static_cast<size_t>(type);
    return index < std::size(kTypes) ? kTypes[index] : kUnknown;
}

}  // namespace

bool LineDrawnTypeUtility::IsClassicFallback(LineDrawnType type) {
    return type >= LineDrawnType::Sketch && type <= LineDrawnType::Fill;
}
bool LineDrawnTypeUtility::IsRibbon(LineDrawnType type) { return IsClassicFallback(type) || IsNeon(type); }
bool LineDrawnTypeUtility::IsPixel(LineDrawnType type) { return type == LineDrawnType::Pixel; }
bool LineDrawnTypeUtility::IsNeon(LineDrawnType type) { return type == LineDrawnType::NeonLine; }
bool LineDrawnTypeUtility::IsSpecialLockedMode(LineDrawnType type) { return IsNeon(type) || IsPixel(type); }
bool LineDrawnTypeUtility::IsStamp(LineDrawnType type) {
    // StampPencil is 5 and stands apart from the range 7 to 12, which leaves the unused 6 out.
    return type == LineDrawnType::StampPencil ||
           (type >= LineDrawnType::StampSoft && type <= LineDrawnType::StampWatercolor);
}
bool LineDrawnTypeUtility::IsHeavyStampLineType(LineDrawnType type) {
    using enum LineDrawnType;
    return type == StampSoft || type == StampCharcoal || type == StampSpray || type == StampWatercolor;
}
bool LineDrawnTypeUtility::ShouldUseStampLivePreview(LineDrawnType type) {
    return IsStamp(type) && type != LineDrawnType::StampSoft && type != LineDrawnType::StampHighlighter;
}
bool LineDrawnTypeUtility::IsBrushOverride(LineDrawnType type) { return IsStamp(type); }
bool LineDrawnTypeUtility::IsSelectableInStepDrawing(LineDrawnType type) {
    return IsClassicFallback(type) || IsStamp(type);
}
LineDrawnType LineDrawnTypeUtility::ToClassicHudAlias(LineDrawnType type) {
    return IsClassicFallback(type) ? LineDrawnType::Fill : type;
}

std::string LineDrawnTypeUiNames::GetBrushDisplayName(LineDrawnType type) { return InfoOf(type).displayName; }
std::string LineDrawnTypeUiNames::GetBrushPreviewPath(LineDrawnType type) {
    return std::string("Brushes/StrokesPreview/") + InfoOf(type).preview;
}

std::string ToString(LineDrawnType type) {
    // The gap and unknown values have a null name, from which no string may be built: 6 becomes
    // "6" and 99 becomes "99".
    const char* name = InfoOf(type).name;
    return name ? name : std::to_string(static_cast<int>(type));
}

}  // namespace quenrel
