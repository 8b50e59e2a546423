// Where a player can say what they think of the game.
#pragma once

#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Platform/System.h"

namespace quenrel {

// A task that fails has the name of the store's error as its text.
class IStoreReview {
public:
    virtual ~IStoreReview() = default;
    virtual bool IsAvailable() const = 0;
    virtual Task<std::string> RequestFlow() = 0;  // what LaunchFlow needs; empty when the store gave nothing
    virtual Task<> LaunchFlow(const std::string& reviewInfo) = 0;
};

// A page in the browser, if there is one to open.
class WebPageReview : public IStoreReview {
public:
    explicit WebPageReview(std::string page) : _page(std::move(page)) {}
    bool IsAvailable() const override { return !_page.empty(); }
    Task<std::string> RequestFlow() override { return FromResult(_page); }
    Task<> LaunchFlow(const std::string& page) override {
        OpenWebAddress(page);
        return CompletedTask();
    }

private:
    std::string _page;
};

}  // namespace quenrel
