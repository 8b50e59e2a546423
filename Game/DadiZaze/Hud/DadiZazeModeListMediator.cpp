/*
 * Builds the level screen and reports what is picked on it. DisplayModes hands a routine to the
 * runner, which clears the old cards and then adds one per frame, each popping in as it arrives.
 * The routine and the click handlers refer to the caller's levels instead of copying them, so that
 * vector must neither change nor move while the screen is in use.
 */
#include "Game/DadiZaze/Hud/DadiZazeModeListMediator.h"

#include "Engine/Tween/Tween.h"
#include "Game/DadiZaze/Hud/BattleTexts.h"
#include "Game/DadiZaze/Hud/DadiZazeModeItemView.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"

namespace quenrel {

namespace {

const char* TitleKey(DadiZazeLevelConfig::LevelId level) {
    using enum DadiZazeLevelConfig::LevelId;
    switch (level) {
        case MageFigures:
            return LocKeys::DadiZaze::LevelBattleOfMages;
        case MageSymbols:
            return LocKeys::DadiZaze::LevelBattleOfMagesPro;
        case Archer:
            return "ui.dadi_zaze.level_archer";
    }
    return "";
}

}  // namespace

void DadiZazeModeListMediator::Construct(Camera* camera, IRoutineRunner* runner,
                                         ILocalizationService* localizationService,
                                         ILocalizedTextApplier* localizedTextApplier) {
    _runner = runner;
    _localizationService = localizationService;
    if (_canvas) _canvas->worldCamera = camera;
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { ExitClicked.Raise(); });
    WriteLocalized(_titleText.Get(), localizedTextApplier, localizationService, LocKeys::DadiZaze::ModesTitle,
                   "Dadi Zaze");
}

void DadiZazeModeListMediator::DisplayModes(const std::vector<DadiZazeLevelConfig>& levels) {
    // Before Construct there is no runner, and the call does nothing.
    if (!_runner) return;
    // An unfinished build has to stop first, or its remaining cards would mix with the new ones.
    _runner->StopRoutine(_buildRoutine);
    _buildRoutine = _runner->StartRoutine(BuildRows(this, levels));
}

// The runner outlives the screen, so the routine asks in every frame whether that is still there.
Routine DadiZazeModeListMediator::BuildRows(Ref<DadiZazeModeListMediator> self,
                                            std::span<const DadiZazeLevelConfig> levels) {
    self->ClearItems();
    for (const DadiZazeLevelConfig& level : levels) {
        if (!self) break;
        self->AddRow(level);
        // The screen can vanish during this wait, which is why the check stands at the top of the
        // loop.
        co_await NextFrame{};
    }
}

void DadiZazeModeListMediator::AddRow(const DadiZazeLevelConfig& level) {
    if (!_itemContainer || !_itemPrefab || !_itemPrefab->Has<DadiZazeModeItemView>()) return;
    DadiZazeModeItemView& row = *_itemPrefab->Instantiate<DadiZazeModeItemView>(_itemContainer.Get());
    row.Setup(level, GetModeTitle(level));
    row.GetNode().SetLocalScale({});
    ScaleTo(row.GetNode(), 1, 0.4f).Ease(Easing::OutBack);
    // Listeners get the address of the caller's own element, not of a copy.
    row.PlayClicked.Subscribe(this, [this, &level] { ModeSelected.Raise(&level); });
    _spawned.push_back(row.GetNode());
}

std::string DadiZazeModeListMediator::GetModeTitle(const DadiZazeLevelConfig& level) const {
    if (!_localizationService) return level.displayName;
    // A key without a translation falls back to the name in the level's config.
    return _localizationService->TryGet(TitleKey(level.levelId)).value_or(level.displayName);
}

void DadiZazeModeListMediator::ClearItems() {
    // The member is emptied before the first row goes, and the loop runs over the old list. Rows
    // that are already gone are skipped.
    for (const Ref<Node>& row : std::exchange(_spawned, {})) {
        if (row) row->Destroy();
    }
}

}  // namespace quenrel
