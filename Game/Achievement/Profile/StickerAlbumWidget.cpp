/*
 * Fills the grid with a sticker for each achievement that has a definition, and keeps the views by
 * key. Each starts as unlocked, locked or in progress, according to its status. After that the
 * album listens for unlocks and recolours the one sticker concerned.
 */
#include "Game/Achievement/Profile/StickerAlbumWidget.h"

#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Profile/StickerView.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"

namespace quenrel {

namespace {

std::string TitleOf(const AchievementData& definition, const ILocalizationService& texts) {
    // The most exact text wins: first that of the single tier, such as DrawingsCompleted_5, then
    // the one its tiers share under the tag's name, and last the title in the definition.
    if (auto title = texts.TryGet(LocKeys::Content::Achievement(definition.Key()))) return *title;
    return texts.TryGet(LocKeys::Content::Achievement(NameOf(definition.tag))).value_or(definition.title);
}

}  // namespace

void StickerAlbumWidget::Construct(IAchievementService* achievements, IUIFactory* uiFactory,
                                   ILocalizationService* localizationService,
                                   IAchievementStickerProvider* stickerProvider) {
    if (!_grid) return;
    for (const AchievementStatus& status : achievements->GetAllStatuses()) {
        const AchievementData* definition = achievements->GetDefinition(status.id);
        StickerView* view = definition ? uiFactory->CreateStickerView(&_grid->GetNode()) : nullptr;
        if (!view) continue;
        view->GetNode().SetName("Sticker_" + status.id);
        // Init has to come before the state is set below, since it hands over the sprite and
        // clears the progress.
        view->Init(stickerProvider->Load(definition), TitleOf(*definition, *localizationService));
        _views[status.id] = view;
        if (status.unlocked) {
            view->SetUnlocked();
        } else if (definition->type == AchievementType::Boolean) {
            view->SetLocked();
        } else {
            view->SetProgress(status.currentValue, definition->targetValue);
        }
    }
    _grid->RebuildLayout();
    achievements->OnUnlocked.Subscribe(this, &StickerAlbumWidget::OnUnlocked);
}

void StickerAlbumWidget::OnUnlocked(const AchievementData& definition) {
    // A key without a view yields an empty reference, and nothing happens.
    if (const Ref<StickerView> view = _views[definition.Key()]) view->SetUnlocked();
}

}  // namespace quenrel
