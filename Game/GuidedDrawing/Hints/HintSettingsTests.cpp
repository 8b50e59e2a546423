/*
 * Pins down how hint settings round and clamp widths, and which sorting layer a step ends up on.
 * Widths go in through the setter and come out through the getter of the same mode, each time on
 * fresh settings.
 */
#include "Game/GuidedDrawing/Hints/HintSettings.h"

#include <gmock/gmock.h>

#include "Game/DrawScripts/Brushes/BrushWidthMode.h"

namespace quenrel {
namespace {

TEST(HintSettings, RoundsWidthsToStepsAndHalvesToEven) {
    const auto stored = [](BrushWidthMode mode, float value) {
        HintSettings settings;
        settings.SetBrushWidth(mode, value);
        return settings.GetBrushWidth(mode);
    };
    const auto width = [&](float value) { return stored(BrushWidthMode::ContinuousWorld, value); };
    EXPECT_FLOAT_EQ(width(0.4f), 0.35f);
    // 24.68 steps round up to 25, which is 0.125.
    EXPECT_FLOAT_EQ(width(24.68f * 0.005f), 0.125f);
    // 2.5 steps go down to 2 and 3.5 go up to 4, so halves end on the even step.
    EXPECT_FLOAT_EQ(width(2.5f * 0.005f), 0.01f);
    EXPECT_FLOAT_EQ(width(3.5f * 0.005f), 0.02f);
    const auto cells = [&](float value) { return stored(BrushWidthMode::PixelDiscrete, value); };
    EXPECT_EQ(cells(2.5f), 2);
    // Rounds to 4 first and is then clamped to 3, while 0.2 below rounds to 0 and is raised to 1.
    EXPECT_EQ(cells(3.5f), 3);
    EXPECT_EQ(cells(0.2f), 1);
    EXPECT_EQ(cells(std::numeric_limits<float>::infinity()), 1);
}

TEST(HintSettings, ClampsWhatContentSaysOnceTheLineTypeIsSet) {
    HintSettings settings;
    // Written straight to the field, so nothing checks it before SetLineType does.
    settings.lineWidth = 5;
    settings.SetLineType(LineDrawnType::Fill);
    EXPECT_FLOAT_EQ(settings.lineWidth, 0.35f);
}

TEST(HintRenderLayer, TakesTheLineTypesLayerOnlyWithoutOneOfItsOwn) {
    const auto name = &HintRenderLayerUtility::ToSortingLayerName;
    EXPECT_EQ(name(HintRenderLayer::Auto, LineDrawnType::NeonLine), "NeonLine");
    EXPECT_EQ(name(HintRenderLayer::Auto, LineDrawnType::StampCrayon), "Default");
    // 107 has no enumerator, but it lies between Layer01 and Layer35 and so counts as a layer: 107
    // - 100 gives the 07.
    EXPECT_EQ(name(static_cast<HintRenderLayer>(107), LineDrawnType::NeonLine), "Layer07");
    EXPECT_EQ(name(HintRenderLayer::Layer35, LineDrawnType::Sketch), "Layer35");
    // One past Layer35 is no layer any more, so the line type decides.
    EXPECT_EQ(name(static_cast<HintRenderLayer>(136), LineDrawnType::Contour), "Contour");
    EXPECT_EQ(name(HintRenderLayer::LegacyFill, LineDrawnType::Sketch), "Fill");
}

}  // namespace
}  // namespace quenrel
