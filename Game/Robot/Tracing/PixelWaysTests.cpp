/*
 * Checks how many cells PixelWays has to paint by spilling beside the shapes: on a small outline
 * with known counts, and on the pixel steps of the drawings in the resources, where there must be
 * none.
 */
#include "Game/Robot/Tracing/PixelWays.h"

#include <gtest/gtest.h>

#include "Engine/Data/Resources.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

namespace quenrel {
namespace {

TEST(PixelWays, CountWhereTheBrushIsTooWide) {
    // Three cells in the lower row and two above, at 0.6 units a cell. A brush of 2 fits once and
    // leaves the third lower cell bare; one of 3 fits nowhere, so all five count.
    const std::vector<Vec2> boot{{0, 0}, {1.8f, 0}, {1.8f, 0.6f}, {1.2f, 0.6f}, {1.2f, 1.2f}, {0, 1.2f}};
    EXPECT_EQ(PixelWays({boot}, 1).spills, 0);
    EXPECT_EQ(PixelWays({boot}, 2).spills, 1);
    EXPECT_EQ(PixelWays({boot}, 3).spills, 5);
}

TEST(Drawings, OfPixelsCanBeFilledWithTheBrushThatEachStepBeginsWith) {
    Resources::Open("Resources");
    for (const std::string& key : Resources::KeysBelow("Drawings", ".svg")) {
        const auto drawing = DrawingTemplate::Load(key);
        if (!drawing) continue;
        for (const DrawingTemplate::Step& step : drawing->Steps()) {
            if (step.settings.LineType() != LineDrawnType::Pixel) continue;
            std::vector<std::vector<Vec2>> shapes;
            for (const Spline& spline : step.splines) {
                shapes.emplace_back();
                for (const Knot& knot : spline.Knots()) shapes.back().push_back(knot.position.XY());
            }
            EXPECT_EQ(PixelWays(shapes, step.settings.pixelBrushSize).spills, 0) << key << ", step " << step.id;
        }
    }
}

}  // namespace
}  // namespace quenrel
