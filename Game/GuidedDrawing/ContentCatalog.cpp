#include "Game/GuidedDrawing/ContentCatalog.h"

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Game/GuidedDrawing/DrawingTemplate.h"
#include "Game/GuidedDrawing/GuidedDrawingSession.h"

namespace quenrel {

Task<bool> ContentCatalog::HasEntryAsync(std::string address) {
    const bool isDrawing = StartsWith(address, "Drawings/") || StartsWith(address, "MultiplayerDrawings/");
    return FromResult(isDrawing && Resources::Find(address, {".svg"}).has_value());
}

// Reading a drawing takes about as long as a frame, so it isn't done in one.
Task<Ref<Node>> ContentCatalog::InstantiateAsync(std::string address) {
    const auto drawing = co_await Background([address] { return DrawingTemplate::Load(address); });
    if (!drawing) co_return nullptr;
    co_return drawing->Instantiate().GetNode();
}

}  // namespace quenrel
