/*
 * Keeps one integer preference per pack: 1 once the pack was seen complete, and no key at all
 * after it is marked unavailable. Both marking methods save at once. A blank name counts as not
 * available and is never written.
 */
#include "Game/DrawingLibrary/Packs/AssetPackLocalStatusCache.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

std::string KeyOf(const std::string& packName) { return "asset_pack.available." + packName; }

}  // namespace

bool AssetPackLocalStatusCache::IsAvailable(const std::string& packName) {
    return !IsBlank(packName) && Preferences::GetInt(KeyOf(packName)) == 1;
}

void AssetPackLocalStatusCache::MarkAvailable(const std::string& packName) {
    if (IsBlank(packName)) return;
    Preferences::SetInt(KeyOf(packName), 1);
    Preferences::Save();
}

void AssetPackLocalStatusCache::MarkUnavailable(const std::string& packName) {
    if (IsBlank(packName)) return;
    Preferences::Delete(KeyOf(packName));
    Preferences::Save();
}

}  // namespace quenrel
