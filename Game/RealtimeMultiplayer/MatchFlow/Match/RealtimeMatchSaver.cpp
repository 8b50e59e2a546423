#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PreviewLines.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawingResult.h"

namespace quenrel {

namespace {

AppNotification SavedBanner() {
    return {.DedupKey = "rt:save_success",
            .Type = AppNotificationType::Success,
            .Priority = AppNotificationPriority::High,
            .TitleKey = LocKeys::Common::Saved,
            .TitleFallback = "Drawing saved"};
}

AppNotification SaveFailedBanner() {
    return {.DedupKey = "rt:save_failed",
            .Type = AppNotificationType::Error,
            .Priority = AppNotificationPriority::High,
            .TitleKey = LocKeys::Common::SaveFailed,
            .TitleFallback = "Failed to save drawing"};
}

std::string TitleOf(const std::string& drawingId) {
    const Ticks now = WallClock::LocalNow();
    const Date date = Date::From(now);
    const TimeOfDay time = TimeOfDay::From(now);
    return fmt::format("{}_{:04}{:02}{:02}_{:02}{:02}{:02}", IsBlank(drawingId) ? "Realtime" : drawingId + "_RT",
                       date.year, date.month, date.day, time.hour, time.minute, time.second);
}

// The strokes once more, for the sketchbook's little picture. Those in the scene won't do: they are coming alive, and
// may be gone before the picture is taken.
class PreviewStrokes {
public:
    explicit PreviewStrokes(ILineTypeSettingsService* lineTypes) : _factory(lineTypes, false) {
        lineTypes->Load();
        _root->SurviveSceneLoads();
        _root->SetRenderLayer(kHiddenLayer);
    }
    PreviewStrokes(const PreviewStrokes&) = delete;
    ~PreviewStrokes() {
        if (_root) _root->Destroy();
    }

    // As many in each frame as it has time for.
    Task<> AddAsync(std::span<const LineDataForSave> strokes) {
        constexpr size_t kOfAFrame = 200'000;  // indices
        for (size_t i = 0; i < strokes.size(); ++i) {
            if (_builtInFrame >= kOfAFrame) {
                co_await NextFrame{};
                _builtInFrame = 0;
            }
            for (auto& line : BuildLinesForSketchbook(strokes.subspan(i, 1), _factory, *_root)) {
                if (const auto* mesh = line->TryGetSceneComponent<MeshStroke>()) _builtInFrame += mesh->IndexCount();
                lines.push_back(std::move(line));
            }
        }
    }

    std::vector<std::shared_ptr<DrawnLine>> lines;

private:
    ReplayLineFactory _factory;
    Ref<Node> _root = Node::Create("TempOpponentPreviewRoot");
    size_t _builtInFrame = 0;
};

}  // namespace

// Who has not finished has strokes, but no time and no accuracy.
std::vector<OpponentDrawingData> RealtimeMatchSaver::DrawingsOf(const RealtimeOpponents& opponents) {
    std::vector<OpponentDrawingData> drawings;
    for (const RealtimeOpponent& opponent : opponents.All()) {
        if (!opponent.Viz) continue;
        const DrawStatsDTO stats = opponent.Stats.value_or(DrawStatsDTO{});
        OpponentDrawingData drawing = opponent.Viz->BuildDrawingDataSnapshot(
            opponent.Name, opponent.Index, stats.durationSec, Clamp01(stats.accuracy));
        // Where points are far apart, the sketchbook would round turns off beyond their tips.
        for (LineDataForSave& line : drawing.Lines) line.Points = GeometryUtils::AdjustPoints(line.Points, 0.1f);
        if (!drawing.Lines.empty()) drawings.push_back(std::move(drawing));
    }
    return drawings;
}

Task<bool> RealtimeMatchSaver::SaveQuietlyAsync(const RealtimeMultiplayerDrawingResult& result, std::string id) {
    return _latest = WriteAsync(FromResult(result.LocalDrawingData),
                                {result.DrawingId, DrawingsOf(*result.Remotes), std::max(result.mine.durationSec, 0),
                                 result.mine.accuracy},
                                std::move(id));
}

Task<> RealtimeMatchSaver::SaveAsync(const RealtimeMultiplayerDrawingResult& result, std::string id) {
    TellWhether(co_await SaveQuietlyAsync(result, std::move(id)));
}

Task<> RealtimeMatchSaver::SaveUnfinishedAsync(Task<std::optional<DrawingData>> ownPart, LivePicture picture) {
    TellWhether(co_await (_latest = WriteAsync(std::move(ownPart), std::move(picture), {})));
}

void RealtimeMatchSaver::TellWhether(bool isSaved) {
    _appNotificationService->Enqueue(isSaved ? SavedBanner() : SaveFailedBanner());
}

Task<bool> RealtimeMatchSaver::WriteAsync(Task<std::optional<DrawingData>> part, LivePicture picture, std::string id) {
    try {
        const AsyncLock::Guard lock = co_await _order.Acquire();
        std::optional<DrawingData> ownPart = co_await std::move(part);
        if (!ownPart || ownPart->Lines.empty()) throw std::runtime_error("Drawing result is incomplete.");
        ownPart->Opponents = std::move(picture.Others);
        PreviewStrokes preview(_lineTypeSettingsService);
        co_await preview.AddAsync(ownPart->Lines);
        for (const OpponentDrawingData& opponent : ownPart->Opponents) co_await preview.AddAsync(opponent.Lines);
        const bool neon = ownPart->Neon;
        co_return co_await _drawingSaveService->SaveDrawingAsync(
            TitleOf(picture.DrawingId), std::move(*ownPart), preview.lines, SavedDuration::OfSeconds(picture.Seconds),
            picture.Accuracy, neon, {}, std::move(id));
    } catch (const std::exception& error) {
        LogWarning(std::string("[RealtimeMultiplayerDrawCompleteState] Save failed: ") + error.what());
    }
    co_return false;
}

}  // namespace quenrel
