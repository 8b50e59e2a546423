// Handles to things that may be gone. A node or component can be destroyed at any time, by anyone, also from inside
// its own click handler; whoever keeps a Ref to it simply finds none from that moment on.
#pragma once

#include <compare>
#include <cstdint>
#include <stdexcept>
#include <type_traits>

namespace quenrel {

// Base of everything a Ref can point at. Objects are used on the main thread only; a Ref itself may travel anywhere.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Unique among living objects and never 0.
    int InstanceId() const { return _instanceId; }

protected:
    // From here on every Ref to this object reads as none, though its memory may live a little longer.
    void EndOfLife();

private:
    template <class T>
    friend class Ref;
    friend bool IsAlive(uint32_t slot, uint32_t generation);

    uint32_t _slot;
    uint32_t _generation;
    int _instanceId;
};

bool IsAlive(uint32_t slot, uint32_t generation);

// Thrown by using -> or * on a Ref that holds none. The event, flow or routine it happens in ends with one log line.
struct MissingObject : std::logic_error {
    MissingObject() : std::logic_error("used an object that is missing or destroyed") {}
};

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : _object(object) {
        if (object) {
            _slot = object->_slot;
            _generation = object->_generation;
        }
    }
    Ref(T& object) : Ref(&object) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(other.Get()) {}

    T* Get() const { return _object && IsAlive(_slot, _generation) ? _object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) throw MissingObject();
        return *object;
    }
    // Two Refs to destroyed objects are equal: both are none.
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    T* _object = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}  // namespace quenrel
