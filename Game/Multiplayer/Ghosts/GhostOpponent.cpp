#include "Game/Multiplayer/Ghosts/GhostOpponent.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

constexpr float kTooShortForEmojiSec = 1.5f;
constexpr int kNoEmoji = -1;

bool Happens(float chance) { return chance > 0 && Random::Value() <= chance; }
float Between(float a, float b) { return Random::Range(std::min(a, b), std::max(a, b)); }

}  // namespace

GhostOpponent::GhostOpponent(int index, std::string name, std::string partPath, RemoteDrawingDisplay* display,
                             std::shared_ptr<RemoteDrawingData> data, std::shared_ptr<IEmojiCatalog> emojiCatalog,
                             GhostOpponentEmojiConfig emojiConfig)
    : _index(index),
      _name(IsBlank(name) ? NameOfSlot(index) : std::move(name)),
      _partPathFallback(std::move(partPath)),
      _display(display),
      _data(std::move(data)),
      _emojiCatalog(std::move(emojiCatalog)),
      _emojiConfig(emojiConfig) {
    if (_display) _display->OnRemoteProgressChanged.Subscribe(this, &GhostOpponent::OnProgress);
}

void GhostOpponent::SetName(const std::string& name) {
    if (IsBlank(name)) return;
    _name = name;
    if (_data) _data->PlayerName = name;
}

const std::string& GhostOpponent::PartPath() const { return _display ? _display->PartPath() : _partPathFallback; }

MultiplayerOpponentResult GhostOpponent::BuildResult() const { return {_index, _name, PartPath(), _data, _display}; }

// --- drawing ---------------------------------------------------------------------------------------------------------

void GhostOpponent::StartReplay() {
    if (!_isActive || _isReported || !_display || !HasLines()) return;
    StopEmojiRoutines();
    _sentEmojiCount = 0;
    _display->StartDisplay(_data);
    StartAutoEmojiRoutine();
}

void GhostOpponent::OnProgress(int opponentIndex, float progress) {
    if (opponentIndex == _index) ProgressChanged.Raise(*this, progress);
}

void GhostOpponent::Report() {
    if (!_isActive || !_display) return;
    _isReported = true;
    if (_data) _data->DrawingDurationSeconds = 0;  // the display knows the record only once it has begun
    _display->ReportActions();
}

void GhostOpponent::PauseForAd() {
    StopEmojiRoutines();
    if (_isActive && _display) _display->PauseForAd();
}

void GhostOpponent::StopAndClearForAd() {
    StopEmojiRoutines();
    if (_isActive && _display) _display->StopAndClearForAd();
}

void GhostOpponent::CompleteRemaining() {
    if (_isActive && !_isReported && _display) _display->CompleteAllRemainingSteps();
}

void GhostOpponent::Dispose() {
    _isActive = false;
    StopEmojiRoutines();
    if (_display) _display->OnRemoteProgressChanged.UnsubscribeAll(this);
    EmojiSent.Clear();
    ProgressChanged.Clear();
}

// --- emoji -----------------------------------------------------------------------------------------------------------

bool GhostOpponent::CanSendEmoji() const {
    return _isActive && _display && !_display->IsCompleted() && _sentEmojiCount < _emojiConfig.MaxEmojisPerMatch &&
           _emojiCatalog && _emojiCatalog->Count() > 0;
}

float GhostOpponent::EstimateReplayDurationSeconds() const {
    if (_data->DrawingDurationSeconds > 0) return static_cast<float>(_data->DrawingDurationSeconds);
    return std::clamp(static_cast<float>(_data->Lines.size()) * 1.5f, 6.0f, 40.0f);
}

void GhostOpponent::StartAutoEmojiRoutine() {
    if (!CanSendEmoji() || !Happens(_emojiConfig.AutoSendChance)) return;
    const float duration = EstimateReplayDurationSeconds();
    if (duration > kTooShortForEmojiSec) _autoEmojiRoutine = _display->StartRoutine(AutoEmojiRoutine(duration));
}

Routine GhostOpponent::AutoEmojiRoutine(float replayDuration) {
    const float from = Clamp01(_emojiConfig.AutoSendProgressRange.x);
    float to = Clamp01(_emojiConfig.AutoSendProgressRange.y);
    if (Approximately(from, to)) to = std::min(from + 0.1f, 0.95f);
    std::vector<float> times;
    for (int slot = _sentEmojiCount; slot < _emojiConfig.MaxEmojisPerMatch; ++slot) {
        if (Happens(_emojiConfig.AutoSendChancePerSlot)) times.push_back(Between(from, to) * replayDuration);
    }
    std::ranges::sort(times);
    for (float previous = 0; const float time : times) {
        co_await Seconds{time - std::exchange(previous, time)};
        TrySendEmoji(kNoEmoji);
    }
}

void GhostOpponent::OnLocalPlayerSentEmoji(int lastPlayerEmojiId) {
    if (!CanSendEmoji()) return;
    _display->StopRoutine(_replyRoutine);
    if (!Happens(_emojiConfig.ReplyChance)) return;
    const float delay = Between(_emojiConfig.ReplyDelayRange.x, _emojiConfig.ReplyDelayRange.y);
    _replyRoutine = _display->StartRoutine(ReplyRoutine(delay, lastPlayerEmojiId));
}

Routine GhostOpponent::ReplyRoutine(float delay, int lastPlayerEmojiId) {
    co_await Seconds{delay};
    TrySendEmoji(lastPlayerEmojiId);
}

void GhostOpponent::TrySendEmoji(int excludedEmojiId) {
    if (!CanSendEmoji()) return;
    const int count = _emojiCatalog->Count();
    int id = Random::Range(0, count);
    if (id == excludedEmojiId) id = (id + Random::Range(1, count)) % count;
    ++_sentEmojiCount;
    EmojiSent.Raise(_index, id);
}

void GhostOpponent::StopEmojiRoutines() {
    if (!_display) return;
    _display->StopRoutine(_replyRoutine);
    _display->StopRoutine(_autoEmojiRoutine);
}

}  // namespace quenrel
