#include "Game/DadiZaze/Battle/FigurePath.h"

#include "Engine/Graphics/Renderer.h"
#include "Engine/Scene/Node.h"
#include "Game/GuidedDrawing/Hints/HintRenderResourcesProvider.h"
#include "Game/GuidedDrawing/Hints/HintSettings.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Templates/SvgPath.h"

namespace quenrel {

void FigurePath::OnCreated() {
    if (d.empty()) return;
    const Spline figure = SplineFromSvgPath(d, ReadSvgTransform("translate(1000 500)"));  // to a drawing's middle
    GetNode().GetOrAdd<SplineContainer>().splines = {figure};

    auto& band = Node::Create("Band", &GetNode()).Add<LineRenderer>();
    band.SetWorldSpace(false);
    band.SetMaterial(HintRenderResourcesProvider::GetLineMaterial());
    band.SetSortingLayer(HintSettings().SortingLayerName());
    band.SetWidth(bandWidth, bandWidth);
    band.SetColor(bandColor, bandColor);
    band.SetPositions(figure.Flatten(0.002f));
}

}  // namespace quenrel
