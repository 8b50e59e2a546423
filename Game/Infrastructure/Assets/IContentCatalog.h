#pragma once

#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// The drawings that there are on this device, by address. What is in their files becomes nodes here.
class IContentCatalog {
public:
    virtual ~IContentCatalog() = default;
    virtual Task<bool> HasEntryAsync(std::string address) = 0;
    virtual Task<Ref<Node>> InstantiateAsync(std::string address) = 0;  // none when it can't be made
    virtual void Release(Node& instance) = 0;
};

}  // namespace quenrel
