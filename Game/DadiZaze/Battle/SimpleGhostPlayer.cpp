#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DadiZaze/Battle/SpellEffects.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"

namespace quenrel {

namespace {

Routine DrawGradually(Ref<LineRenderer> line, const SpellStrokeLine& stroke, double start) {
    const int count = static_cast<int>(stroke.Points.size());
    for (int shown = 0;;) {
        const double passed = Time::Now() - start + kTimeSlack;
        const int due = passed < stroke.DurationSec ? static_cast<int>(passed / stroke.DurationSec * count) : count;
        line->SetPositionCount(due);
        for (; shown < due; ++shown) line->SetPosition(shown, stroke.Points[static_cast<size_t>(shown)]);
        if (shown == count) co_return;
        co_await NextFrame{};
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
    double due = 0;  // when the next stroke begins
    for (size_t drawn = 0; IsActive(); ++drawn) {
        const int64_t firstFrame = Time::Frame();
        const SpellStroke& figure = track->Figures[drawn % track->Figures.size()];
        std::vector<Ref<Node>> lines;
        for (const SpellStrokeLine& stroke : figure.lines) {
            // By the clock: if each began with a frame of its own, a slow machine would show fewer at once.
            due = std::max(due, Time::Now() - Time::Delta()) + std::min(stroke.PauseBeforeMs / 1000, longestWait);
            if (due > Time::Now()) co_await Seconds{static_cast<float>(due - Time::Now())};
            LineRenderer& line = SpawnLine();
            lines.emplace_back(line.GetNode());
            co_await DrawGradually(line, stroke, due);
            due += stroke.DurationSec;
        }
        while (AppState::IsPaused()) co_await NextFrame{};  // the clock waits for the player, and so does the opponent
        FigureDrawn.Raise(figure);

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
