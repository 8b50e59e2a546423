#include "Game/Tools/Replay/ReplayScreen.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Shipped.h"
#include "Engine/Scene/Template.h"
#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

namespace {

constexpr float kSlowestSpeed = 0.1f;
constexpr float kLongestStep = 0.05f;  // seconds: a slow machine takes longer, and leaves nothing out
constexpr float kLeastTurn = 0.2f;     // of the hue, which goes from 0 to 1
constexpr float kPalest = 0.5f;        // so that white has a hue too

// In colours that nobody can foresee, as a child's own are: ink of the usual ones would hide on them.
void Recolor(std::vector<LineDataForSave>& lines, float turn) {
    for (LineDataForSave& line : lines) {
        const Hsv hsv = ToHsv(line.LineColor);
        line.LineColor = FromHsv({std::fmod(hsv.h + turn, 1.0f), std::max(hsv.s, kPalest), hsv.v});
    }
}

// All recordings of the other parts that ship, one over the other: a child may meet each, and only on ink of every one
// does ink of the paper's colour show.
std::vector<UploadedDrawingRef> LoadOthers(const UploadedDrawing& record) {
    std::vector<UploadedDrawingRef> others;
    const float turn = Random::Range(kLeastTurn, 1 - kLeastTurn);
    const Path folder = ShippedFolder("Recordings") / "Drawings" / record.DrawingId;
    for (int part = 0;; ++part) {
        const Path recordings = folder / (record.DrawingId + "_" + std::to_string(part));
        if (!Files::Exists(recordings)) return others;
        if (part == record.Part) continue;
        for (const Path& file : FilesNamed({recordings}, ".json")) {
            auto other = std::make_shared<UploadedDrawing>(*ReadUploadedDrawing(Files::Read(file), file.native()));
            Recolor(other->Lines, turn);
            others.push_back(std::move(other));
        }
    }
}

InkMap InkOf(const std::vector<UploadedDrawingRef>& drawings) {
    InkMap ink;
    for (const UploadedDrawingRef& drawing : drawings) {
        for (const auto& [step, strokes] : PrepareReplay(*drawing, 0, PerformanceLevel::High).LinesByStep) {
            for (const LinePlaybackInfo& stroke : strokes) {
                if (!stroke.Data.IsDeleted) ink.Add(stroke);
            }
        }
    }
    return ink;
}

}  // namespace

void ReplayScreen::OnCreated() {
    if (mainCamera && inputRouter) {
        inputRouter->Construct();
        inputRouter->StartInput();
        mainCamera->Construct(inputRouter.Get());
        if (paper) mainCamera->OnZoomChanged.Subscribe(this, [this](float) { paper->KeepMiddle(); });
    }
    if (!progressSlider) return;
    progressSlider->SetRange(0, 1);
    progressSlider->SetWholeNumbers(false);
    progressSlider->SetSilently(0);
    progressSlider->Changed.Subscribe(this, &ReplayScreen::OnSliderChanged);
}

void ReplayScreen::OnDestroyed() {
    StopDisplay();
    DevicePerformanceManager::ClearForcedTestingProfile();
}

// --- playing -------------------------------------------------------------------------------------------------------

void ReplayScreen::StartDisplay(UploadedDrawingRef record) {
    StopDisplay();
    _record = std::move(record);
    _others = LoadOthers(*_record);
    _showings = PlanShowings(*_record, InkOf(_others), static_cast<double>(std::max(speed, kSlowestSpeed)));
    ShowName(_record->PlayerName);
    _isPlaying = true;
    GoTo(0);
}

void ReplayScreen::StopDisplay() {
    _isPlaying = false;
    ClearScene();
    _showings.clear();
    ShowName("");
}

void ReplayScreen::OnUpdate() {
    if (!_isPlaying) return;
    const double all = SecondsInAll();
    GoTo(_seconds + static_cast<double>(std::min(Time::Delta(), kLongestStep)));
    SetSliderValueSilently(all > 0 ? static_cast<float>(_seconds / all) : 1);
    if (_seconds < all) return;
    _isPlaying = false;
    OnAllShown();
}

void ReplayScreen::OnSliderChanged(float value) {
    _isPlaying = false;
    GoTo(static_cast<double>(value) * SecondsInAll());
}

double ReplayScreen::SecondsInAll() const {
    double seconds = 0;
    for (const Showing& showing : _showings) seconds += showing.Seconds();
    return seconds;
}

void ReplayScreen::GoTo(double seconds) {
    _seconds = seconds;
    for (const Showing& showing : _showings) {
        const double all = showing.Seconds();
        if (seconds < all || &showing == &_showings.back()) return Show(showing, showing.GhostTimeAt(seconds));
        seconds -= all;
    }
}

// --- what is on the paper ------------------------------------------------------------------------------------------

void ReplayScreen::Show(const Showing& showing, double ghostTime) {
    const bool isNew = &showing != _shown;
    if (isNew) SetScene(showing);
    if (isNew || ghostTime < _ghostTime) {
        _ghost->SetPreparedReplay(*showing.Replay);
        _ghost->SetTime(ghostTime);
        _ghost->StartDisplay(std::make_shared<RemoteDrawingData>(*_record));
    }
    _ghost->SetTime(_ghostTime = ghostTime);
}

void ReplayScreen::SetScene(const Showing& showing) {
    ClearScene();
    _shown = &showing;
    _scene = Node::Create("Match");
    DevicePerformanceManager::ForceLevelForTesting(showing.Level);
    _ghost = MakeDisplay();
    if (showing.IsAmongOthers) {
        for (const UploadedDrawingRef& other : _others) {
            RemoteDrawingDisplay& display = MakeDisplay();
            display.StartDisplay(std::make_shared<RemoteDrawingData>(*other));
            display.CompleteAllRemainingSteps();
        }
    }
    if (paper) paper->Show(showing.View, _record->Neon);
}

void ReplayScreen::ClearScene() {
    _shown = nullptr;
    if (_scene) _scene->Destroy();
}

RemoteDrawingDisplay& ReplayScreen::MakeDisplay() {
    auto& display = *Template::Load("Tools/RemoteDisplay")->Instantiate(_scene.Get()).Get<RemoteDrawingDisplay>();
    display.Construct(&_playback, &_lineTypeSettingsService);
    return display;
}

// Who has none is given one in each match.
void ReplayScreen::ShowName(const std::string& name) {
    if (names) names->SetActive(!IsBlank(name));
    for (const Ref<Label>& label : {nameLabel, nameText, playerNameText}) {
        if (label) label->SetText(Trim(name));
    }
}

void ReplayScreen::SetSliderValueSilently(float value) {
    if (progressSlider) progressSlider->SetSilently(value);
}

void ReplayScreen::SetInteractable(const Ref<Button>& button, bool interactable) {
    if (button) button->SetInteractable(interactable);
}

}  // namespace quenrel
