#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"

namespace quenrel {

// One level's card.
class DadiZazeModeItemView : public Component {
public:
    Event<> PlayClicked;

    void Setup(const DadiZazeLevelConfig& cfg, const std::string& displayTitle);

    FIELDS(_title, _image, _playBtn, _window, _hill, _windowColors, _hillColors)

private:
    Ref<Label> _title;
    Ref<Image> _image;
    Ref<Button> _playBtn;
    // Behind the picture, as wide as the card becomes. Their colours are listed by level.
    Ref<Card> _window;
    Ref<Image> _hill;
    std::vector<Color> _windowColors, _hillColors;
};

}  // namespace quenrel
