// What a stroke is drawn with.
#pragma once

#include <string>

namespace quenrel {

// Stored in drawings and sent to other players: the values stay as they are. There is no 6.
enum class LineDrawnType {
    Sketch = 0,
    Contour = 1,
    Fill = 2,
    NeonLine = 3,
    Pixel = 4,
    StampPencil = 5,
    StampSoft = 7,
    StampCrayon = 8,
    StampHighlighter = 9,
    StampCharcoal = 10,
    StampSpray = 11,
    StampWatercolor = 12,
};

// Any integer may come in here, since types arrive from files and other players: unknown ones are none of all this.
struct LineDrawnTypeUtility {
    static bool IsClassicFallback(LineDrawnType type);  // Sketch, Contour, Fill
    static bool IsRibbon(LineDrawnType type);           // those and NeonLine
    static bool IsPixel(LineDrawnType type);
    static bool IsNeon(LineDrawnType type);
    static bool IsSpecialLockedMode(LineDrawnType type);  // NeonLine, Pixel: the player never changes them for a brush
    static bool IsStamp(LineDrawnType type);
    // Those with so many stamps that weak devices get smaller budgets for them.
    static bool IsHeavyStampLineType(LineDrawnType type);
    // May it have fewer stamps while it is drawn? With the even ones that would show.
    static bool ShouldUseStampLivePreview(LineDrawnType type);
    static bool IsBrushOverride(LineDrawnType type);  // a brush that takes the place of the step's own line type
    static bool IsSelectableInStepDrawing(LineDrawnType type);
    // The three classic types are one brush to the player: Fill stands for them.
    static LineDrawnType ToClassicHudAlias(LineDrawnType type);
};

struct LineDrawnTypeUiNames {
    static std::string GetBrushDisplayName(LineDrawnType type);
    static std::string GetBrushPreviewPath(LineDrawnType type);
};

// The enumeration's own name, or the number of a value that has none.
std::string ToString(LineDrawnType type);

}  // namespace quenrel
