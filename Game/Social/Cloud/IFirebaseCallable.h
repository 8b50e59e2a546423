#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

// Calls a function of the game's backend by name, with a map, and gives whatever it answers.
class IFirebaseCallable {
public:
    virtual ~IFirebaseCallable() = default;
    virtual Task<nlohmann::json> CallAsync(std::string functionName, nlohmann::json payload, CancelToken ct) = 0;
};

}  // namespace quenrel
