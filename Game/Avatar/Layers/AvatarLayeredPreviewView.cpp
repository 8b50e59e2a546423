#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr const char* kAlwaysVisibleLayer = "Body";

}  // namespace

void AvatarLayeredPreviewView::Initialize() {
    _layers.clear();
    for (Image* image : GetNode().GetAllBelow<Image>()) {
        if (&image->GetNode() == &GetNode()) continue;
        _layers[image->GetNode().Name()] = {image, image->GetSprite(), image->GetColor()};
    }
    Clear();
}

void AvatarLayeredPreviewView::Clear() {
    for (const auto& [alias, layer] : _layers) SetLayerSprite(alias, nullptr, kWhite);
}

void AvatarLayeredPreviewView::ApplySprites(const std::vector<AvatarLayerSprite>& sprites) {
    Clear();
    for (const AvatarLayerSprite& layer : sprites) SetLayerSprite(layer.Alias, layer.Sprite, layer.Color);
}

void AvatarLayeredPreviewView::SetLayerSprite(const std::string& alias, std::shared_ptr<Sprite> sprite, Color color) {
    const auto layer = _layers.find(Trim(alias));
    if (layer == _layers.end() || !layer->second.image) return;
    if (!sprite && layer->first == kAlwaysVisibleLayer) {
        Show(*layer->second.image, layer->second.sprite, layer->second.color);
    } else {
        Show(*layer->second.image, std::move(sprite), color);
    }
}

void AvatarLayeredPreviewView::Show(Image& image, std::shared_ptr<Sprite> sprite, Color color) {
    image.GetNode().SetActive(sprite != nullptr);
    image.SetSprite(std::move(sprite));
    image.SetColor(color);
}

}  // namespace quenrel
