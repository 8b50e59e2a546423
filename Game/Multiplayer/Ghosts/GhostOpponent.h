// A recorded player in a match: its record, the display that draws it, and a little social life. It sends a few emoji
// while it draws, and sometimes answers the player's. The display is its maker's to destroy.
#pragma once

#include <memory>
#include <string>

#include "Game/Multiplayer/Ghosts/EmojiCatalog.h"
#include "Game/Multiplayer/Ghosts/MultiplayerOpponentResult.h"

namespace quenrel {

// As it is in every match.
struct GhostOpponentEmojiConfig {
    float ReplyChance = 0.7f;
    Vec2 ReplyDelayRange{5, 15};  // seconds
    int MaxEmojisPerMatch = 3;
    float AutoSendChance = 0.85f;  // that it sends any unasked
    float AutoSendChancePerSlot = 0.5f;
    Vec2 AutoSendProgressRange{0.18f, 0.85f};  // shares of the replay's time
};

class GhostOpponent {
public:
    GhostOpponent(int index, std::string name, std::string partPath, RemoteDrawingDisplay* display,
                  std::shared_ptr<RemoteDrawingData> data, std::shared_ptr<IEmojiCatalog> emojiCatalog,
                  GhostOpponentEmojiConfig emojiConfig = {});
    ~GhostOpponent() { Dispose(); }

    Event<GhostOpponent&, float> ProgressChanged;  // 0..1
    Event<int, int> EmojiSent;                     // the ghost's index, the emoji's id

    int Index() const { return _index; }  // its slot
    const std::string& Name() const { return _name; }
    void SetName(const std::string& name);  // the record's too; a blank one is ignored
    RemoteDrawingDisplay* Display() const { return _display.Get(); }
    const std::shared_ptr<RemoteDrawingData>& Data() const { return _data; }
    const std::string& PartPath() const;
    bool HasLines() const { return _data && !_data->Lines.empty(); }
    MultiplayerOpponentResult BuildResult() const;

    // These do nothing once it is disposed.
    void StartReplay();
    void OnLocalPlayerSentEmoji(int lastPlayerEmojiId);
    void Report();  // it vanishes for good, also if it has not begun yet
    void PauseForAd();
    void StopAndClearForAd();
    void CompleteRemaining();

    // It falls silent; its display draws on.
    void Dispose();
    bool IsActive() const { return _isActive; }

private:
    void OnProgress(int opponentIndex, float progress);
    bool CanSendEmoji() const;
    float EstimateReplayDurationSeconds() const;
    void StartAutoEmojiRoutine();
    Routine AutoEmojiRoutine(float replayDuration);
    Routine ReplyRoutine(float delay, int lastPlayerEmojiId);
    void TrySendEmoji(int excludedEmojiId);
    void StopEmojiRoutines();

    int _index;
    std::string _name;
    std::string _partPathFallback;
    Ref<RemoteDrawingDisplay> _display;
    std::shared_ptr<RemoteDrawingData> _data;
    bool _isActive = true, _isReported = false;

    std::shared_ptr<IEmojiCatalog> _emojiCatalog;
    GhostOpponentEmojiConfig _emojiConfig;
    RoutineHandle _replyRoutine, _autoEmojiRoutine;  // they run on the display, and end with it
    int _sentEmojiCount = 0;
};

}  // namespace quenrel
