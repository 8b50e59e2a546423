#pragma once

#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"

namespace quenrel {

// A review draws with the game's own lines.
using ITestReplayLine = IReplayLineRenderer;
using TestReplayRendererType = ReplayRendererType;

// Stamp brushes are shown as they are, however weak the machine.
class TestReplayLineFactory {
public:
    explicit TestReplayLineFactory(ILineTypeSettingsService* lineTypeSettingsService = nullptr)
        : _replayLineFactory(lineTypeSettingsService, false) {
        if (lineTypeSettingsService) lineTypeSettingsService->Load();
    }

    // None for a stroke that can't be shown.
    std::unique_ptr<ITestReplayLine> CreateEmptyLine(const LineDataForSave& saved, TestReplayRendererType rendererType,
                                                     Node* parent) const {
        return _replayLineFactory.CreateEmpty(saved, rendererType, parent);
    }

private:
    ReplayLineFactory _replayLineFactory;
};

}  // namespace quenrel
