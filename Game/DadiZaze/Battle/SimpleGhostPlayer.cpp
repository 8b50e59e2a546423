#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DadiZaze/Battle/SpellEffects.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"

namespace quenrel {

namespace {

Routine DrawGradually(Ref<LineRenderer> line, const SpellStrokeLine& stroke) {
    if (stroke.DurationSec <= 0.001f) {
        line->SetPositions(stroke.Points);
        co_return;
    }
    const int count = static_cast<int>(stroke.Points.size());
    const double start = Time::Now();
    for (int shown = 0; shown < count; co_await NextFrame{}) {
        const double share = std::min((Time::Now() - start + kTimeSlack) / stroke.DurationSec, 1.0);
        const int due = static_cast<int>(share * count);
        line->SetPositionCount(due);
        for (; shown < due; ++shown) line->SetPosition(shown, stroke.Points[static_cast<size_t>(shown)]);
    }
}

}  // namespace

RoutineHandle SimpleGhostPlayer::Play(std::shared_ptr<const SpellBattleTrack> track,
                                      DadiZazeCharacterController* caster, DadiZazeCharacterController* target,
                                      OnFigure onFigure) {
    Stop();
    if (_thought) _thought->SetActive(true);
    return _playRoutine = StartRoutine(Replay(std::move(track), caster, target, std::move(onFigure)));
}

void SimpleGhostPlayer::Stop() {
    StopRoutine(_playRoutine);
    for (const Ref<Node>& line : std::exchange(_spawnedLines, {})) {
        if (line) line->Destroy();
    }
    if (_thought) _thought->SetActive(false);
}

Routine SimpleGhostPlayer::Replay(std::shared_ptr<const SpellBattleTrack> track,
                                  Ref<DadiZazeCharacterController> caster, Ref<DadiZazeCharacterController> target,
                                  OnFigure onFigure) {
    if (!track || track->Figures.empty()) {
        LogWarning("GhostPlayer: track is empty");
        co_return;
    }
    const int count = static_cast<int>(track->Figures.size());
    for (int cursor = 0; IsActive();) {
        const int64_t firstFrame = Time::Frame();
        const int index = cursor < count ? cursor++ : Random::Range(0, count);
        const SpellStroke& figure = track->Figures[static_cast<size_t>(index)];
        std::vector<Ref<Node>> lines;
        for (const SpellStrokeLine& stroke : figure.lines) {
            if (stroke.PauseBeforeMs > 0) co_await Seconds{stroke.PauseBeforeMs / 1000};
            LineRenderer& line = SpawnLine();
            lines.emplace_back(line.GetNode());
            co_await DrawGradually(line, stroke);
        }
        while (AppState::IsPaused()) co_await NextFrame{};  // the clock waits for the player, and so does the opponent

        if (figure.IsValid) {
            // The paint may still fly when this routine has ended: it keeps the track, and with it the figure.
            caster->Cast(target->GetNode().Position(), [track, &figure, target, onFigure] {
                if (target) target->HurtAnim();
                onFigure(figure);
            });
            for (const Ref<Node>& line : lines) FlyInto(*line, caster->GetNode().Position());
        } else {
            for (const Ref<Node>& line : lines) line->Add<LineRemovalAnimator>();
        }
        if (Time::Frame() == firstFrame) co_await NextFrame{};  // figures that take no time must not hang the game
    }
}

LineRenderer& SimpleGhostPlayer::SpawnLine() {
    Node& node = _linePrefab ? _linePrefab->Instantiate(&GetNode()) : Node::Create("GhostLine", &GetNode());
    std::erase(_spawnedLines, nullptr);
    _spawnedLines.emplace_back(node);
    auto& line = node.GetOrAdd<LineRenderer>();
    line.SetWorldSpace(false);
    line.SetMaterial(Material::Load(_lineMaterial));
    line.SetSortingLayer(_sortingLayerName);
    line.SetWidth(_lineWidth, _lineWidth);
    line.SetColor(kBlack, kBlack);
    return line;
}

}  // namespace quenrel
