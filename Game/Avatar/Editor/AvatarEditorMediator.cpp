/*
 * Draws the avatar editor and turns taps into events. Construct comes first, since the texts need
 * the localization service. The state then hands over whole lists: each render method brings its
 * row to the right number of buttons and fills them again, and the callbacks carry copies of the
 * alias, id or index. Changing the category resets the scroll position and two pieces of shared
 * state, the opening time and the worn flag, which steer the later RenderOptions and the
 * frame-by-frame preparation of previews.
 */
#include "Game/Avatar/Editor/AvatarEditorMediator.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/UI/Motion.h"
#include "Game/Avatar/Editor/CategoryKind.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Avatar;

constexpr float kUnnoticedWait = 0.3f;  // seconds; a quick save must not make the screen blink
constexpr double kTilesFirst = 0.25;    // seconds in which the workers draw nothing but the tiles
constexpr int kPreparedAtOnce = 2;

// Several aliases share one title, so Nose and Eyebrows both read as Face. Null means that no key
// is known and the caller falls back on the category's own text.
const char* TitleKeyOf(std::string_view alias) {
    if (alias == "Body") return Keys::CategoryBody;
    if (alias == "Eyes") return Keys::CategoryEyes;
    if (alias == "Mouth") return Keys::CategoryMouth;
    if (IsOneOf(alias, {"Face", "FaceMarks", "Nose", "Eyebrows"})) return Keys::CategoryFace;
    if (alias == "Hair" || IsHairCategory(alias)) return Keys::CategoryHair;
    if (IsClothesCategory(alias)) return Keys::CategoryClothes;
    if (IsOneOf(alias, {"Accessories", "Accessory_1", "Accessory_2"})) return Keys::CategoryAccessories;
    return nullptr;
}

// Brings a row to so many buttons. Those that are there stay: it is rendered after every tap, while one of them
// springs back and the next may be under a finger already.
template <class View>
void Resize(std::vector<Ref<View>>& views, size_t count, const TemplateRef& source, const Ref<Rectangle>& root) {
    // Without a template or a parent the row keeps the buttons it has, which is why the callers
    // loop over the views and not over the data.
    if (!source || !root) return;
    // Going from five buttons to three destroys the last two; the first three keep their nodes.
    for (; views.size() > count; views.pop_back()) views.back()->GetNode().Destroy();
    while (views.size() < count) views.push_back(source->Instantiate<View>(&root->GetNode()));
}

void Show(const Ref<Label>& label, const std::string& text) {
    if (label) label->SetText(text);
}

}  // namespace

void AvatarEditorMediator::Construct(ILocalizationService* localizationService) {
    _localizationService = localizationService;
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { BackClicked.Raise(); });
    if (_saveButton) _saveButton->Clicked.Subscribe(this, [this] { SaveClicked.Raise(); });
    if (_randomButton) _randomButton->Clicked.Subscribe(this, [this] { RandomClicked.Raise(); });
    Show(_saveButtonText, localizationService->Get(Keys::Save, "Save"));
    Show(_randomButtonText, localizationService->Get(Keys::Random, "Random"));
    Show(_optionsTitleText, localizationService->Get(Keys::Hairstyle, "Hairstyle"));
    Show(_colorTitleText, localizationService->Get(Keys::Color, "Color"));
    SetBusy(false);
    SetSaveInteractable(false);
}

void AvatarEditorMediator::UnsubscribeAll(const void* owner) {
    for (Event<>* clicked : {&BackClicked, &SaveClicked, &RandomClicked}) clicked->UnsubscribeAll(owner);
    CategoryClicked.UnsubscribeAll(owner);
    OptionClicked.UnsubscribeAll(owner);
    HairColorClicked.UnsubscribeAll(owner);
}

void AvatarEditorMediator::SetTitle(const std::string& title) { Show(_titleText, title); }

void AvatarEditorMediator::SetBusy(bool busy) {
    if (_controls) _controls->interactable = !busy;
    Show(_busyText, busy ? _localizationService->Get(LocKeys::Common::Loading, "Loading...") : "");
    if (!_busyOverlay) return;
    // A fade still running from the last call would go on changing the alpha that is set below.
    _busyFade.Kill();
    _busyOverlay->GetNode().SetActive(busy);
    _busyOverlay->alpha = 0;
    // The controls are off at once, but the overlay stays clear for 0.3 s and is full only after
    // 0.52 s, so a save of 0.2 s never makes it visible.
    if (busy) _busyFade = FadeTo(*_busyOverlay, 1, 0.22f).Delay(kUnnoticedWait);
}

void AvatarEditorMediator::SetSaveInteractable(bool interactable) {
    if (_saveButton) _saveButton->SetInteractable(interactable);
}

std::string AvatarEditorMediator::TitleOf(const AvatarEditableCategory& category) const {
    // With a blank title and the alias Nose, the fallback is Nose, yet the key for Face is asked
    // first.
    const std::string& fallback = IsBlank(category.Title) ? category.Alias : category.Title;
    const char* key = TitleKeyOf(category.Alias);
    return key ? _localizationService->Get(key, fallback) : fallback;
}

void AvatarEditorMediator::RenderCategories(const std::vector<AvatarEditableCategory>& categories) {
    Resize(_categoryViews, categories.size(), _categoryTemplate, _categoryRoot);
    for (size_t i = 0; i < _categoryViews.size(); ++i) {
        AvatarCategoryButtonView& view = *_categoryViews[i];
        const std::string alias(Trim(categories[i].Alias));
        view.GetNode().SetName("Category_" + alias);
        // The lambda copies the alias, as the list passed in may be gone by the time of the tap.
        view.Init(alias, TitleOf(categories[i]), categories[i].Icon, [this, alias] { CategoryClicked.Raise(alias); });
        view.SetSelected(alias == _selectedCategoryAlias);
    }
}

void AvatarEditorMediator::SetSelectedCategory(const std::string& alias) {
    // The state calls this on every render. Without this test each tap on an option would throw
    // the list back and restart the wait for the previews.
    if (Trim(alias) == _selectedCategoryAlias) return;
    _selectedCategoryAlias = Trim(alias);
    _selectedAt = Time::Now();
    for (const auto& view : _categoryViews) {
        const bool isOpen = view->Alias == _selectedCategoryAlias;
        view->SetSelected(isOpen);
        if (isOpen && _categoryList) _categoryList->Reveal(view->GetNode());
    }
    if (_optionList) _optionList->SetVerticalPosition(1);
    _showsWorn = false;
}

void AvatarEditorMediator::RenderOptions(const std::string& alias, const std::vector<AvatarOptionInfo>& options,
                                         const std::string& selectedOptionId) {
    Resize(_optionViews, options.size(), _optionTemplate, _optionRoot);
    for (size_t i = 0; i < _optionViews.size(); ++i) {
        AvatarOptionButtonView& view = *_optionViews[i];
        // An option may belong to another alias than the open category: under Accessories, one
        // marked Accessory_1 reports Accessory_1, and one with a blank alias reports Accessories.
        const std::string category(Trim(IsBlank(options[i].Alias) ? alias : options[i].Alias));
        const std::string id(Trim(options[i].OptionId));
        view.GetNode().SetName("Option_" + std::to_string(i));
        view.Init(options[i], [this, category, id] { OptionClicked.Raise(category, id); });
        const bool isWorn = id == Trim(selectedOptionId);
        view.SetSelected(isWorn);
        // Scrolls only in the first render after a category opens. Later ones leave the list where
        // the player has moved it.
        if (isWorn && _optionList && !_showsWorn) _optionList->Reveal(*Rectangle::Of(view.GetNode()));
    }
    _showsWorn = true;
}

// Drawing a head of curls at full size takes several frames, so it is done while the player is still looking.
void AvatarEditorMediator::PrepareOptionsInView() {
    if (!_layeredPreviewView || !_optionList || Time::Now() < _selectedAt + kTilesFirst) return;
    const Rect window = _optionList->Viewport()->WorldRect();
    int waiting = 0;
    for (const auto& view : _optionViews) {
        const Rect tile = Rectangle::Of(view->GetNode())->WorldRect();
        // Skips tiles wholly above or below the window; one that only touches its edge still
        // counts.
        if (tile.y > window.Max().y || tile.Max().y < window.y) continue;
        if (!_layeredPreviewView->Prepare(view->PreviewLayers, Canvas::PixelsPerUnit())) ++waiting;
        // Only tiles that are not ready count. With the first ready and the next two pending, the
        // fourth is not asked for until one of those two is done.
        if (waiting == kPreparedAtOnce) return;
    }
}

void AvatarEditorMediator::RenderHairColors(const std::vector<AvatarColorOptionInfo>& colors, int selectedIndex) {
    Resize(_hairColorViews, colors.size(), _hairColorTemplate, _hairColorListRoot);
    const auto count = static_cast<int>(_hairColorViews.size());
    if (_hairColorRoot) _hairColorRoot->SetActive(count > 0);
    for (int i = 0; i < count; ++i) {
        AvatarHairColorButtonView& view = *_hairColorViews[static_cast<size_t>(i)];
        view.GetNode().SetName("Swatch_" + std::to_string(i));
        view.Init(colors[static_cast<size_t>(i)].Color, [this, i] { HairColorClicked.Raise(i); });
        // The count is at least 1 inside the loop, so the range is valid. With five colours, an
        // index of -1 marks the first and 7 marks the last.
        view.SetSelected(i == std::clamp(selectedIndex, 0, count - 1));
    }
}

void AvatarEditorMediator::SetLayeredPreview(const std::vector<AvatarLayerSprite>& sprites) {
    if (_layeredPreviewView) _layeredPreviewView->ApplySprites(sprites);
}

}  // namespace quenrel
