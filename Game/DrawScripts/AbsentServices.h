// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Engine/Graphics/Sprite.h"
#include "Game/DrawScripts/IBrushHudService.h"
#include "Game/DrawScripts/ILineTypeSettingsService.h"

namespace quenrel {

class AbsentBrushHudService : public IBrushHudService {
public:
    void Load() override {}
    const std::vector<const BrushHudOptionSO*>& GetStepDrawingOptions() override { return _options; }
    const BrushHudOptionSO* Find(LineDrawnType) override { return nullptr; }
    std::shared_ptr<Sprite> LoadPreview(const BrushHudOptionSO*) override { return nullptr; }
    std::shared_ptr<Sprite> LoadPreview(LineDrawnType) override { return nullptr; }
    void ClearPreviewCache() override {}

private:
    std::vector<const BrushHudOptionSO*> _options;
};

class AbsentLineTypeSettingsService : public ILineTypeSettingsService {
public:
    void Load() override {}
    std::shared_ptr<LineRuntimeSettings> GetBase(LineDrawnType) override { return nullptr; }
    std::shared_ptr<LineRuntimeSettings> CreateRuntime(LineDrawnType, Color, float, LineAnimationType) override {
        return std::make_shared<LineRuntimeSettings>();
    }
};

}  // namespace quenrel
