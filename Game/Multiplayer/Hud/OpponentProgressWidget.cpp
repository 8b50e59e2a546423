/*
 * Shows an opponent's name and progress, and swaps the colours of three parts for grey and back as
 * the connection goes and comes.
 */
#include "Game/Multiplayer/Hud/OpponentProgressWidget.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr Color kGone{0.6f, 0.6f, 0.6f, 1};
constexpr float kProgressSeconds = 0.3f;

}  // namespace

void OpponentProgressWidget::SetActive(bool active) {
    GetNode().SetActive(active);
    if (active) MarkConnected();
}

void OpponentProgressWidget::SetProgress(float progress) {
    if (!progressBar) return;
    // A new value replaces a slide that is still under way, and the bar goes on from where it is.
    KillTweens(progressBar.Get());
    ValueTo(*progressBar, Clamp01(progress), kProgressSeconds).BoundTo(GetNode(), false);
}

void OpponentProgressWidget::SetName(const std::string& name) {
    if (nameLabel) nameLabel->SetText(name);
}

void OpponentProgressWidget::MarkDisconnected() { SetConnected(false); }
void OpponentProgressWidget::MarkConnected() { SetConnected(true); }

void OpponentProgressWidget::SetConnected(bool connected) {
    // A repeated call has to stop here: disconnecting twice would store the grey as the row's own
    // colour.
    if (std::exchange(_isConnected, connected) == connected) return;
    const auto show = [connected](Graphic* graphic, Color& own) {
        if (!graphic) return;
        // Read at the moment of greying, so a colour that was changed meanwhile comes back too.
        if (!connected) own = graphic->GetColor();
        graphic->SetColor(connected ? own : kGone);
    };
    show(background.Get(), _defaultBackgroundColor);
    show(nameLabel.Get(), _defaultNameColor);
    show(_fillImage.Get(), _defaultFillColor);
}

}  // namespace quenrel
