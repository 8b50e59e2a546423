#pragma once

#include "Engine/Base/Ref.h"

namespace quenrel {

class EmojiRainSpawner;

// Which emoji there are: the ids 0 to Count - 1.
class IEmojiCatalog {
public:
    virtual ~IEmojiCatalog() = default;
    virtual int Count() const = 0;
};

class EmojiCatalogFromSpawner : public IEmojiCatalog {
public:
    explicit EmojiCatalogFromSpawner(EmojiRainSpawner* spawner);
    int Count() const override;  // 0 once the spawner is gone

private:
    Ref<EmojiRainSpawner> _spawner;
};

}  // namespace quenrel
