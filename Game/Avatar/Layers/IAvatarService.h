// The player's avatar, the draft of it that the editor changes, and the pictures of anybody's.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/Avatar/Layers/AvatarLayerSprite.h"

namespace quenrel {

struct AvatarEditableCategory {
    std::string Alias;  // the category's id
    std::string Title;
    std::shared_ptr<Sprite> Icon;
};

struct AvatarOptionInfo {
    std::string Alias;     // the category's id
    std::string OptionId;  // of an option or a group of them; empty for "none"
    std::string Title;
    std::shared_ptr<Sprite> Thumbnail;
    bool IsNone = false;
    std::vector<AvatarLayerSprite> PreviewLayers{};  // of a group, in the draft's colours
};

struct AvatarColorOptionInfo {
    std::string ColorId;
    quenrel::Color Color;
};

// Lists of sprites begin with the layer at the back. What the catalogue lacks gives nothing and changes nothing.
class IAvatarService {
public:
    virtual ~IAvatarService() = default;
    Event<> DraftChanged;
    Event<> AvatarChanged;  // a draft was saved

    // Loads the avatar, or makes one up for a new player. It never waits, and every other call does it too.
    virtual Task<> InitializeAsync(CancelToken ct) = 0;
    virtual AvatarConfig CurrentConfig() = 0;
    virtual bool CurrentAvatarUploadedToServer() = 0;
    virtual std::vector<AvatarLayerSprite> GetLayerSprites(const AvatarConfig& config) = 0;  // none for an empty one
    virtual std::vector<AvatarLayerSprite> GetCurrentLayerSprites() = 0;

    virtual void BeginEdit() = 0;
    virtual void DiscardEdit() = 0;
    // The avatar is stored before this first waits, for the upload; that one's failure is no error.
    virtual Task<> SaveDraftAsync(CancelToken ct) = 0;
    virtual Task<bool> TryUploadCurrentAvatarAsync(CancelToken ct) = 0;

    // Whatever changes the draft begins an edit if there is none. The setters say whether it has changed.
    virtual std::vector<AvatarEditableCategory> GetEditableCategories() = 0;
    virtual std::vector<AvatarOptionInfo> GetOptions(const std::string& categoryId) = 0;
    virtual std::string GetDraftSelectedOptionId(const std::string& categoryId) = 0;
    virtual bool SetDraftOption(const std::string& categoryId, const std::string& optionId) = 0;
    virtual std::vector<AvatarColorOptionInfo> GetColorOptionsForCategory(const std::string& categoryId) = 0;
    virtual int GetDraftColorVariantIndexForCategory(const std::string& categoryId) = 0;
    virtual bool SetDraftColorVariantForCategory(const std::string& categoryId, int variantIndex) = 0;
    virtual void RandomizeDraft() = 0;
    virtual std::vector<AvatarLayerSprite> GetDraftLayerSprites() = 0;

    // The two categories that have colours.
    static constexpr const char* HairStyleCategoryId = "HairStyle";
    static constexpr const char* ClothesCategoryId = "Clothes";
    std::vector<AvatarColorOptionInfo> GetHairColorOptions() { return GetColorOptionsForCategory(HairStyleCategoryId); }
    int GetDraftHairColorVariantIndex() { return GetDraftColorVariantIndexForCategory(HairStyleCategoryId); }
    bool SetDraftHairColorVariant(int index) { return SetDraftColorVariantForCategory(HairStyleCategoryId, index); }
};

}  // namespace quenrel
