/*
 * Fills one row of the brush list and keeps its colours in step with its state. Bind stores
 * whether the brush is selected and selectable, sets the name, preview, badge and lock, and ends
 * in Show, which works out the colours from the two flags. SetSelected changes one flag and goes
 * through Show again. Widgets that are not set are skipped.
 */
#include "Game/DrawScripts/Brushes/BrushDropdownItemView.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/Node.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

std::string LocalizedBrushName(const BrushHudOptionSO* option, const ILocalizationService* localizationService) {
    if (!option) return "";
    const std::string typeName = ToString(option->LineType());
    const std::string fallback = IsBlank(option->DisplayName()) ? typeName : option->DisplayName();
    if (!localizationService) return fallback;
    // The prefix is matched in any case but the rest keeps its own: " BRH.Soft " is looked up as
    // "Soft". A blank id gives way to the type's name.
    std::string id(IsBlank(option->Id()) ? typeName : Trim(option->Id()));
    if (StartsWith(ToLowerInvariant(id), "brh.")) id.erase(0, 4);
    return localizationService->Get(LocKeys::Content::Brush(id), fallback);
}

void BrushDropdownItemView::Bind(const BrushHudOptionSO* option, std::shared_ptr<Sprite> preview, bool selected,
                                 Clicked clicked, const ILocalizationService* localizationService) {
    using Availability = BrushHudAvailability;
    // A null option counts as hidden: the row is not selectable and its name is empty.
    const Availability availability = option ? option->StepDrawingAvailability() : Availability::Hidden;
    _selected = selected;
    _selectable = availability == Availability::Available;
    if (_nameText) _nameText->SetText(LocalizedBrushName(option, localizationService));
    if (_strokePreview) {
        // Tested before the sprite is moved from on the next line.
        _strokePreview->GetNode().SetActive(preview != nullptr);
        _strokePreview->SetSprite(std::move(preview));
    }
    if (_badgeRoot) _badgeRoot->SetActive(availability == Availability::ComingSoon);
    if (_lockIcon) _lockIcon->SetActive(availability == Availability::Locked);
    // The handler keeps the bare pointer, so the option must live as long as the row can be
    // tapped.
    if (_button) _button->Clicked.Subscribe(this, [option, clicked = std::move(clicked)] { clicked(option); });
    Show();
}

void BrushDropdownItemView::SetSelected(bool selected) {
    _selected = selected;
    Show();
}

void BrushDropdownItemView::Show() {
    if (_background) {
        // Not selectable wins over selected, so a locked brush never gets the selected background.
        _background->SetColor(!_selectable ? _disabledBackgroundColor
                              : _selected  ? _selectedBackgroundColor
                                           : _normalBackgroundColor);
    }
    const float alpha = _selectable ? _availableContentAlpha : _disabledContentAlpha;
    if (_strokePreview) _strokePreview->SetColor(_strokePreview->GetColor().WithAlpha(alpha));
    if (_nameText) _nameText->SetColor(_nameText->GetColor().WithAlpha(alpha));
}

}  // namespace quenrel
