/*
 * Fills a group's screen from outside and passes its taps back out as events; Construct comes
 * before SetGroupTitle, which uses the text applier stored there.
 */
#include "Game/DrawingLibrary/Menu/GroupContentMediator.h"

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Layout.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void GroupContentMediator::Construct(Camera* camera, ILocalizedTextApplier* localizedTextApplier) {
    _localizedTextApplier = localizedTextApplier;
    if (_canvas) _canvas->worldCamera = camera;
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { BackClicked.Raise(); });
}

void GroupContentMediator::SetGroupTitle(const PreviewGroupConfig& group) {
    // A group without an id has no key to look up, so its plain name is shown.
    if (group.groupId.empty()) {
        _localizedTextApplier->SetRaw(_title.Get(), group.groupName);
    } else {
        _localizedTextApplier->Set(_title.Get(), LocKeys::Content::Category(group.groupId), group.groupName);
    }
}

void GroupContentMediator::ExpectItems(size_t count) {
    GridLayout* grid = _groupItemContainer ? _groupItemContainer->Get<GridLayout>() : nullptr;
    if (grid) grid->expected = static_cast<int>(count);
}

void GroupContentMediator::AddItemView(PreviewItemView* itemView) {
    // A tap that carries no item is dropped, so listeners of ItemClicked get a non-null pointer.
    itemView->Click.Subscribe(this, [this](const PreviewItemConfig* item) {
        if (item) ItemClicked.Raise(item);
    });
    // Starts at nothing and grows to full size; OutBack goes a little past it before settling.
    itemView->GetNode().SetLocalScale({0, 0, 0});
    ScaleTo(itemView->GetNode(), 1, 0.5f).Ease(Easing::OutBack);
    _groupItems.push_back(itemView);
}

void GroupContentMediator::ClearItems() {
    for (const Ref<PreviewItemView>& item : _groupItems) {
        if (item) item->GetNode().Destroy();
    }
    _groupItems.clear();
}

}  // namespace quenrel
