#include "Game/GuidedDrawing/Templates/ContentCatalog.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

namespace quenrel {

Task<bool> ContentCatalog::HasEntryAsync(std::string address) {
    const bool isDrawing = StartsWith(address, "Drawings/") || StartsWith(address, "MultiplayerDrawings/");
    return FromResult(isDrawing && Resources::Find(address, {".svg"}).has_value());
}

Task<Ref<Node>> ContentCatalog::InstantiateAsync(std::string address) {
    const std::shared_ptr<const DrawingTemplate> drawing = DrawingTemplate::Load(address);
    return FromResult(drawing ? Ref<Node>(drawing->Instantiate().GetNode()) : Ref<Node>());
}

}  // namespace quenrel
