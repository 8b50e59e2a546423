#pragma once

#include <string>

#include "Engine/UI/Widgets.h"

namespace quenrel {

// An opponent's row in a match: the name, and how far they are. It is grey while they are gone.
class OpponentProgressWidget : public Component {
public:
    Ref<Slider> progressBar;
    Ref<Label> nameLabel;
    Ref<Graphic> background;
    FIELDS(progressBar, nameLabel, background, _fillImage)

    void SetActive(bool active);  // shown, it has its own colours again
    void SetProgress(float progress);
    void SetName(const std::string& name);
    void MarkDisconnected();
    void MarkConnected();

private:
    void SetConnected(bool connected);

    Ref<Graphic> _fillImage;
    bool _isConnected = true;
    Color _defaultBackgroundColor, _defaultNameColor, _defaultFillColor;  // kept while it is grey
};

}  // namespace quenrel
