#include "Engine/Base/Ref.h"

#include <vector>

namespace quenrel {

namespace {

// The generation of each slot moves on when its object ends, which makes every older handle read as none.
struct Slots {
    std::vector<uint32_t> generations;
    std::vector<uint32_t> free;
};

Slots& AllSlots() {
    static Slots* slots = new Slots;  // outlives every static object
    return *slots;
}

int gNextInstanceId = 1;

}  // namespace

Object::Object() : _instanceId(gNextInstanceId++) {
    Slots& slots = AllSlots();
    if (slots.free.empty()) {
        _slot = static_cast<uint32_t>(slots.generations.size());
        slots.generations.push_back(1);
    } else {
        _slot = slots.free.back();
        slots.free.pop_back();
    }
    _generation = slots.generations[_slot];
}

Object::~Object() { EndOfLife(); }

void Object::EndOfLife() {
    Slots& slots = AllSlots();
    if (slots.generations[_slot] != _generation) return;
    ++slots.generations[_slot];
    slots.free.push_back(_slot);
}

bool IsAlive(uint32_t slot, uint32_t generation) { return AllSlots().generations[slot] == generation; }

}  // namespace quenrel
