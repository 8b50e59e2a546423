#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Looks like a card, but is an opening through which the world is seen; all around it, it paints the room. So it comes
// first on its screen. It keeps the main camera where the picture fits into it, also when the window changes.
class PaperFrame : public Graphic {
public:
    Color room = kWhite;
    FIELDS(room)

    void Show(const Rect& picture, bool isNeon = false);  // in world units

    void OnLateUpdate() override;

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    float Overhang() const override;

private:
    Rect _picture{-5, -5, 10, 10};
};

}  // namespace quenrel
