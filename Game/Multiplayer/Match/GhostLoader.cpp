#include "Game/Multiplayer/Match/GhostLoader.h"

#include <fmt/format.h>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Ghosts/GhostOpponent.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

namespace {

// On a worker: a record may be a megabyte of text.
std::optional<GhostRecording> ReadAndPrepare(const ApprovedPartJson& approved, int slot, PerformanceLevel level) {
    RemoteDrawingData data = ReadRemoteDrawing(approved.Data);
    if (data.Lines.empty()) return std::nullopt;
    data.Index = slot;
    PreparedReplay replay = PrepareReplay(data, slot, level);
    return GhostRecording{approved.PartPath, std::move(data), std::move(replay)};
}

}  // namespace

Task<std::vector<GhostRecording>> GhostLoader::LoadAsync(MultiplayerEntryPayload entry, CancelToken left) {
    std::vector<GhostRecording> recordings;
    const bool isReady = co_await _storage->WaitUntilReady(left);
    left.ThrowIfCancelled();
    if (!isReady) {
        LogWarning("[MultiplayerDrawBootstrapState] Firebase not available, skipping remote animation.");
        co_return recordings;
    }
    for (int part = 0; part < entry.drawingConfig->totalParts; ++part) {
        if (part == entry.localPartIndex) continue;
        std::optional<GhostRecording> recording =
            co_await LoadPartAsync(entry.drawingConfig->drawingId, part, static_cast<int>(recordings.size()), left);
        left.ThrowIfCancelled();
        if (recording) recordings.push_back(std::move(*recording));
    }
    co_return recordings;
}

Task<std::optional<GhostRecording>> GhostLoader::LoadPartAsync(std::string drawingId, int part, int slot,
                                                               CancelToken left) {
    try {
        std::optional<ApprovedPartJson> approved = co_await _storage->LoadApprovedPartJson(drawingId, part, left);
        if (!approved || approved->Data.empty()) co_return std::nullopt;
        const PerformanceLevel level = DevicePerformanceManager::ActiveLevel();
        co_return co_await Background(
            [approved = std::move(*approved), slot, level] { return ReadAndPrepare(approved, slot, level); }, left);
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        LogWarning(fmt::format("[MultiplayerDrawBootstrapState] Error loading part {} for '{}': {}", part, drawingId,
                               error.what()));
    }
    co_return std::nullopt;
}

std::vector<std::unique_ptr<GhostOpponent>> GhostLoader::CreateGhosts(std::vector<GhostRecording> recordings,
                                                                      EmojiRainSpawner* rain) const {
    const auto emojiCatalog = std::make_shared<EmojiCatalogFromSpawner>(rain);
    std::vector<std::unique_ptr<GhostOpponent>> ghosts;
    for (GhostRecording& recording : recordings) {
        RemoteDrawingDisplay* display = nullptr;
        try {
            display = _drawingFactory->CreateRemoteDrawingDisplay();
        } catch (const MissingTemplate& error) {
            LogWarning(std::string("[GhostLoader] ") + error.what());
            break;
        }
        const auto data = std::make_shared<RemoteDrawingData>(std::move(recording.Data));
        if (IsBlank(data->PlayerName) || data->PlayerName == "Player") {
            data->PlayerName = _nicknameService->GenerateOpponentNickname();
        }
        display->Construct(_playbackService, _lineTypeSettingsService);
        display->SetOpponentIndex(data->Index);
        display->SetOpponentPath(recording.PartPath);
        display->SetPreparedReplay(std::move(recording.Replay));
        ghosts.push_back(std::make_unique<GhostOpponent>(data->Index, data->PlayerName, recording.PartPath, display,
                                                         data, emojiCatalog));
    }
    return ghosts;
}

}  // namespace quenrel
