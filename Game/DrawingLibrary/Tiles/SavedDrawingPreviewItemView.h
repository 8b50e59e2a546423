#pragma once

#include "Engine/UI/Widgets.h"

namespace quenrel {

// The card of a saved drawing. A grid binds it again and again; it holds one preview at most, and only while bound.
class SavedDrawingPreviewItemView : public Component {
public:
    Event<const std::string&> Click, DetailsRequested;  // the drawing's id

    // Blank until its preview comes. Gives the new bind version: a preview that was asked for under an older one is
    // another drawing's.
    int BindVirtualized(const std::string& drawingId, bool neon);
    void UnbindVirtualized() { BindVirtualized({}, false); }
    bool IsBindVersionCurrent(int version) const { return version == _bindVersion; }
    void RenderOwned(std::shared_ptr<Sprite> sprite);
    void SetNeon(bool neon);  // on black
    // Neighbours hang a little differently, by tapes of different colours.
    void SetPlace(int index);

    void OnCreated() override;

    FIELDS(_back, _button, _icon, _optionsButton, _tape, _tapePaints, _tilts)

private:
    Ref<Card> _back;
    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Button> _optionsButton;
    Ref<Card> _tape;
    std::vector<Color> _tapePaints;
    std::vector<float> _tilts;  // degrees

    std::string _drawingId;
    Color _initialBackColor = kWhite;
    int _bindVersion = 0;
};

}  // namespace quenrel
