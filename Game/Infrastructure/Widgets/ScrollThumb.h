#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// Shows that a list goes on: it covers as much of its parent, and there, as is in view of the list.
class ScrollThumb : public Component {
public:
    FIELDS(_list)

    void OnLateUpdate() override;

private:
    Ref<ScrollView> _list;
};

}  // namespace quenrel
