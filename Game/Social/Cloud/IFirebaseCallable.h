#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

// The server has refused a call, or was not to be had ("Unavailable").
class FirebaseCallableException : public std::runtime_error {
public:
    FirebaseCallableException(std::string code, const std::string& message)
        : std::runtime_error(message), _code(std::move(code)) {}

    const std::string& Code() const { return _code; }
    // Is("NotFound") also holds for " not-found " and "NOT_FOUND".
    bool Is(std::string_view category) const;

private:
    std::string _code;
};

// Calls a function of the game's backend by name, with a map, and gives whatever it answers; see FirebaseValue.
// Who calls signs in first. A call that is cancelled on its way is still carried out.
class IFirebaseCallable {
public:
    virtual ~IFirebaseCallable() = default;
    virtual Task<nlohmann::json> CallAsync(std::string functionName, nlohmann::json payload, CancelToken ct) = 0;
};

}  // namespace quenrel
