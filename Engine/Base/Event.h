// Events: several handlers, called in the order they subscribed.
//
//   _router->PrimaryDown.Subscribe(this, &MeshLineDrawer::OnPrimaryDown);
//   _button->Clicked.Subscribe(this, [this] { Close(); });
//
// A subscription is known by its owner and its slot (the method, or a number for a lambda): subscribing again replaces
// it, so "remove, then add" and "add twice" both leave exactly one. Handlers may subscribe, unsubscribe and destroy
// anything while the event is raised: who joined meanwhile isn't called, who has gone is skipped. A handler that
// throws is logged, and the others still run.
#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "Engine/Base/Log.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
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
        Remove(Key{owner, SlotOf(method)});
    }
    template <class Owner>
    void Unsubscribe(Owner* owner, int slot = 0) {
        Remove(Key{owner, SlotOf(slot)});
    }
    void UnsubscribeAll(const void* owner) {
        for (const auto& entry : *_entries) {
            if (entry->key.owner == owner) entry->live = false;
        }
        DropDead();
    }
    void Clear() {
        for (const auto& entry : *_entries) entry->live = false;
        _entries = std::make_shared<Entries>();
    }
    bool HasSubscribers() const { return !_entries->empty(); }

    void Raise(Args... args) const {
        if (_entries->empty()) return;
        const std::shared_ptr<Entries> snapshot = _entries;  // stays whole even if this event is destroyed meanwhile
        const size_t count = snapshot->size();
        for (size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Entry> entry = (*snapshot)[i];
            if (!entry->live || (entry->isObject && !entry->object)) continue;
            try {
                entry->handler(args...);
            } catch (...) {
                LogException("An event handler failed");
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
        Handler handler;
        bool isObject;
        Ref<const Object> object;
        bool live = true;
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
        auto entry = std::make_shared<Entry>(Key{owner, slot}, std::move(handler), false, nullptr);
        if constexpr (std::is_base_of_v<Object, Owner>) {
            entry->isObject = true;
            entry->object = Ref<const Object>(owner);
        }
        Remove(entry->key);
        Own().push_back(std::move(entry));
    }
    void Remove(const Key& key) {
        for (const auto& entry : *_entries) {
            if (entry->key == key) entry->live = false;
        }
        DropDead();
    }
    void DropDead() {
        for (const auto& entry : *_entries) {
            if (entry->live) continue;
            std::erase_if(Own(), [](const auto& e) { return !e->live; });
            return;
        }
    }
    // The list to change: a copy of its own while someone is walking the present one.
    Entries& Own() {
        if (_entries.use_count() > 1) _entries = std::make_shared<Entries>(*_entries);
        return *_entries;
    }

    std::shared_ptr<Entries> _entries = std::make_shared<Entries>();
};

}  // namespace quenrel
