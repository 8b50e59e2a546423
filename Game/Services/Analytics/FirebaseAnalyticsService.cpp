/*
 * Turns what happens in the game into named events and hands them to the sink. Every event passes
 * through LogEventSafe, which drops it while the service isn't ready, filters its parameters and
 * keeps the sink's exceptions from the caller. Single-player steps and undos are first held
 * against time stamps kept in the service. Consent takes a path of its own and is passed on once.
 */
#include "Game/Services/Analytics/FirebaseAnalyticsService.h"

#include <cmath>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"

namespace quenrel {

namespace {

// Without control characters, and cut between two characters.
std::string ClampString(std::string_view text) {
    std::string kept;
    size_t units = 0;
    for (text = Trim(text); !text.empty();) {
        const char32_t character = NextCodePoint(text);
        if (character < 32 || character == 127) continue;
        // A character above 0xFFFF takes two units in UTF-16, all others one.
        units += character > 0xFFFF ? 2 : 1;
        // Tested before the character is added, so none is halved: with 95 units kept, an emoji
        // would make 97 and ends the text there.
        if (units > FirebaseAnalyticsService::MaxStringLen) break;
        AppendUtf8(kept, character);
    }
    return kept;
}

// One that the back end can't take is left out.
void AddParam(std::vector<AnalyticsParam>& list, AnalyticsParam param) {
    // Only parameters that were kept count towards the limit; one left out takes no place.
    if (list.size() == FirebaseAnalyticsService::MaxParamsPerEvent || IsBlank(param.key)) return;
    if (auto* text = std::get_if<std::string>(&param.value)) {
        *text = ClampString(*text);
        // Text can become empty only through the cleaning, so this must come after it.
        if (text->empty()) return;
    }
    if (const auto* number = std::get_if<double>(&param.value); number && !std::isfinite(*number)) return;
    list.push_back(std::move(param));
}

// The slack lets an interval count as full when rounding leaves it a trace short. The stamps start
// at 0, so the first event too must wait until the clock has reached the interval.
bool HavePassed(double seconds, double since) { return Time::UnscaledNow() - since >= seconds - kTimeSlack; }

}  // namespace

void FirebaseAnalyticsService::Initialize() {
    _isInitialized = true;
    LogInfo("FirebaseAnalyticsService: Initialized and ready to receive consent status.");
}

// Asks the lifecycle afresh each time, so events resume by themselves when the player is back.
bool FirebaseAnalyticsService::IsFirebaseReady() const { return _isInitialized && _lifecycle->IsPlayerWithUs(); }

void FirebaseAnalyticsService::SetConsent(bool adPersonalized) {
    // A call that comes too early is dropped, not remembered; as _isConsentSet stays false, a
    // later one can still get through.
    if (!IsFirebaseReady() || _isConsentSet) return;
    try {
        // Storage for analytics is granted whatever the player chose; the choice governs the three
        // settings for adverts.
        _sink->SetConsent({.analyticsStorage = true,
                           .adStorage = adPersonalized,
                           .adUserData = adPersonalized,
                           .adPersonalization = adPersonalized});
        // Set only after the sink has taken the consent, so a call that threw can be repeated.
        _isConsentSet = true;
        LogInfo(std::string("FirebaseAnalyticsService: Consent updated. AdPersonalized = ") +
                (adPersonalized ? "True" : "False"));
    } catch (...) {
        LogError("FirebaseAnalyticsService: Error in SetConsent - " + Describe());
    }
    // Also reached when setting the consent failed, as the catch only logs.
    _sink->ReportUncaughtAsFatal();
}

// Filters the parameters one by one, so a bad one costs only itself and the event goes out even
// with none left.
void FirebaseAnalyticsService::LogEventSafe(const std::string& name, std::vector<AnalyticsParam> parameters) {
    if (!IsFirebaseReady()) return;
    std::vector<AnalyticsParam> list;
    for (AnalyticsParam& param : parameters) AddParam(list, std::move(param));
    try {
        _sink->Log(name, std::move(list));
    } catch (...) {
        LogError("FirebaseAnalyticsService: Error in LogEventSafe(" + name + ") - " + Describe());
    }
}

// --- the noisy ones --------------------------------------------------------------------------------------------------

void FirebaseAnalyticsService::LogStepCompleted(const std::string& drawingId, int stepNumber) {
    // Steps in between are dropped for good, with no count kept: after one at 30, a step at 34 is
    // lost and one at 35 goes out.
    if (!HavePassed(MinIntervalStepCompletedSec, _lastStepCompletedTime)) return;
    _lastStepCompletedTime = Time::UnscaledNow();
    LogEventSafe("step_completed", {{"drawing_id", drawingId}, {"step_number", stepNumber}});
}

// A tap that is counted too soon after the last event goes with the next one that is counted.
void FirebaseAnalyticsService::LogUndo(const std::string& drawingId, int stepNumber) {
    // LogEventSafe checks readiness too, but by then the count would have been emptied for an
    // event that is dropped.
    if (!IsFirebaseReady() || !HavePassed(MinIntervalUndoSec, _lastUndoLogTime)) return;
    _lastUndoLogTime = Time::UnscaledNow();
    ++_undoAggCount;
    // Counted but not yet sent: after an event at 10, an undo at 13 waits here and one at 17 sends
    // a count of 2. The drawing and step sent are those of the later undo.
    if (!HavePassed(UndoAggFlushSec, _lastUndoAggFlushTime)) return;
    _lastUndoAggFlushTime = Time::UnscaledNow();
    LogEventSafe(
        "undo_click",
        {{"drawing_id", drawingId}, {"step_number", stepNumber}, {"undo_count", std::exchange(_undoAggCount, 0)}});
}

// --- all others ------------------------------------------------------------------------------------------------------

void FirebaseAnalyticsService::LogDrawingStarted(const std::string& drawingId) {
    LogEventSafe("drawing_started", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::ClickToUnlockGroup(const std::string& groupId) {
    LogEventSafe("unlock_group_click", {{"group_id", groupId}});
}

void FirebaseAnalyticsService::ClickToLockGroup(const std::string& groupId) {
    LogEventSafe("lock_group_click", {{"group_id", groupId}});
}

void FirebaseAnalyticsService::LogMultiplayerDrawingStarted(const std::string& drawingId) {
    LogEventSafe("multiplayer_drawing_started", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::LogUploadPlayerDrawing(const std::string& drawingId) {
    LogEventSafe("upload_player_drawing", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::SubmitDrawingReport(const std::string& drawingId) {
    // The key differs here from the drawing_id of the other drawing events, which matters to
    // whoever evaluates them together.
    LogEventSafe("drawing_report", {{"drawing_template_id", drawingId}});
}

void FirebaseAnalyticsService::TryBeginCountdown(const std::string& drawingId) {
    LogEventSafe("realtime_try_begin_countdown", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::RealTimeGameStarted(const std::string& drawingId) {
    LogEventSafe("realtime_game_started", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::RealTimeGameFinished(const std::string& drawingId) {
    LogEventSafe("realtime_game_finished", {{"drawing_id", drawingId}});
}

void FirebaseAnalyticsService::DadiZazeStarted(const std::string& levelId) {
    LogEventSafe("dadi_zaze_started", {{"dadi_zaze_level_id", levelId}});
}

void FirebaseAnalyticsService::LogDrawingCompleted(const std::string& drawingId, double seconds, float accuracy) {
    // Seconds or accuracy that are infinite or not a number are left out, and the event goes
    // without them.
    LogEventSafe("drawing_completed", {{"drawing_id", drawingId}, {"seconds_spent", seconds}, {"accuracy", accuracy}});
}

void FirebaseAnalyticsService::LogMultiplayerDrawingCompleted(const std::string& drawingId, double seconds,
                                                              float accuracy) {
    LogEventSafe("multiplayer_drawing_completed",
                 {{"drawing_id", drawingId}, {"seconds_spent", seconds}, {"accuracy", accuracy}});
}

// Not thinned out like LogUndo: each call is an event of its own and carries no undo_count.
void FirebaseAnalyticsService::LogMultiplayerUndo(const std::string& drawingId, int stepNumber) {
    LogEventSafe("multiplayer_undo", {{"drawing_id", drawingId}, {"step_number", stepNumber}});
}

void FirebaseAnalyticsService::LogMultiplayerStepCompleted(const std::string& drawingId, int stepNumber) {
    LogEventSafe("multiplayer_step_completed", {{"drawing_id", drawingId}, {"step_number", stepNumber}});
}

void FirebaseAnalyticsService::LogSavedDrawingDisplay(const DrawingMetadata* metadata) {
    // The title serves as the id. Without metadata there is no event; without a title there is one
    // that lacks drawing_id.
    if (metadata) LogEventSafe("saved_drawing_display", {{"drawing_id", metadata->Title.value_or("")}});
}

void FirebaseAnalyticsService::DadiZazeComplete(bool isWin) {
    LogEventSafe("dadi_zaze_completed", {{"dadi_zaze_result", isWin ? "win" : "lose"}});
}

void FirebaseAnalyticsService::ProfileAgeUpdated(int age) {
    // An age outside 1 to 120 sends nothing at all.
    if (age < 1 || age > 120) return;
    // 12 gives under_13, 13 and 17 give 13_17, and 18 gives 18_plus, the only group with is_adult
    // 1. The age itself is never sent.
    const char* group = age < 13 ? "under_13" : age < 18 ? "13_17" : "18_plus";
    LogEventSafe("profile_age_updated", {{"age_group", group}, {"is_adult", age >= 18 ? 1 : 0}});
}

}  // namespace quenrel
