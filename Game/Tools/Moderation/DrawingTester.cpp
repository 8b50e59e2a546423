#include "Game/Tools/Moderation/DrawingTester.h"

#include <fmt/format.h>

#include "Game/Tools/Frame/MoveFile.h"
#include "Game/Tools/Frame/RestAWhile.h"
#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

namespace {

UploadedDrawingRef TryRead(const Path& file) {
    try {
        return ReadUploadedDrawing(Files::Read(file));
    } catch (const std::exception& error) {
        LogWarning(file.string() + ": " + error.what());
        return nullptr;
    }
}

}  // namespace

void DrawingTester::OnCreated() {
    ReplayScreen::OnCreated();
    if (deleteButton) deleteButton->Clicked.Subscribe(this, &DrawingTester::DeleteCurrent);
    if (nextButton) nextButton->Clicked.Subscribe(this, &DrawingTester::MoveCurrentToReady);
    if (replayButton) replayButton->Clicked.Subscribe(this, &DrawingTester::ReplayCurrent);
    if (!remoteDrawingDisplay) return Tell(LogWarning, "RemoteDrawingDisplayForTest is null.");
    remoteDrawingDisplay->OnDrawingComplete.Subscribe(this, [this](const auto&) { SetInteractable(nextButton, true); });
}

bool DrawingTester::IsValidSetup() {
    if (drawings.empty() || !remoteDrawingDisplay) {
        Tell(LogWarning, drawings.empty() ? "Список рисунков пуст!" : "Не назначен RemoteDrawingDisplayForTest!");
        return false;
    }
    _currentIndex = std::min(_currentIndex, drawings.size() - 1);
    return true;
}

void DrawingTester::ShowCurrent() {
    ShowNothing();
    if (!IsValidSetup()) return;
    _look = StartRoutine(RestAWhile({deleteButton}));
    const Path& file = drawings[_currentIndex];
    const UploadedDrawingRef record = TryRead(file);
    if (record) {
        StartDisplay(record);
    } else {
        Tell(LogWarning, "Не удалось десериализовать JSON!");
    }
    if (!statusText) return;
    statusText->SetText(
        fmt::format("{}\n{}Files left: {}", file.string(), record ? "" : "Parse error.\n", drawings.size()));
}

void DrawingTester::DeleteCurrent() {
    if (!IsValidSetup()) return;
    try {
        Files::Delete(drawings[_currentIndex]);
    } catch (const IoError& error) {
        return Tell(LogError, error.what());
    }
    Tell(LogInfo, "Удалён файл: " + drawings[_currentIndex].string());
    AdvanceIndex();
}

void DrawingTester::MoveCurrentToReady() {
    if (!IsValidSetup()) return;
    const Path file = drawings[_currentIndex], ready = localSaveFolder / file.filename();
    try {
        MoveFile(file, ready);
    } catch (const IoError& error) {
        return Tell(LogError, error.what());
    }
    Tell(LogInfo, file.string() + " → " + ready.string());
    AdvanceIndex();
}

void DrawingTester::AdvanceIndex() {
    if (_currentIndex < drawings.size()) drawings.erase(drawings.begin() + static_cast<ptrdiff_t>(_currentIndex));
    if (drawings.empty()) {
        ClearList();
        Tell(LogInfo, "Файлы закончились.");
        if (statusText) statusText->SetText("Files left: 0");
        return;
    }
    _currentIndex %= drawings.size();
    ShowCurrent();
}

void DrawingTester::ClearList() {
    drawings.clear();
    _currentIndex = 0;
    ShowNothing();
}

void DrawingTester::ShowNothing() {
    StopDisplay();
    SetSliderValueSilently(0);
    SetInteractable(nextButton, false);
    StopRoutine(_look);
    SetInteractable(deleteButton, false);
    SetInteractable(replayButton, !drawings.empty());
}

void DrawingTester::Tell(void (*log)(std::string_view), const std::string& text) {
    log("[" + GetNode().Name() + "] " + text);
    if (statusText) statusText->SetText(text);
}

}  // namespace quenrel
