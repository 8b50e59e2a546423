#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"

#include "Engine/Base/Random.h"
#include "Engine/UI/Motion.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/SoloDrawing/Result/MultiplayerMainPlayerStatsUI.h"

namespace quenrel {

namespace {

constexpr float kCloseSeconds = 0.7f;  // when the tools have gone, the camera glides for as long as this
constexpr float kPictureMargin = 120, kWidestOpening = 1160;
constexpr float kColumnWidth = 300, kNarrowColumnWidth = 216, kColumnMargin = 32;

constexpr float kOrbDelay = 1.6f, kOrbInterval = 0.1f;
constexpr float kOrbScale = 0.25f, kOrbSinkSeconds = 0.25f;

// In canvas units, and as far to the left of the screen's middle as to the right: the opening is in the middle.
float WidthOf(const std::vector<std::shared_ptr<DrawnLine>>& lines, float cameraSize, Vec2 screen) {
    Bounds drawing;
    for (const auto& line : lines) drawing.Add(line->Bounds());
    if (drawing.IsEmpty()) return 0;
    const float width = drawing.Size().x + 2 * std::abs(drawing.Center().x);
    return width * screen.y / (2 * std::max(cameraSize, 0.1f));
}

float WidestOpening(Vec2 screen) {
    return std::min(kWidestOpening, screen.x - 2 * (kNarrowColumnWidth + 2 * kColumnMargin));
}

Vec3 RandomPointOn(const DrawnLine& line) {
    if (line.PointCount() < 2) return line.PointCount() > 0 ? line.GetPoint(0) : line.Bounds().Center();
    const int segment = Random::Range(0, line.PointCount() - 1);
    return Lerp(line.GetPoint(segment), line.GetPoint(segment + 1), Random::Value());
}

}  // namespace

void DrawCompleteHUD::OnCreated() {
    if (_menuButton) _menuButton->Clicked.Subscribe(this, [this] { MenuButtonClick.Raise(); });
    if (_shareButton) _shareButton->Clicked.Subscribe(this, [this] { ShareButtonClick.Raise(); });
}

void DrawCompleteHUD::OnStarted() {
    if (_menuButton) PopIn(_menuButton->GetNode(), kCloseSeconds);
    if (!_shareButton) return;
    Node& button = _shareButton->GetNode();
    button.SetLocalScale({0, 0, 0});
    MakeSequence()
        .AppendInterval(0.5f)
        .Append(ScaleTo(button, 1.2f, 0.5f).Ease(Easing::OutBack))
        .Append(ScaleTo(button, 1.1f, 1.5f).Ease(Easing::InOutSine))
        .Loops(-1, LoopMode::Yoyo)
        .BoundTo(button);
}

void DrawCompleteHUD::SetButtonsInteractable(bool interactable) {
    if (_buttons) _buttons->interactable = interactable;
}

void DrawCompleteHUD::Construct(Camera* camera, ILocalizationService* localizationService,
                                ILocalizedTextApplier* localizedTextApplier) {
    _mainCamera = camera;
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
    if (_playerStatsUI) _playerStatsUI->GetNode().SetActive(false);
}

void DrawCompleteHUD::Init(const DrawCompletePayload& drawCompletePayload, int earnedExperience, int totalExperience) {
    _totalExperience = totalExperience;
    CloseRoom(WidthOf(drawCompletePayload.Lines, drawCompletePayload.CameraSize, Rectangle::Of(GetNode())->Size()));

    if (!_playerStatsUI) return;
    _playerStatsUI->Construct(_localizationService, _localizedTextApplier);
    _playerStatsUI->SetRaw(drawCompletePayload.Accuracy, static_cast<int>(drawCompletePayload.DrawingDuration),
                           static_cast<int>(drawCompletePayload.Lines.size()));
    _playerStatsUI->SetTotalExperience(totalExperience);
    _playerStatsUI->Show();
    StartRoutine(SpawnExperienceOrbs(drawCompletePayload.Lines, earnedExperience));
}

// --- the room -----------------------------------------------------------------------------------------------------

float DrawCompleteHUD::CameraSizeFor(const std::vector<std::shared_ptr<DrawnLine>>& lines, float usualSize,
                                     Vec2 screen) {
    const float wanted = std::min(WidthOf(lines, usualSize, screen) + kPictureMargin, kWidestOpening);
    return usualSize * std::max(1.0f, wanted / WidestOpening(screen));
}

// The room closes around the picture while the camera glides back.
void DrawCompleteHUD::CloseRoom(float drawingWidth) {
    if (!_room) return;
    const Vec2 screen = Rectangle::Of(GetNode())->Size();
    const float widest = WidestOpening(screen);
    const Vec2 closed{std::clamp(drawingWidth + kPictureMargin, std::min(_room->opening.x, widest), widest),
                      _room->opening.y};
    const float beside = (screen.x - closed.x) / 2;
    const auto place = [&](const Ref<Rectangle>& column, float unsafeShare, float side) {
        if (!column) return;
        const float room = beside - unsafeShare * screen.x;
        column->SetSize({std::clamp(room - 2 * kColumnMargin, kNarrowColumnWidth, kColumnWidth), column->Size().y});
        column->SetAnchoredPosition({side * room / 2, 0});
    };
    const Rectangle* safe = _playerStatsUI ? Rectangle::Of(_playerStatsUI->GetNode()) : nullptr;
    place(_leftColumn, safe ? safe->AnchorMin().x : 0, 1);
    place(_rightColumn, safe ? 1 - safe->AnchorMax().x : 0, -1);
    const auto show = [room = _room](Vec2 opening) { room->opening = opening; };
    Animate<Vec2>(kCloseSeconds, show, screen, closed).Ease(Easing::InOutSine).BoundTo(GetNode());
}

// --- experience ---------------------------------------------------------------------------------------------------

Routine DrawCompleteHUD::SpawnExperienceOrbs(std::vector<std::shared_ptr<DrawnLine>> lines, int earnedExperience) {
    co_await Seconds{kOrbDelay};
    if (!_experienceOrb || lines.empty() || !_mainCamera) co_return;
    for (int i = 0; i < earnedExperience; ++i) {
        LaunchOrb(RandomPointOn(*lines[static_cast<size_t>(Random::Range(0, static_cast<int>(lines.size())))]));
        co_await Seconds{kOrbInterval};
    }
}

// It flies over the screen, but in the world's measure.
void DrawCompleteHUD::LaunchOrb(Vec3 from) {
    const float unit = 1 / _mainCamera->WorldUnitsPerPixel();
    Node& orb = _experienceOrb->Instantiate(&GetNode());
    orb.SetPosition(_mainCamera->WorldToScreen(from));
    orb.SetLocalScale({0, 0, 0});
    ScaleTo(orb, kOrbScale, 0.6f).Ease(Easing::OutBack);
    ShakePosition(orb, 0.3f, Vec3(0.05f, 0.05f) * unit, 6, 100);

    const Vec2 aside{Random::Range(-0.3f, 0.3f) * unit, Random::Range(0.1f, 0.5f) * unit - 5};
    const Vec2 counter = _playerStatsUI->GetExperienceContainerPosition() + aside;
    JumpTo(orb, counter, 0.3f * unit, 1, Random::Range(1.7f, 2.5f)).Ease(Easing::InOutQuad).OnComplete([this, &orb] {
        _playerStatsUI->AnimateExperienceGain(++_totalExperience);
        MoveToWorld(orb, _playerStatsUI->GetExperienceContainerPosition(), kOrbSinkSeconds);
        ScaleTo(orb, 0, kOrbSinkSeconds).Ease(Easing::InBack).OnComplete([&orb] { orb.Destroy(); });
    });
}

}  // namespace quenrel
