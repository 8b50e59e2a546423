/*
 * Keeps the images below the node together with the sprite and colour the template gave them, and
 * dresses or hides them by alias. Initialize must build that list first, so Clear and
 * SetLayerSprite run it when nobody has. Every change to an image ends in Show, which alone
 * decides between the given sprite, the template's own and hiding. ApplySprites clears before it
 * dresses, so a layer that isn't in the new list doesn't keep its old sprite.
 */
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/Node.h"
#include "Game/Avatar/Layers/AvatarLayerImage.h"

namespace quenrel {

namespace {

// The match is exact and minds upper case: an image named "Tail" or "body" is still cached, but
// gets no alias and so stays hidden.
bool IsExactRuntimeAlias(std::string_view name) {
    static constexpr std::string_view kAliases[] = {
        "Body",       "Eyes",           "Eyebrows",        "Nose",   "Mouth",   "FaceMarks", "Hair_Back", "Hair_Side",
        "Hair_Front", "Hair_Tied_Left", "Hair_Tied_Right", "Shirts", "Dresses", "Bottoms",   "Outerwear", "Socks",
        "Shoes",      "Accessory_1",    "Accessory_2"};
    return std::ranges::count(kAliases, name) > 0;
}

}  // namespace

void AvatarLayeredPreviewView::Initialize() {
    _children.clear();
    // Bindings set by hand are dropped here; they count only with autoBindChildrenByName off.
    if (autoBindChildrenByName) layers.clear();
    for (Image* image : GetNode().GetAllBelow<Image>()) {
        // The view's own node is no layer: Show would switch it off, and everything below it too.
        if (&image->GetNode() == &GetNode()) continue;
        _children.push_back({image, "", image->GetSprite(), image->GetColor()});
        const std::string_view name = Trim(image->GetNode().Name());
        if (autoBindChildrenByName && IsExactRuntimeAlias(name)) layers.push_back({std::string(name), image});
    }
    // If two bindings name the same image, the later one gives it its alias.
    for (const LayerBinding& binding : layers) {
        for (Child& child : _children) {
            if (child.image.Get() == binding.Image.Get()) child.alias = Trim(binding.Alias);
        }
    }
    // Must be set before Clear, which would otherwise call Initialize again without end.
    _cacheBuilt = true;
    ApplyTransformSettings();
    Clear();
}

void AvatarLayeredPreviewView::Clear() {
    if (!_cacheBuilt) Initialize();
    for (const Child& child : _children) Show(child, nullptr, kWhite);
}

void AvatarLayeredPreviewView::ApplySprites(const std::vector<AvatarLayerSprite>& sprites) {
    Clear();
    for (const AvatarLayerSprite& layer : sprites) SetLayerSprite(layer.Alias, layer.Sprite, layer.Color);
}

void AvatarLayeredPreviewView::SetLayerSprite(const std::string& alias, std::shared_ptr<Sprite> sprite, Color color) {
    // A blank alias would match the first image that is no layer, since those have an empty alias.
    if (IsBlank(alias)) return;
    if (!_cacheBuilt) Initialize();
    // Searched from the end: of two images with the same alias the last one is dressed. An unknown
    // alias changes nothing.
    const auto child = std::ranges::find(_children.rbegin(), _children.rend(), Trim(alias), &Child::alias);
    if (child != _children.rend()) Show(*child, std::move(sprite), color);
}

void AvatarLayeredPreviewView::SetPreviewScale(float scale) {
    _previewScale = scale;
    ApplyTransformSettings();
}

void AvatarLayeredPreviewView::SetPreviewOffset(Vec2 offset) {
    _previewOffset = offset;
    ApplyTransformSettings();
}

bool AvatarLayeredPreviewView::HasArrived(float pixelsPerUnit) {
    if (_hasArrived) return true;
    bool all = true;
    for (const Child& child : _children) {
        // Each of them is asked: that is what sets the workers going.
        if (const auto* layer = dynamic_cast<AvatarLayerImage*>(child.image.Get())) all &= layer->Ask(pixelsPerUnit);
    }
    // Once true it stays true, so a later change of clothes doesn't make the avatar count as
    // missing again. Without any AvatarLayerImage it is true at once.
    return _hasArrived = all;
}

bool AvatarLayeredPreviewView::Prepare(const std::vector<AvatarLayerSprite>& sprites, float pixelsPerUnit) const {
    const auto* layer = GetNode().GetBelow<AvatarLayerImage>();  // they are all of one size
    if (!layer) return true;
    bool all = true;
    // The &= doesn't stop at the first part that isn't ready, so the rest are asked for in the
    // same call.
    for (const AvatarLayerSprite& part : sprites) all &= layer->AskFor(part.Sprite.get(), pixelsPerUnit);
    return all;
}

void AvatarLayeredPreviewView::ApplyTransformSettings() {
    if (Rectangle* rectangle = Rectangle::Of(GetNode())) {
        GetNode().SetLocalScale({PreviewScale(), PreviewScale(), 1});
        rectangle->SetAnchoredPosition(_previewOffset);
    }
    for (const Child& child : _children) {
        // With _forceFullStretch off the images keep the placing the template gave them.
        if (!_forceFullStretch || !child.image) continue;
        Node& node = child.image->GetNode();
        Rectangle::Ensure(node).SetPivot({0.5f, 0.5f});
        Rectangle::Of(node)->FillParent();
        node.SetLocalScale({1, 1, 1});
        node.SetLocalRotation({});
    }
}

void AvatarLayeredPreviewView::Show(const Child& child, std::shared_ptr<Sprite> sprite, Color color) {
    if (!child.image) return;
    const bool isAlwaysVisible =
        !child.alias.empty() && std::ranges::count(_alwaysVisibleLayerAliases, child.alias, Trim);
    // The colour passed in is dropped as well: {"Body", nullptr, kBlack} shows the template's body
    // in the template's colour.
    if (!sprite && isAlwaysVisible) {
        sprite = child.defaultSprite;
        color = child.defaultColor;
    }
    Image& image = *child.image;
    image.GetNode().SetActive(sprite || isAlwaysVisible);
    // The sprite has to be tested before the next line moves it away. An always visible layer
    // whose template has no sprite stays active, with its image disabled.
    image.SetEnabled(sprite != nullptr);
    image.SetSprite(std::move(sprite));
    image.SetColor(color);
    image.keepAspect = _preserveAspect;
    // This only ever switches the pointer off; an image that didn't catch it before isn't made to.
    if (_disableRaycastTarget) image.catchesPointer = false;
}

}  // namespace quenrel
