/*
 * Draws the tile of a group of drawings and reports taps with the group's id. Tiles are reused, so
 * Construct and the bind methods all end in Show, which first restores the base look and then adds
 * what the group changes. The base look is taken once, before the first group is shown, and kept
 * in _baseLook. The text applier and the localization service are kept between binds too.
 */
#include "Game/DrawingLibrary/Tiles/PreviewGroupView.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void PreviewGroupView::OnCreated() {
    ApplyBaseLook();
    // Reads _groupId at the time of the tap, so one subscription serves all later binds.
    if (_button) _button->Clicked.Subscribe(this, [this] { GroupClick.Raise(_groupId); });
}

void PreviewGroupView::Construct(const std::string& groupId, const std::string& groupName, std::shared_ptr<Sprite> icon,
                                 bool isInDevelopment, bool neon, bool showCloudIcon,
                                 ILocalizedTextApplier* textApplier, ILocalizationService* localizationService) {
    // A null service replaces the earlier one here, while the bind methods below keep what they
    // had.
    _txt = textApplier;
    _localizationService = localizationService;
    Show(groupId, LocalizedName(groupId, groupName), std::move(icon), isInDevelopment, neon, showCloudIcon);
}

void PreviewGroupView::BindVirtualizedGroup(const PreviewGroupConfig* group, std::shared_ptr<Sprite> icon,
                                            bool showCloudIcon, ILocalizedTextApplier* textApplier,
                                            ILocalizationService* localizationService) {
    if (textApplier) _txt = textApplier;
    if (localizationService) _localizationService = localizationService;
    if (!group) {
        UnbindVirtualized();
        return;
    }
    Show(group->groupId, LocalizedName(group->groupId, group->groupName), std::move(icon), group->isDeveloped,
         group->neon, showCloudIcon);
}

void PreviewGroupView::BindVirtualizedSpecial(const std::string& groupId, const std::string& title,
                                              std::shared_ptr<Sprite> icon, ILocalizedTextApplier* textApplier) {
    if (textApplier) _txt = textApplier;
    Show(groupId, title, std::move(icon), false, false, false);
}

// Showing an empty group clears id, title and icon and takes off a neon or development look, so
// nothing carries over to the next bind.
void PreviewGroupView::UnbindVirtualized() { Show({}, {}, nullptr, false, false, false); }

void PreviewGroupView::Show(const std::string& groupId, const std::string& title, std::shared_ptr<Sprite> icon,
                            bool isInDevelopment, bool neon, bool showCloudIcon) {
    _groupId = groupId;
    GetNode().SetName("GroupView_" + groupId);
    // Must come before the looks below, which set just the parts they change and would otherwise
    // pile up from one group to the next.
    ApplyBaseLook();
    if (_txt) {
        _txt->SetRaw(_text.Get(), title);
    } else if (_text) {
        _text->SetText(title);
    }
    SetIcon(std::move(icon));
    if (_soonText) _soonText->SetActive(isInDevelopment);
    if (isInDevelopment) ApplyDevelopmentLook();
    SetCloudIconVisible(showCloudIcon);
    // Comes last, so that its green text wins over the grey of a group in development.
    if (neon) ApplyNeonLook();
}

std::string PreviewGroupView::LocalizedName(const std::string& groupId, const std::string& fallbackName) const {
    // These ids, or a missing service, take the name passed in; other ids are looked up, with that
    // name as the fallback.
    if (groupId.empty() || groupId == "art_battle" || groupId == "dadi_zaze" || !_localizationService) {
        return fallbackName;
    }
    return _localizationService->Get(LocKeys::Content::Category(groupId), fallbackName);
}

void PreviewGroupView::ApplyBaseLook() {
    // The first call takes the colours as they were set up, and later calls put them back. Taken
    // after ApplyNeonLook, the neon paint would become the base.
    if (!_baseLook) {
        _baseLook = BaseLook();
        if (_text) _baseLook->text = _text->GetColor(), _baseLook->bold = _text->bold;
        if (_frontStiker) _baseLook->sticker = _frontStiker->paint, _baseLook->crescent = _frontStiker->crescent;
        if (_window) _baseLook->window = _window->paint;
    }
    if (_text) _text->SetColor(_baseLook->text), _text->bold = _baseLook->bold;
    if (_frontStiker) _frontStiker->paint = _baseLook->sticker, _frontStiker->crescent = _baseLook->crescent;
    if (_window) _window->paint = _baseLook->window;
    if (_button) _button->SetInteractable(true);
}

void PreviewGroupView::ApplyDevelopmentLook() {
    if (_text) _text->SetColor({0.5f, 0.5f, 0.5f});
    if (_soonText && _txt) _txt->Set(_soonText->Get<Label>(), LocKeys::MainMenu::Soon, "soon");
}

void PreviewGroupView::ApplyNeonLook() {
    if (_text) _text->SetColor({0, 1, 0}), _text->bold = true;
    if (_frontStiker) _frontStiker->paint = kBlack, _frontStiker->crescent = 0;
    if (_window) _window->paint = kBlack;
}

void PreviewGroupView::SetIcon(std::shared_ptr<Sprite> icon) {
    if (!_icon) return;
    // Asked before the next line moves icon away.
    _icon->SetEnabled(icon != nullptr);
    _icon->SetSprite(std::move(icon));
}

void PreviewGroupView::SetCloudIconVisible(bool visible) {
    if (!_cloudIcon) return;
    _cloudIcon->SetActive(visible);
    if (_text) _text->margin.x = visible ? Rectangle::Ensure(*_cloudIcon).Size().x : 0;  // a long title keeps off it
}

void PreviewGroupView::SetColor(const std::string& hexColor) {
    if (!_frontStiker || IsBlank(hexColor)) return;
    // front() needs at least one character, which the blank check above ensures. Both "ffcc00" and
    // "#ffcc00" give "#ffcc00".
    const std::string text = hexColor.front() == '#' ? hexColor : "#" + hexColor;
    if (const std::optional<Color> color = ParseColor(text)) {
        _frontStiker->paint = *color;
    } else {
        LogWarning("Invalid color string: " + text);
    }
}

void PreviewGroupView::SetVirtualizedSize(float width, float height) {
    if (Rectangle* rectangle = GetNode().Get<Rectangle>()) rectangle->SetSize({width, height});
}

void PreviewGroupView::SetPlace(int place) {
    // Changes the base look alone, so the paint appears at the next Show. The paints repeat: with
    // three of them, place 4 gets number 4 % 3 = 1. _baseLook must be filled by then, which
    // OnCreated does.
    if (!_windowPaints.empty()) _baseLook->window = _windowPaints[static_cast<size_t>(place) % _windowPaints.size()];
}

}  // namespace quenrel
