/*
 * Finds the sprite for an avatar id and picks random ids for new profiles. Ids with the prefix are
 * read from the player's avatar folder, others are brought to their present spelling and loaded as
 * pixel art. Results are cached by id, and the default sprite from the constructor stands in for
 * what can't be loaded. A random pick prefers a copy of a saved drawing, which is written to one
 * fixed file.
 */
#include "Game/Achievement/Player/AvatarProvider.h"

#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Graphics/Sprite.h"
#include "Game/DrawingLibrary/Catalogue/GuidedPreviewPathHelper.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"

namespace quenrel {

namespace {

const std::string kDefaultAvatarId = "PixelPenguin";
const std::string kCustomPrefix = "avatar:";
const std::string kProfileAvatarPng = "profile_avatar.png";
constexpr int kDrawingsForOwnAvatar = 5;
constexpr int kCopyAttempts = 10;

struct PixelAvatar {
    const char* id;
    const char* legacyId;  // what old profiles hold
};
constexpr PixelAvatar kPixelAvatars[] = {
    {"PixelAvocado", "pixel_avocado"},   {"PixelBear", "pixel_bear"},
    {"PixelCactus", "pixel_cactus"},     {"PixelCatInACup", "pixel_cat_in_a_cup"},
    {"PixelCrown", "pixel_crown"},       {"PixelDog", "pixel_dog"},
    {"PixelDragon", "pixel_dragon"},     {"PixelDuck", "pixel_duck"},
    {"PixelFlamingo", "pixel_flamingo"}, {"PixelFox", "pixel_fox"},
    {"PixelFrog", "pixel_frog"},         {"PixelHat", "pixel_hat"},
    {"PixelHeart", "pixel_heart"},       {"PixelPenguin", "pixel_penguin"},
    {"PixelPotion", "pixel_potion"},
};

std::string PixelArtPath(const std::string& id) { return GuidedPreviewPathHelper::GetSpritePath("PixelArt", id); }

// The name comes from a stored record: only its last part counts, so that it can't lead out of the folder.
Path AvatarFile(const std::string& name) { return Files::DataFolder() / "avatars" / Path(name).filename(); }

// Old ids are matched without regard to case: " Pixel_Fox " becomes "PixelFox". An id that isn't
// in the legacy column comes back trimmed but otherwise unchanged, and a blank one becomes the
// default.
std::string NormalizeId(const std::string& avatarId) {
    const std::string id(Trim(avatarId));
    if (id.empty()) return kDefaultAvatarId;
    const auto* legacy = std::ranges::find(kPixelAvatars, ToLowerInvariant(id), &PixelAvatar::legacyId);
    return legacy != std::end(kPixelAvatars) ? legacy->id : id;
}

std::shared_ptr<Sprite> LoadPixelArt(const std::string& id) {
    std::shared_ptr<Sprite> sprite = Sprite::Load(PixelArtPath(id));
    if (!sprite) LogWarning("[AvatarProvider] Avatar '" + id + "' not found, using default.");
    return sprite;
}

// Gives null for a missing file, a PNG that can't be decoded and an exception, so that the caller
// has a single case to handle.
std::shared_ptr<Sprite> LoadFromDisk(const Path& file) {
    try {
        const std::optional<std::string> bytes = Files::TryRead(file);
        if (!bytes) {
            LogWarning("[AvatarProvider] Avatar file missing: " + file.string());
        } else if (std::optional<Bitmap> bitmap = DecodePng(*bytes)) {
            return Sprite::From(Texture::From(std::move(*bitmap)));
        }
    } catch (const std::exception& error) {
        LogWarning(std::string("[AvatarProvider] Load avatar from disk failed: ") + error.what());
    }
    return nullptr;
}

}  // namespace

AvatarProvider::AvatarProvider(IDrawingSaveService* drawingSaveService)
    : _drawingSaveService(drawingSaveService), _defaultAvatar(Sprite::Load(PixelArtPath(kDefaultAvatarId))) {
    if (!_defaultAvatar) LogError("[AvatarProvider] Default avatar missing at " + PixelArtPath(kDefaultAvatarId));
}

std::shared_ptr<Sprite> AvatarProvider::GetAvatar(const std::string& avatarId) {
    const bool isCustom = avatarId.starts_with(kCustomPrefix);
    // A custom id skips the normalizing, because the rest of it is a file name.
    const std::string id = isCustom ? avatarId : NormalizeId(avatarId);
    // A reference into the map, so that the assignments below fill the cache.
    std::shared_ptr<Sprite>& sprite = _cache[id];
    if (!sprite) sprite = isCustom ? LoadFromDisk(AvatarFile(id.substr(kCustomPrefix.size()))) : LoadPixelArt(id);
    // The default is cached under the failed id too, so a missing picture isn't searched for and
    // logged at each call.
    if (!sprite) sprite = _defaultAvatar;
    return sprite;
}

std::string AvatarProvider::GetRandomAvatarId() {
    if (TryCopyPreviewToAvatar()) return kCustomPrefix + kProfileAvatarPng;
    // The upper bound of Range is exclusive, as the size itself would be past the end.
    return kPixelAvatars[Random::Range(0, static_cast<int>(std::size(kPixelAvatars)))].id;
}

// Copies a random saved preview over the avatar file. It gives false with fewer than five drawings
// or when no attempt succeeds, and the caller then takes pixel art.
bool AvatarProvider::TryCopyPreviewToAvatar() {
    const std::vector<DrawingMetadata> drawings = _drawingSaveService->GetSavedDrawings();
    const auto count = static_cast<int>(drawings.size());
    if (count < kDrawingsForOwnAvatar) return false;
    // Each attempt draws afresh and may hit the same drawing again. Five drawings give five
    // attempts, thirty give ten.
    for (int attempt = 0; attempt < std::min(count, kCopyAttempts); ++attempt) {
        // Only the last part of the stored name is used, so the source is always directly in the
        // data folder.
        const Path name = Path(drawings[static_cast<size_t>(Random::Range(0, count))].PreviewFileName).filename();
        if (name.empty() || !Files::Exists(Files::DataFolder() / name)) continue;
        try {
            Files::CopyOver(Files::DataFolder() / name, AvatarFile(kProfileAvatarPng));
            // The id stays the same while the file changes, so without this GetAvatar would go on
            // showing the old picture.
            _cache.erase(kCustomPrefix + kProfileAvatarPng);
            return true;
        } catch (const IoError& error) {
            LogWarning(std::string("[AvatarProvider] Copy preview to avatar failed: ") + error.what());
        }
    }
    return false;
}

}  // namespace quenrel
