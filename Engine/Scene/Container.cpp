/*
 * Makes services on demand and ends them in reverse. Find adds a type to _made only after its
 * maker has returned, so whatever the maker asked for stands earlier in the list and outlives it.
 */
#include "Engine/Scene/Container.h"

#include <algorithm>

#include "Engine/Base/Log.h"

namespace quenrel {

Container::~Container() {
    while (!_made.empty()) {
        const std::type_index youngest = _made.back();
        _made.pop_back();
        _entries.at(youngest).object = nullptr;
    }
}

void Container::MakeAll() {
    for (const auto& [type, entry] : _entries) Find(type);
}

void* Container::Find(std::type_index type) {
    auto complain = [&](const std::string& problem) {
        throw std::logic_error(problem + (_beingMade.empty() ? "" : ", asked for by " + TypeName(_beingMade.back())));
    };
    const auto found = _entries.find(type);
    if (found == _entries.end()) complain("No service is registered for " + TypeName(type));
    Entry& entry = found->second;
    if (!entry.object) {
        if (std::find(_beingMade.begin(), _beingMade.end(), type) != _beingMade.end()) {
            complain(TypeName(type) + " needs itself to be made");
        }
        _beingMade.push_back(type);
        try {
            entry.object = entry.make(*this);
        } catch (...) {
            // Left in the list, the type would look like a cycle at the next request. The object
            // is still null, so that request tries again.
            _beingMade.pop_back();
            throw;
        }
        _beingMade.pop_back();
        _made.push_back(type);
    }
    return entry.object.get();
}

}  // namespace quenrel
