#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Looks like a card, but is an opening through which the world is seen; all around it, it paints the room. So it comes
// first on its screen. It brings the main camera to where the picture fits into it, also when the window changes; in
// between, others may move it.
class PaperFrame : public Graphic {
public:
    Color room = kWhite;
    FIELDS(room)

    void Show(const Rect& picture, bool isNeon = false);  // in world units
    void KeepMiddle();  // after the camera was zoomed: what was in the middle of the paper is there again

    void OnLateUpdate() override;

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    float Overhang() const override;

private:
    Rect _picture{-5, -5, 10, 10};
    Rect _pixels;  // the opening that the camera was brought to; none after a change of the picture
    float _unitsPerPixel = 1;
};

}  // namespace quenrel
