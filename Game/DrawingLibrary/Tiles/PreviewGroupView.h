#pragma once

#include <optional>

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"

namespace quenrel {

// A tile of the main menu: a group of drawings, or one of the two games with others. Grids bind it again and again.
class PreviewGroupView : public Component {
public:
    Event<const std::string&> GroupClick;  // with the group's id; the two games are "art_battle" and "dadi_zaze"

    void Construct(const std::string& groupId, const std::string& groupName, std::shared_ptr<Sprite> icon,
                   bool isInDevelopment, bool neon, bool showCloudIcon, ILocalizedTextApplier* textApplier,
                   ILocalizationService* localizationService);
    void BindVirtualizedGroup(const PreviewGroupConfig* group, std::shared_ptr<Sprite> icon, bool showCloudIcon,
                              ILocalizedTextApplier* textApplier, ILocalizationService* localizationService);
    void BindVirtualizedSpecial(const std::string& groupId = {}, const std::string& title = {},
                                std::shared_ptr<Sprite> icon = nullptr, ILocalizedTextApplier* textApplier = nullptr);
    void UnbindVirtualized();

    void SetIcon(std::shared_ptr<Sprite> icon);
    void SetCloudIconVisible(bool visible);
    void SetColor(const std::string& hexColor);
    void SetVirtualizedSize(float width, float height);
    void SetPlace(int place);  // in the list: neighbours have pictures on paper of different colours

    void OnCreated() override;

    FIELDS(_button, _icon, _text, _soonText, _frontStiker, _cloudIcon, _window, _windowPaints)

private:
    struct BaseLook {
        Color text;
        bool bold = false;
        Color sticker, window;
        float crescent = 0;
    };
    void Show(const std::string& groupId, const std::string& title, std::shared_ptr<Sprite> icon, bool isInDevelopment,
              bool neon, bool showCloudIcon);
    std::string LocalizedName(const std::string& groupId, const std::string& fallbackName) const;
    void ApplyBaseLook();
    void ApplyDevelopmentLook();
    void ApplyNeonLook();

    Ref<Button> _button;
    Ref<Image> _icon;
    Ref<Label> _text;
    Ref<Node> _soonText;
    Ref<Card> _frontStiker;
    Ref<Node> _cloudIcon;
    Ref<Card> _window;  // behind the picture
    std::vector<Color> _windowPaints;

    std::string _groupId;
    ILocalizedTextApplier* _txt = nullptr;
    ILocalizationService* _localizationService = nullptr;
    std::optional<BaseLook> _baseLook;  // as the template has it
};

}  // namespace quenrel
