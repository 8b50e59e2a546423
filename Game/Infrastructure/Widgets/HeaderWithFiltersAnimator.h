/*
 * Declares the header component, its settings and the little state it keeps between calls. _mode
 * is the mode last asked for, even while _seq is still on its way there, so it must not be read as
 * what is on screen. _seq carries header, title and both rows together, and completing it brings
 * them all to their end at once.
 */
#pragma once

#include <optional>

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Layout.h"

namespace quenrel {

// The header of a list that makes room for a row of filters, and takes it back.
class HeaderWithFiltersAnimator : public Component {
public:
    enum class FiltersMode { None, Players, Regions };

    void SetMode(FiltersMode mode, bool instant);

    void OnCreated() override;
    // A header switched off half way is finished first, so it can't come back with a half faded
    // row or a height between two modes.
    void OnDisabled() override { _seq.Complete(); }

    FIELDS(_header, _layoutElement, _titleRect, _playersRow, _regionsRow, _heightNoFilters, _heightWithFilters,
           _titlePosNoFilters, _titlePosWithFilters, _extraTitleLiftY, _titleScaleNoFilters, _titleScaleWithFilters,
           _titleContainerHeightNoFilters, _titleContainerHeightWithFilters, _useRowFade, _rowFadeDuration,
           _btnScaleDuration, _btnScaleEaseShow, _btnScaleEaseHide, _btnStagger, _duration, _ease, _useUnscaledTime)

private:
    // Everything that one mode looks like.
    struct Look {
        float headerHeight;
        Vec2 titlePosition;
        float titleScale;
        // None means that the title keeps the height it has.
        std::optional<float> titleHeight;
    };
    Look LookOf(FiltersMode mode) const;
    Look LookNow() const;
    void Apply(const Look& look);

    Node* RowOf(FiltersMode mode) const;
    void ShowRowAtOnce(Node* row, bool shown);
    void AnimateRow(Node* row, bool shown);

    Ref<Rectangle> _header;
    Ref<LayoutElement> _layoutElement;  // carries the header's height when there is one
    Ref<Rectangle> _titleRect;
    Ref<Node> _playersRow, _regionsRow;
    float _heightNoFilters = 120, _heightWithFilters = 190;
    Vec2 _titlePosNoFilters, _titlePosWithFilters{0, 25};
    // Added to the title's position only when filters show: 25 + 6 = 31 with these values.
    float _extraTitleLiftY = 6;
    float _titleScaleNoFilters = 1, _titleScaleWithFilters = 0.9f;
    float _titleContainerHeightNoFilters = 0, _titleContainerHeightWithFilters = 0;  // 0: left alone
    bool _useRowFade = true;
    // With these values and no stagger, the fade and the buttons are through before the 0.35 of
    // the header's own move.
    float _rowFadeDuration = 0.15f;
    float _btnScaleDuration = 0.28f;
    Easing _btnScaleEaseShow = Easing::OutBack, _btnScaleEaseHide = Easing::InBack;
    float _btnStagger = 0;
    float _duration = 0.35f;
    Easing _ease = Easing::OutCubic;
    bool _useUnscaledTime = true;

    FiltersMode _mode = FiltersMode::None;
    Tween _seq;
};

}  // namespace quenrel
