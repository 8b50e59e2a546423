// Events: several handlers, called in the order they subscribed.
//
//   _router->PrimaryDown.Subscribe(this, &SimpleLineInput::BeginStroke);
//   _button->Clicked.Subscribe(this, [this] { Close(); });
//
// A subscription is known by its owner and its slot (the method, or a number for a lambda): subscribing again replaces
// it, so "remove, then add" and "add twice" both leave exactly one. Handlers may subscribe, unsubscribe and destroy
// anything while the event is raised, the event itself included: who joined meanwhile isn't called, who has gone is
// skipped. A handler that throws is logged, and the others still run.
#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "Engine/Base/Log.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    ~Event() { Clear(); }
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    template <class Owner, class Class>
    void Subscribe(Owner* owner, void (Class::*method)(Args...)) {
        Add(owner, SlotOf(method), [owner, method](Args... args) { (owner->*method)(args...); });
    }
    template <class Owner>
    void Subscribe(Owner* owner, Handler handler, int slot = 0) {
        Add(owner, SlotOf(slot), std::move(handler));
    }
    template <class Owner, class Class>
    void Unsubscribe(Owner* owner, void (Class::*method)(Args...)) {
        Remove([key = Key{owner, SlotOf(method)}](const Entry& entry) { return entry.key == key; });
    }
    template <class Owner>
    void Unsubscribe(Owner* owner, int slot = 0) {
        Remove([key = Key{owner, SlotOf(slot)}](const Entry& entry) { return entry.key == key; });
    }
    void UnsubscribeAll(const void* owner) {
        Remove([owner](const Entry& entry) { return entry.key.owner == owner; });
    }
    void Clear() {
        Remove([](const Entry&) { return true; });
    }
    bool HasSubscribers() const {
        return _entries && std::any_of(_entries->begin(), _entries->end(), [](const auto& e) { return !e->IsGone(); });
    }

    void Raise(Args... args) const {
        const std::shared_ptr<Entries> snapshot = _entries;
        if (!snapshot) return;
        for (const std::shared_ptr<Entry>& entry : *snapshot) {
            if (entry->IsGone()) continue;
            try {
                entry->handler(args...);
            } catch (...) {
                LogException("An event handler of " + TypeName(entry->ownerType) + " failed");
            }
        }
    }

private:
    struct Slot {
        unsigned char bytes[2 * sizeof(void*)] = {};
        bool operator==(const Slot& o) const { return std::memcmp(bytes, o.bytes, sizeof bytes) == 0; }
    };
    struct Key {
        const void* owner;
        Slot slot;
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key key;
        std::type_index ownerType;
        Handler handler;
        bool isObject;
        Ref<const Object> object;
        bool isRemoved = false;

        bool IsGone() const { return isRemoved || (isObject && !object); }
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    template <class T>
    static Slot SlotOf(T value) {
        static_assert(sizeof(T) <= sizeof(Slot));
        Slot slot;
        std::memcpy(slot.bytes, &value, sizeof value);
        return slot;
    }

    template <class Owner>
    void Add(Owner* owner, Slot slot, Handler handler) {
        Ref<const Object> object;
        constexpr bool kIsObject = std::is_base_of_v<Object, Owner>;
        if constexpr (kIsObject) object = owner;
        auto entry =
            std::make_shared<Entry>(Entry{{owner, slot}, typeid(Owner), std::move(handler), kIsObject, object});
        Remove([&](const Entry& other) { return other.key == entry->key; });
        Own().push_back(std::move(entry));
    }
    template <class Predicate>
    void Remove(Predicate isMeant) {
        if (!_entries) return;
        bool isAnyGone = false;
        for (const auto& entry : *_entries) {
            entry->isRemoved |= isMeant(*entry);
            isAnyGone |= entry->IsGone();
        }
        if (isAnyGone) std::erase_if(Own(), [](const auto& entry) { return entry->IsGone(); });
    }
    // The list to change: a copy of its own while someone is walking the present one.
    Entries& Own() {
        if (!_entries) {
            _entries = std::make_shared<Entries>();
        } else if (_entries.use_count() > 1) {
            _entries = std::make_shared<Entries>(*_entries);
        }
        return *_entries;
    }

    std::shared_ptr<Entries> _entries;  // none until someone subscribes
};

}  // namespace quenrel
