#include "Game/Multiplayer/Ghosts/EmojiCatalog.h"

#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"

namespace quenrel {

EmojiCatalogFromSpawner::EmojiCatalogFromSpawner(EmojiRainSpawner* spawner) : _spawner(spawner) {}

int EmojiCatalogFromSpawner::Count() const { return _spawner ? _spawner->EmojiCount() : 0; }

}  // namespace quenrel
