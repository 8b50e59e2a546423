/*
 * Moves a header between its modes by blending height, title and filter rows in one sequence.
 * SetMode finishes whatever still runs, reads the present look as the start and works out the
 * target from the settings; the old row leaves while the new one comes. Both the instant and the
 * animated way end in the same step, which sets the exact target and leaves at most one row
 * active.
 */
#include "Game/Infrastructure/Widgets/HeaderWithFiltersAnimator.h"

#include "Engine/UI/Widgets.h"

namespace quenrel {

void HeaderWithFiltersAnimator::OnCreated() {
    if (!_header) _header = Rectangle::Of(GetNode());
    if (!_layoutElement) _layoutElement = GetNode().Get<LayoutElement>();
    // Brings opacity, input and button scales in line with whether each row is switched on in the
    // scene.
    for (const Ref<Node>& row : {_playersRow, _regionsRow}) {
        if (row) ShowRowAtOnce(row.Get(), row->IsSelfActive());
    }
    if (_titleRect) {
        _titleRect->GetNode().SetLocalScale({_titleScaleNoFilters, _titleScaleNoFilters, _titleScaleNoFilters});
    }
}

void HeaderWithFiltersAnimator::SetMode(FiltersMode mode, bool instant) {
    // An instant call for the present mode still goes through, and so sets the whole look anew.
    if (!instant && mode == _mode) return;
    // Must come before _mode changes and LookNow measures. Completing runs the earlier arrive, so
    // a switch from Players to Regions begins at the full 190 and not part way.
    _seq.Complete();
    Node* const oldRow = RowOf(_mode);
    Node* const newRow = RowOf(mode);
    _mode = mode;
    const Look target = LookOf(mode);

    const auto arrive = [this, mode, target] {
        Apply(target);
        ShowRowAtOnce(_playersRow.Get(), mode == FiltersMode::Players);
        ShowRowAtOnce(_regionsRow.Get(), mode == FiltersMode::Regions);
    };
    if (instant || !_header || !_titleRect) {
        arrive();
        return;
    }

    const Look start = LookNow();
    const auto blend = [this, start, target](float t) {
        // LookNow fills in the title's height every time, so only the target's needs the check.
        Apply({Lerp(start.headerHeight, target.headerHeight, t), Lerp(start.titlePosition, target.titlePosition, t),
               Lerp(start.titleScale, target.titleScale, t),
               target.titleHeight ? std::optional(Lerp(*start.titleHeight, *target.titleHeight, t)) : std::nullopt});
    };
    _seq = MakeSequence().Append(Animate(_duration, blend, 0, 1).Ease(_ease));
    AnimateRow(oldRow, false);
    AnimateRow(newRow, true);
    _seq.BoundTo(GetNode()).OnComplete(arrive);
    if (_useUnscaledTime) _seq.Unscaled();
}

HeaderWithFiltersAnimator::Look HeaderWithFiltersAnimator::LookOf(FiltersMode mode) const {
    const bool filters = mode != FiltersMode::None;
    // Both heights must be above 0, or the title's height is left as it is in every mode.
    const bool resizesTitle = _titleContainerHeightNoFilters > 0 && _titleContainerHeightWithFilters > 0;
    return {
        filters ? _heightWithFilters : _heightNoFilters,
        filters ? _titlePosWithFilters + Vec2{0, _extraTitleLiftY} : _titlePosNoFilters,
        filters ? _titleScaleWithFilters : _titleScaleNoFilters,
        resizesTitle ? std::optional(filters ? _titleContainerHeightWithFilters : _titleContainerHeightNoFilters)
                     : std::nullopt,
    };
}

HeaderWithFiltersAnimator::Look HeaderWithFiltersAnimator::LookNow() const {
    // A preferred height of 0 or less counts as not set; then the blend starts from the
    // rectangle's real height.
    const bool carried = _layoutElement && _layoutElement->preferredHeight > 0;
    return {carried ? _layoutElement->preferredHeight : _header->Size().y, _titleRect->AnchoredPosition(),
            _titleRect->GetNode().LocalScale().x, _titleRect->Size().y};
}

void HeaderWithFiltersAnimator::Apply(const Look& look) {
    if (_layoutElement) {
        // Minimum and preferred height are the same and nothing is flexible, so a layout around
        // the header is asked for exactly this height in every frame of the blend.
        _layoutElement->minHeight = _layoutElement->preferredHeight = look.headerHeight;
        _layoutElement->flexibleHeight = 0;
    } else if (_header) {
        _header->SetSize({_header->Size().x, look.headerHeight});
    }
    if (!_titleRect) return;
    _titleRect->SetAnchoredPosition(look.titlePosition);
    _titleRect->GetNode().SetLocalScale({look.titleScale, look.titleScale, look.titleScale});
    if (look.titleHeight) _titleRect->SetSize({_titleRect->Size().x, *look.titleHeight});
}

Node* HeaderWithFiltersAnimator::RowOf(FiltersMode mode) const {
    return mode == FiltersMode::Players   ? _playersRow.Get()
           : mode == FiltersMode::Regions ? _regionsRow.Get()
                                          : nullptr;
}

void HeaderWithFiltersAnimator::ShowRowAtOnce(Node* row, bool shown) {
    if (!row) return;
    auto& group = row->GetOrAdd<Group>();
    group.alpha = shown ? 1 : 0;
    group.interactable = group.catchesPointer = shown;
    // The buttons are scaled along with the row, since AnimateRow scales them from wherever they
    // were left.
    for (const Button* button : row->GetAllBelow<Button>()) {
        const float scale = shown ? 1 : 0;
        button->GetNode().SetLocalScale({scale, scale, scale});
    }
    row->SetActive(shown);
}

// As part of the running sequence.
void HeaderWithFiltersAnimator::AnimateRow(Node* row, bool shown) {
    if (!row) return;
    // Puts opacity and button scales at 0 to start from. It also switches the row off, which is
    // why SetActive(true) has to follow.
    if (shown) ShowRowAtOnce(row, false);
    row->SetActive(true);
    auto& group = row->GetOrAdd<Group>();
    // Input changes at once, not at the end: a leaving row takes no more taps while it fades, and
    // a coming one takes them already.
    group.interactable = group.catchesPointer = shown;
    const float to = shown ? 1 : 0;
    if (_useRowFade) {
        const auto setAlpha = [&group](float alpha) { group.alpha = alpha; };
        _seq.Insert(0, Animate(_rowFadeDuration, setAlpha, group.alpha, to));
    } else {
        // Without a fade the buttons' scales alone show the change, and a leaving row stays active
        // until arrive switches it off.
        group.alpha = 1;
    }
    float delay = 0;
    for (const Button* button : row->GetAllBelow<Button>()) {
        _seq.Insert(
            delay,
            ScaleTo(button->GetNode(), to, _btnScaleDuration).Ease(shown ? _btnScaleEaseShow : _btnScaleEaseHide));
        // With a stagger of 0.05 the buttons start at 0, 0.05 and 0.1; with 0 they all start
        // together.
        delay += _btnStagger;
    }
}

}  // namespace quenrel
