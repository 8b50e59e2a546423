// Finds the opponents of a match. Loading makes nothing in the scene, so it can be given up at any moment:
//
//   std::vector<GhostRecording> recordings = co_await _ghostLoader->LoadAsync(entry, left);
//   left.ThrowIfCancelled();
//   ghosts = _ghostLoader->CreateGhosts(std::move(recordings), rain);
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {

class EmojiRainSpawner;
class GhostOpponent;
class IDrawingFactory;
class IFinalDrawingAnimationPlaybackService;
class IFirebaseMultiplayerService;
class ILineTypeSettingsService;
class INicknameService;

struct GhostRecording {
    std::string PartPath;
    RemoteDrawingData Data;  // its Index is the ghost's slot
    PreparedReplay Replay;
};

class GhostLoader {
public:
    GhostLoader(IFirebaseMultiplayerService* storage, IDrawingFactory* drawingFactory,
                INicknameService* nicknameService, IFinalDrawingAnimationPlaybackService* playbackService,
                ILineTypeSettingsService* lineTypeSettingsService)
        : _storage(storage),
          _drawingFactory(drawingFactory),
          _nicknameService(nicknameService),
          _playbackService(playbackService),
          _lineTypeSettingsService(lineTypeSettingsService) {}

    // One for each part but the player's, by slot. A part that fails is logged and left out; the next takes its slot.
    Task<std::vector<GhostRecording>> LoadAsync(MultiplayerEntryPayload entry, CancelToken left);
    // They wait unseen until their replay is started.
    std::vector<std::unique_ptr<GhostOpponent>> CreateGhosts(std::vector<GhostRecording> recordings,
                                                             EmojiRainSpawner* rain) const;

private:
    Task<std::optional<GhostRecording>> LoadPartAsync(std::string drawingId, int part, int slot, CancelToken left);

    IFirebaseMultiplayerService* _storage;
    IDrawingFactory* _drawingFactory;
    INicknameService* _nicknameService;
    IFinalDrawingAnimationPlaybackService* _playbackService;
    ILineTypeSettingsService* _lineTypeSettingsService;
};

}  // namespace quenrel
