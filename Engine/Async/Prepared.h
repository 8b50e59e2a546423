// Something that takes a while to make. A worker begins at once; whoever needs it first waits for it, or makes it if
// the worker hasn't come to it yet.
//
//   _shape = Prepared<Triangles>::Begin([outline] { return Tessellate(outline); });
//   ...
//   Show(_shape->Get());
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "Engine/Async/Workers.h"

namespace quenrel {

template <class T>
class Prepared {
public:
    // make() runs once, on any thread: it gets copies of what it needs, like all work off the main thread.
    static std::shared_ptr<Prepared> Begin(std::function<T()> make) {
        auto prepared = std::make_shared<Prepared>(std::move(make));
        (void)Background([prepared] { prepared->Get(); });
        return prepared;
    }
    explicit Prepared(std::function<T()> make) : _make(std::move(make)) {}

    bool IsReady() const { return _isReady; }
    const T& Get() {
        std::call_once(_once, [this] {
            _value.emplace(_make());
            _make = nullptr;
            _isReady = true;
        });
        return *_value;
    }

private:
    std::function<T()> _make;
    std::once_flag _once;
    std::optional<T> _value;
    std::atomic<bool> _isReady = false;
};

}  // namespace quenrel
