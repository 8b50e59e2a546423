/*
 * Offers the owner of a group's screen two events to listen to and a few calls to fill it, while
 * the widgets themselves stay private.
 */
#pragma once

#include "Engine/UI/Canvas.h"
#include "Game/DrawingLibrary/Tiles/PreviewItemView.h"

namespace quenrel {

// The screen of one group: its name, and a tile for each drawing.
class GroupContentMediator : public Component {
public:
    Event<> BackClicked;
    Event<const PreviewItemConfig*> ItemClicked;

    void Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier);
    void SetGroupTitle(const PreviewGroupConfig& group);
    void ExpectItems(size_t count);
    Node* GroupItemContainer() const { return _groupItemContainer.Get(); }
    void AddItemView(PreviewItemView* itemView);
    void ClearItems();

    FIELDS(_canvas, _backButton, _groupItemContainer, _title)

private:
    Ref<Canvas> _canvas;
    Ref<Button> _backButton;
    Ref<Node> _groupItemContainer;
    Ref<Label> _title;
    // Null until Construct; not owned.
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    // Tiles handed over by AddItemView; ClearItems destroys their nodes, skipping empty
    // references.
    std::vector<Ref<PreviewItemView>> _groupItems;
};

}  // namespace quenrel
