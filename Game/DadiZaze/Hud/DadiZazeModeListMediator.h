/*
 * Offers the levels as cards and raises an event when one is picked or the screen is left.
 * Construct comes first, because DisplayModes needs the runner it stores; calling DisplayModes
 * again replaces the cards.
 */
#pragma once

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;
class IRoutineRunner;

// The screen on which one picks a level: a card for each.
class DadiZazeModeListMediator : public Component {
public:
    Event<> ExitClicked;
    // Points into the vector that was passed to DisplayModes.
    Event<const DadiZazeLevelConfig*> ModeSelected;

    void Construct(Camera* camera, IRoutineRunner* runner, ILocalizationService* localizationService,
                   ILocalizedTextApplier* localizedTextApplier);
    void DisplayModes(const std::vector<DadiZazeLevelConfig>& levels);  // they must outlive the screen
    std::string GetModeTitle(const DadiZazeLevelConfig& level) const;
    void ClearItems();

    FIELDS(_canvas, _backButton, _titleText, _itemContainer, _itemPrefab)

private:
    static Routine BuildRows(Ref<DadiZazeModeListMediator> self, std::span<const DadiZazeLevelConfig> levels);
    void AddRow(const DadiZazeLevelConfig& level);

    Ref<Canvas> _canvas;
    Ref<Button> _backButton;
    Ref<Label> _titleText;
    Ref<Node> _itemContainer;
    TemplateRef _itemPrefab;
    // The cards made so far, kept so that the next build can remove them.
    std::vector<Ref<Node>> _spawned;
    // Kept so that a new build can stop one still under way.
    RoutineHandle _buildRoutine;
    IRoutineRunner* _runner = nullptr;
    ILocalizationService* _localizationService = nullptr;
};

}  // namespace quenrel
