// One opponent's part of a live match: it listens to the room by itself, and shows that player's strokes as they are
// drawn and taken back. When the player has finished, the part comes alive.
//
//   viz = drawingFactory->CreateRemoteLineVisualizer();
//   viz->Construct(playback, lineTypes);
//   viz->Initialize(realtime, actorNumber, slot);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Scene/Node.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"

namespace quenrel {

class DrawnLine;
class IFinalDrawingAnimationPlaybackService;
class ILineTypeSettingsService;
class IRealtimeMultiplayerService;
struct FinalStrokeData;

class RemoteLineVisualizer : public Component {
public:
    // Without a playback service it never comes alive.
    void Construct(IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService,
                   ILineTypeSettingsService* lineTypeSettingsService);
    void Initialize(IRealtimeMultiplayerService* net, int actorNumber, int opponentIndex);
    void RebindActorNumber(int actor);  // the player has come back under a new number

    // A stroke of the room's snapshot, under this display's present actor number. Call it with any, as often as you
    // like: one that is shown already, or was taken back, changes nothing.
    void RestoreFinalStroke(const FinalStrokeData& stroke);

    // Whichever of these comes second starts the animation. The plan is copied; it also arrives by itself.
    void SetFinalAnimationPlan(const FinalDrawingAnimationPlan* plan);
    void CompleteAndPlayFinalAnimation();

    void Disable(bool clearStrokes);  // it hears nothing until it is enabled again
    void Enable();
    bool IsEnabled() const { return _enabled; }

    OpponentDrawingData BuildDrawingDataSnapshot(const std::string& playerName, int index, int durationSeconds,
                                                 float accuracy) const;
    // The finished strokes once more, for a picture that is taken within this frame.
    std::vector<std::shared_ptr<DrawnLine>> BuildPreviewLines() const;

    void RemoveVisualizer();  // destroys it, with all that it drew

private:
    bool _enabled = true;
};

// What the states of a match keep of an opponent, by actor number.
struct RemoteInfo {
    Ref<RemoteLineVisualizer> Viz;
    int Index = 0;  // the slot in the HUD, and the figure on the pen
};

}  // namespace quenrel
