#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// A dot for each step along a progress bar: bare paper where one has been, ink where one still gets to.
class StepDots : public Graphic {
public:
    int count = 0;
    float radius = 5;
    FIELDS(_bar, count, radius)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return _filledCount != count || _filledPassed != Passed(); }

private:
    int Passed() const;

    Ref<Slider> _bar;
    int _filledCount = 0, _filledPassed = 0;
};

}  // namespace quenrel
