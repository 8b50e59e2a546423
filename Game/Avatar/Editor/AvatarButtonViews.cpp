/*
 * Fills the editor's category, option and colour buttons from data and marks the chosen one. The
 * mediator reuses the same views from render to render, so each Init replaces the tap action and
 * sets the picture again, including what has to be hidden or cleared. Parts that a template leaves
 * out are skipped.
 */
#include "Game/Avatar/Editor/AvatarButtonViews.h"

#include "Game/Avatar/Editor/CategoryKind.h"

namespace quenrel {

namespace {

// In place of what a tap did before.
void OnClick(Component& view, std::function<void()> action) {
    if (Button* button = view.GetNode().Get<Button>()) button->Clicked.Subscribe(&view, std::move(action));
}

}  // namespace

void AvatarCategoryButtonView::Init(const std::string& alias, const std::string& title, std::shared_ptr<Sprite> icon,
                                    std::function<void()> onClick) {
    // Must be set before IconColor is asked, as the tint depends on it.
    Alias = alias;
    OnClick(*this, std::move(onClick));
    if (_titleText) _titleText->SetText(title);
    if (!_iconGraphic) return;
    // Tested before the move below, which leaves the pointer empty.
    _iconGraphic->GetNode().SetActive(icon != nullptr);
    _iconGraphic->SetSprite(std::move(icon));
    _iconGraphic->SetColor(IconColor());
}

Color AvatarCategoryButtonView::IconColor() const {
    return IsHairCategory(Alias) ? _hairIconColor : IsClothesCategory(Alias) ? _clothesIconColor : _defaultIconColor;
}

void AvatarCategoryButtonView::SetSelected(bool selected) {
    if (Card* card = GetNode().Get<Card>()) card->chosen = selected;
}

void AvatarOptionButtonView::Init(const AvatarOptionInfo& option, std::function<void()> onClick) {
    OnClick(*this, std::move(onClick));
    // Kept for every option, as the mediator reads them to prepare the large preview before a tap.
    PreviewLayers = option.PreviewLayers;
    // Layers win over a thumbnail: an option with both is drawn as a composite, one with only a
    // thumbnail as a single picture, and a None option as neither.
    const bool isComposite = !option.IsNone && !option.PreviewLayers.empty();
    const bool isSingle = !option.IsNone && !isComposite && option.Thumbnail;
    if (_compositeThumbnailView && isComposite) _compositeThumbnailView->SetLayers(option.PreviewLayers);
    // A reused tile would otherwise keep the parts of its former option.
    if (_compositeThumbnailView && !isComposite) _compositeThumbnailView->Clear();
    if (!_thumbnailGraphic) return;
    _thumbnailGraphic->GetNode().SetActive(isSingle);
    _thumbnailGraphic->SetSprite(isSingle ? option.Thumbnail : nullptr);
}

void AvatarOptionButtonView::SetSelected(bool selected) {
    if (_outline) _outline->SetActive(selected);
}

void AvatarHairColorButtonView::Init(Color color, std::function<void()> onClick) {
    OnClick(*this, std::move(onClick));
    if (_colorImage) _colorImage->paint = color;
}

void AvatarHairColorButtonView::SetSelected(bool selected) {
    if (_outline) _outline->SetActive(selected);
    GetNode().SetLocalScale(selected ? _selectedScale : _normalScale);
}

}  // namespace quenrel
