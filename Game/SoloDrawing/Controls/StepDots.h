#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// A dot for each step along a progress bar: bare paper where one has been, ink where one still gets to.
class StepDots : public Graphic {
public:
    int count = 0;
    float radius = 5;
    float clearance = 26;  // on both sides of the end of the colour: Zuz stands there
    FIELDS(_bar, count, radius, clearance)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return _filledCount != count || _filledProgress != Progress(); }

private:
    float Progress() const { return _bar ? _bar->Value() : 0; }

    Ref<Slider> _bar;
    int _filledCount = 0;
    float _filledProgress = 0;
};

}  // namespace quenrel
