#pragma once

#include <vector>

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Painted letters: below a label lie copies of it that are its pooled ink and its rim of paper. This keeps them saying
// what it says.
class PaintedWord : public Component {
public:
    FIELDS(_label, _layers)

    void OnLateUpdate() override {
        for (const Ref<Label>& layer : _layers) layer->SetText(_label->GetText());
    }

private:
    Ref<Label> _label;
    std::vector<Ref<Label>> _layers;
};

}  // namespace quenrel
