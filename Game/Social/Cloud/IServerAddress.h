#pragma once

#include <string>

#include "Engine/Async/Task.h"

namespace quenrel {

// Which server the game plays on.
class IServerAddress {
public:
    virtual ~IServerAddress() = default;
    virtual std::string Public() const = 0;  // empty for the game's own server
    // Where it answers now, without a last slash. Throws NetworkError.
    virtual Task<std::string> FindAsync() = 0;
};

// The one that the settings name. Where they name none, it is whichever the network leads to: that of a test.
class FixedServerAddress : public IServerAddress {
public:
    explicit FixedServerAddress(std::string url) : _url(std::move(url)) {}
    std::string Public() const override { return _url; }
    Task<std::string> FindAsync() override { return FromResult(_url.empty() ? "http://own.invalid" : _url); }

private:
    std::string _url;
};

}  // namespace quenrel
