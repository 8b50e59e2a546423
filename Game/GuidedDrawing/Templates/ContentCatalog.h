#pragma once

#include "Game/Infrastructure/Assets/IContentCatalog.h"

namespace quenrel {

// Every drawing that ships with the game, by the key of its file.
class ContentCatalog : public IContentCatalog {
public:
    Task<bool> HasEntryAsync(std::string address) override;
    Task<Ref<Node>> InstantiateAsync(std::string address) override;
    void Release(Node& instance) override { instance.Destroy(); }
};

}  // namespace quenrel
