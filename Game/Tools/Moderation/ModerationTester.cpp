#include "Game/Tools/Moderation/ModerationTester.h"

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Game/Tools/Frame/RestAWhile.h"

namespace quenrel {

namespace {

void Log(const std::string& text) { LogInfo("[ModerationTester] " + text); }
void Warn(const std::string& text) { LogWarning("[ModerationTester] " + text); }

bool EnsureItemParsed(ModerationDrawingItem& item) {
    if (item.Data) return true;
    if (IsBlank(item.JsonText)) return false;
    try {
        item.SetData(ReadUploadedDrawing(item.JsonText));
    } catch (const std::exception& error) {
        Warn(std::string("JSON parse failed: ") + error.what());
    }
    if (item.Data && !item.Quality) item.Quality = DrawingQualityAnalyzer::Analyze(item.Data.get());
    return item.Data != nullptr;
}

}  // namespace

void ModerationTester::OnCreated() {
    ReplayScreen::OnCreated();
    const auto bind = [this](const Ref<Button>& button, void (ModerationTester::*handler)()) {
        if (button) button->Clicked.Subscribe(this, handler);
    };
    bind(loadButton, &ModerationTester::LoadFromFirebase);
    bind(approveButton, &ModerationTester::ApproveCurrent);
    bind(rejectButton, &ModerationTester::RejectCurrent);
    bind(skipButton, &ModerationTester::SkipCurrent);
    bind(replayButton, &ModerationTester::ReplayCurrent);
    bind(previousButton, &ModerationTester::PreviousDrawing);
    bind(nextButton, &ModerationTester::NextDrawing);
    if (downloader) {
        downloader->OnItemsLoaded.Subscribe(
            this, [this](const ModerationItems& items) { SetItems(items, autoPlayAfterItemsLoaded); });
        downloader->OnError.Subscribe(this, &ModerationTester::UpdateStatusText);
    }
    if (matchReplay) {
        matchReplay->OnAllShown.Subscribe(this, [this] {
            _items[_currentIndex].IsSeen = true;
            SetInteractable(approveButton, true);
        });
    }
    ShowNothing();
}

void ModerationTester::OnStarted() {
    if (!autoLoadCachedOnStart || !downloader) return;
    ModerationItems cached = downloader->LoadCachedItems();
    if (!cached.empty()) SetItems(std::move(cached), autoPlayAfterItemsLoaded);
}

// --- the queue ------------------------------------------------------------------------------------------------------

void ModerationTester::LoadFromFirebase() {
    if (!downloader) {
        Warn("FirebaseDownloader is not assigned.");
        return UpdateStatusText("FirebaseDownloader is not assigned.");
    }
    UpdateStatusText("Loading drawings from Firebase...");
    downloader->DownloadAllListedOrLoadList();
}

void ModerationTester::SetItems(ModerationItems items, bool playFirst) {
    _items = std::move(items);
    _currentIndex = 0;
    Log(fmt::format("Items set: {}", _items.size()));
    ShowNothing();
    if (_items.empty()) return UpdateStatusText("No drawings loaded.");
    playFirst ? ShowCurrent() : UpdateCurrentInfoOnly();
}

void ModerationTester::AddItems(ModerationItems items, bool playIfEmpty) {
    const bool plays = playIfEmpty && _items.empty() && !items.empty();
    std::ranges::move(items, std::back_inserter(_items));
    RefreshUiState();
    plays ? ShowCurrent() : UpdateCurrentInfoOnly();
}

void ModerationTester::ClearQueue() {
    _items.clear();
    _currentIndex = 0;
    ShowNothing();
    UpdateStatusText("Queue cleared.");
}

void ModerationTester::NextDrawing() {
    if (_items.empty()) return;
    _currentIndex = std::min(_currentIndex + 1, ItemsCount() - 1);
    ShowCurrent();
}

void ModerationTester::PreviousDrawing() {
    if (_items.empty()) return;
    _currentIndex = std::max(_currentIndex - 1, 0);
    ShowCurrent();
}

// --- deciding -------------------------------------------------------------------------------------------------------

void ModerationTester::ApproveCurrent() {
    if (matchReplay && HasCurrent() && !CurrentItem()->IsSeen) return ShowAsInMatch();
    SubmitDecisionAndAdvance(ModerationStatus::Approved);
}

void ModerationTester::ShowAsInMatch() {
    SetInteractable(approveButton, false);
    const ModerationDrawingItem& item = _items[_currentIndex];
    try {
        if (!item.Data) throw std::runtime_error("it is no drawing");
        matchReplay->Play(*item.Data, item.StoragePath);
        StopDisplay();
        // This comes first, as long names may leave no room below the facts.
        UpdateStatusText(
            "As children will see it, but in odd colours, so that nothing can hide. "
            "Press Approve again when it is over.\n\n" +
            BuildStatusText(item));
    } catch (const std::exception& error) {
        UpdateStatusText("It can't be approved: " + std::string(error.what()) + ".\n\n" + BuildStatusText(item));
    }
}

void ModerationTester::SubmitDecisionAndAdvance(ModerationStatus status) {
    if (!HasCurrent()) return Warn(fmt::format("Cannot submit {}: no current item.", EnumName(status)));
    ModerationDrawingItem& item = _items[_currentIndex];
    item.Status = status;
    Log(fmt::format("Decision: {} | Index: {}/{} | Id: {} | Path: {}", EnumName(status), _currentIndex + 1,
                    _items.size(), item.Id, item.StoragePath));
    OnDecisionSubmitted.Raise(item, status);
    AdvanceAfterDecision();
}

void ModerationTester::AdvanceAfterDecision() {
    if (_items.empty()) return;  // whoever heard of the decision has cleared it
    if (_currentIndex + 1 < ItemsCount()) return NextDrawing();
    ShowNothing();
    SetSliderValueSilently(1);
    UpdateStatusText("Moderation queue finished.");
}

// --- showing --------------------------------------------------------------------------------------------------------

void ModerationTester::ShowCurrent() {
    ShowNothing();  // the last picture mustn't stand beside the facts of a file that has none
    if (!HasCurrent()) {
        Warn("No current item.");
        return UpdateStatusText("No current drawing.");
    }
    if (!remoteDrawingDisplay) {
        Warn("RemoteDrawingDisplayForTest is not assigned.");
        return UpdateStatusText("RemoteDrawingDisplayForTest is not assigned.");
    }
    _look = StartRoutine(RestAWhile({approveButton, rejectButton, skipButton}));
    ModerationDrawingItem& item = _items[_currentIndex];
    if (!EnsureItemParsed(item)) {
        item.Status = ModerationStatus::Error;
        Warn("Failed to parse current drawing: " + item.StoragePath);
        return UpdateStatusText(BuildStatusText(item) + "Parse error.\n");
    }
    item.Status = ModerationStatus::InReview;
    StartDisplay(item.Data);
    UpdateStatusText(BuildStatusText(item));
    OnCurrentItemChanged.Raise(item);
}

void ModerationTester::ShowNothing() {
    StopDisplay();
    if (matchReplay) matchReplay->Stop();
    SetSliderValueSilently(0);
    StopRoutine(_look);
    for (const Ref<Button>& button : {approveButton, rejectButton, skipButton}) SetInteractable(button, false);
    RefreshUiState();
}

void ModerationTester::UpdateCurrentInfoOnly() {
    if (!HasCurrent()) return UpdateStatusText("No drawing selected.");
    UpdateStatusText(BuildStatusText(*CurrentItem()));
    OnCurrentItemChanged.Raise(*CurrentItem());
}

std::string ModerationTester::BuildStatusText(const ModerationDrawingItem& item) const {
    // Children will read the name. Whoever uploads chooses the id and the path too, and could hide it behind them.
    std::string text = IsBlank(item.PlayerName) ? "" : "Player: " + item.PlayerName + "\n";
    text += fmt::format("Drawing {}/{}\nStatus: {}\nId: {}\n", _currentIndex + 1, _items.size(), EnumName(item.Status),
                        PlainLine(item.Id));
    text += fmt::format("Accuracy: {}\nDuration: {}s\n", UpToThreeDecimals(item.Accuracy), item.DrawingDurationSeconds);
    if (!IsBlank(item.StoragePath)) text += "Path: " + PlainLine(item.StoragePath) + "\n";
    if (const auto& quality = item.Quality) {
        text += fmt::format("Lines: {}\nDrawable lines: {}\nPoints: {}\nWarnings: {}\n", quality->LinesCount,
                            quality->DrawableLinesCount, quality->TotalPointsCount, quality->BuildShortSummary());
    }
    return text;
}

void ModerationTester::UpdateStatusText(const std::string& text) {
    if (statusText) statusText->SetText(text);
    Log(text);
}

void ModerationTester::RefreshUiState() {
    SetInteractable(replayButton, HasCurrent());
    SetInteractable(previousButton, _currentIndex > 0);
    SetInteractable(nextButton, _currentIndex + 1 < ItemsCount());
    SetInteractable(loadButton, static_cast<bool>(downloader));
}

}  // namespace quenrel
