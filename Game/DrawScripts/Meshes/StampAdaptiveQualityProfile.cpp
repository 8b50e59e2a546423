#include "Game/DrawScripts/Meshes/StampAdaptiveQualityProfile.h"

namespace quenrel {

namespace {

using Profile = StampAdaptiveQualityProfile;
using Type = LineDrawnType;
using Quality = StampMeshBuildQuality;

constexpr Profile kFull{8000, 3500, 2, 0.05f};
constexpr Profile kLiveMid{4500, 2000, 2, 0.09f};
constexpr Profile kLiveLow{2200, 1000, 1, 0.12f};
constexpr Profile kFinalMid{5200, 2200, 2, 0.075f};
constexpr Profile kFinalLow{3000, 1200, 1, 0.1f};

constexpr Profile kPencilLiveLow{1400, 900, 1, 0.11f, 0.95f, 1.05f, 0.06f, 0.1f, 35};
constexpr Profile kPencilFinalLow{2200, 1300, 1, 0.11f, 0.95f, 1.05f, 0.06f, 0.1f, 35};
constexpr Profile kSoftMid{1700, 1000, 1, 0.14f, 0.92f, 1.05f, 0.07f, 0.07f, 18};
constexpr Profile kSoftLow{1000, 700, 1, 0.2f, 0.85f, 1.0f, 0.05f, 0.05f, 12};
constexpr Profile kCharcoalLiveMid{1800, 1100, 1, 0.11f, 0.98f, 1.05f, 0.055f, 0.13f, 45};
constexpr Profile kCharcoalFinalMid{2600, 1400, 1, 0.11f, 0.98f, 1.05f, 0.055f, 0.13f, 45};
constexpr Profile kCharcoalLiveLow{1100, 800, 1, 0.14f, 0.92f, 1.0f, 0.05f, 0.1f, 35};
constexpr Profile kCharcoalFinalLow{1600, 1000, 1, 0.14f, 0.92f, 1.0f, 0.05f, 0.1f, 35};
constexpr Profile kSprayLiveMid{1600, 1000, 1, 0.14f, 0.92f, 1.05f, 0.22f, 0.1f, 180};
constexpr Profile kSprayFinalMid{2300, 1300, 1, 0.14f, 0.92f, 1.05f, 0.22f, 0.1f, 180};
constexpr Profile kSprayLiveLow{900, 650, 1, 0.18f, 0.85f, 1.0f, 0.18f, 0.08f, 180};
constexpr Profile kSprayFinalLow{1300, 900, 1, 0.18f, 0.85f, 1.0f, 0.18f, 0.08f, 180};
constexpr Profile kWatercolorFull{3200, 1500, 2, 0.16f, 1.0f, 1.15f, 0.16f, 0.1f, 45};
constexpr Profile kWatercolorLiveHigh{2200, 1100, 2, 0.16f, 1.0f, 1.15f, 0.16f, 0.1f, 45};
constexpr Profile kWatercolorLiveMid{1100, 700, 1, 0.22f, 0.92f, 1.05f, 0.13f, 0.08f, 32};
constexpr Profile kWatercolorFinalMid{1700, 900, 1, 0.22f, 0.92f, 1.05f, 0.13f, 0.08f, 32};
constexpr Profile kWatercolorLiveLow{650, 450, 1, 0.3f, 0.82f, 0.95f, 0.1f, 0.06f, 25};
constexpr Profile kWatercolorFinalLow{900, 650, 1, 0.3f, 0.82f, 0.95f, 0.1f, 0.06f, 25};

// By quality, in the order of the enumeration.
using Row = const Profile* [7];
constexpr Row kUsual = {&kFull, &kFull, &kLiveMid, &kLiveLow, &kFull, &kFinalMid, &kFinalLow};
constexpr Row kPencil = {&kFull, &kFull, &kLiveMid, &kPencilLiveLow, &kFull, &kFinalMid, &kPencilFinalLow};
constexpr Row kSoft = {&kFull, &kFull, &kSoftMid, &kSoftLow, &kFull, &kSoftMid, &kSoftLow};
constexpr Row kCharcoal = {
    &kFull, &kFull, &kCharcoalLiveMid, &kCharcoalLiveLow, &kFull, &kCharcoalFinalMid, &kCharcoalFinalLow};
constexpr Row kSpray = {&kFull, &kFull, &kSprayLiveMid, &kSprayLiveLow, &kFull, &kSprayFinalMid, &kSprayFinalLow};
constexpr Row kWatercolor = {&kWatercolorFull, &kWatercolorLiveHigh, &kWatercolorLiveMid, &kWatercolorLiveLow,
                             &kWatercolorFull, &kWatercolorFinalMid, &kWatercolorFinalLow};

const Row& RowOf(Type type) {
    switch (type) {
        case Type::StampPencil:
        case Type::StampCrayon:
            return kPencil;
        case Type::StampSoft:
            return kSoft;
        case Type::StampCharcoal:
            return kCharcoal;
        case Type::StampSpray:
            return kSpray;
        case Type::StampWatercolor:
            return kWatercolor;
        default:
            return kUsual;
    }
}

}  // namespace

const Profile& Profile::Resolve(Type lineType, Quality quality) {
    // A highlighter that is thinned out shows its stamps: it gets all of them everywhere.
    if (lineType == Type::StampHighlighter) return kFull;
    const auto index = static_cast<size_t>(quality);
    return *RowOf(lineType)[index < std::size(kUsual) ? index : 0];
}

}  // namespace quenrel
