#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// One picture over the whole screen, and a button that closes it.
class AdvertCard : public Component {
public:
    Ref<Image> advertPicture;
    Ref<Button> closeAdvertButton;

    FIELDS(advertPicture, closeAdvertButton)
};

}  // namespace quenrel
