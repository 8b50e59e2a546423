/*
 * Writes three numbers with fixed English captions, skipping labels that aren't set, and pops the
 * panel in on request.
 */
#pragma once

#include "Engine/UI/Motion.h"

namespace quenrel {

// A player's numbers on a small panel.
class DadiZazePlayerStatsUI : public Component {
public:
    void SetStats(int hp, int lines, int figures) {
        if (_hpText) _hpText->SetText("HP: " + std::to_string(hp));
        if (_linesText) _linesText->SetText("Lines: " + std::to_string(lines));
        if (_figuresText) _figuresText->SetText("Figures: " + std::to_string(figures));
    }
    void Show() {
        // Starting from zero makes each Show replay the whole pop.
        GetNode().SetLocalScale({});
        ScaleTo(GetNode(), 1, 0.5f).Ease(Easing::OutBack);
    }

    FIELDS(_hpText, _linesText, _figuresText)

private:
    Ref<Label> _hpText, _linesText, _figuresText;
};

}  // namespace quenrel
