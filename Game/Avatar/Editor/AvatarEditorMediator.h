/*
 * Declares the avatar editor's screen: setters that draw what they are given, and events that
 * report taps. Construct must be called before the others, as the busy text and the category
 * titles come from the localization service. Categories are rendered before one is selected, so
 * that there are buttons to mark. References that are left unset are skipped by the methods that
 * use them.
 */
#pragma once

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Game/Avatar/Editor/AvatarButtonViews.h"
#include "Game/Avatar/Editor/TabRow.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {

class ILocalizationService;

// The editor's screen. It decides nothing: AvatarEditorState fills it and hears of every tap.
class AvatarEditorMediator : public Component {
public:
    Event<> BackClicked, SaveClicked, RandomClicked;
    Event<std::string> CategoryClicked;             // its alias
    Event<std::string, std::string> OptionClicked;  // the category's alias and the option's id
    Event<int> HairColorClicked;                    // its place in the palette

    void Construct(ILocalizationService* localizationService);
    // Drops the owner's handlers from all six events, so a state can let go of the screen in one
    // call.
    void UnsubscribeAll(const void* owner);

    void SetTitle(const std::string& title);
    void SetBusy(bool busy);  // no button takes a tap meanwhile
    void SetSaveInteractable(bool interactable);
    void RenderCategories(const std::vector<AvatarEditableCategory>& categories);
    // Does nothing when the alias, once trimmed, is already the selected one.
    void SetSelectedCategory(const std::string& alias);
    void RenderOptions(const std::string& alias, const std::vector<AvatarOptionInfo>& options,
                       const std::string& selectedOptionId);
    void RenderHairColors(const std::vector<AvatarColorOptionInfo>& colors, int selectedIndex);
    void SetLayeredPreview(const std::vector<AvatarLayerSprite>& sprites);

    // Called again and again while the screen is up, so each call starts from the tiles in view at
    // that moment.
    void OnUpdate() override { PrepareOptionsInView(); }

    FIELDS(_layeredPreviewView, _titleText, _backButton, _saveButton, _randomButton, _categoryList, _categoryRoot,
           _categoryTemplate, _optionList, _optionRoot, _optionTemplate, _hairColorRoot, _hairColorListRoot,
           _hairColorTemplate, _controls, _busyOverlay, _busyText, _saveButtonText, _randomButtonText,
           _optionsTitleText, _colorTitleText)

private:
    void PrepareOptionsInView();
    std::string TitleOf(const AvatarEditableCategory& category) const;

    Ref<AvatarLayeredPreviewView> _layeredPreviewView;
    Ref<Label> _titleText;
    Ref<Button> _backButton, _saveButton, _randomButton;
    Ref<TabRow> _categoryList;
    Ref<Rectangle> _categoryRoot;
    TemplateRef _categoryTemplate;
    Ref<ScrollView> _optionList;
    Ref<Rectangle> _optionRoot;
    TemplateRef _optionTemplate;
    Ref<Node> _hairColorRoot;  // the whole section
    Ref<Rectangle> _hairColorListRoot;
    TemplateRef _hairColorTemplate;
    Ref<Group> _controls;
    Ref<Group> _busyOverlay;
    Ref<Label> _busyText, _saveButtonText, _randomButtonText, _optionsTitleText, _colorTitleText;

    ILocalizationService* _localizationService = nullptr;
    // Kept so that a new call to SetBusy can stop the fade of the one before.
    Tween _busyFade;
    // Trimmed, as are the aliases on the buttons it is compared with.
    std::string _selectedCategoryAlias;
    // When the category last changed; previews are not prepared until 0.25 s later.
    double _selectedAt = 0;
    bool _showsWorn = false;  // what is worn was brought into view when its category opened
    std::vector<Ref<AvatarCategoryButtonView>> _categoryViews;
    std::vector<Ref<AvatarOptionButtonView>> _optionViews;
    std::vector<Ref<AvatarHairColorButtonView>> _hairColorViews;
};

}  // namespace quenrel
