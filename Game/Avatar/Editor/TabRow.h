#pragma once

#include "Engine/UI/Layout.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

// For a row that scrolls sideways. Nothing else tells a child that it goes on, so its gaps grow until the edge of the
// screen cuts a button, and the one that was chosen glides to the middle, which brings its neighbours along.
class TabRow : public Component, public IRectListener {
public:
    void Reveal(const Node& tab);

    void OnStarted() override { CutThroughATab(); }
    void OnRectChanged() override { CutThroughATab(); }

    FIELDS(_row, _narrowestGap, _widestGap)

private:
    void CutThroughATab();
    float Width() const { return Rectangle::Of(GetNode())->Size().x; }

    Ref<RowLayout> _row;  // the content of this node's ScrollView
    float _narrowestGap = 12, _widestGap = 48;
};

}  // namespace quenrel
