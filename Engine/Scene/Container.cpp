#include "Engine/Scene/Container.h"

#include <cxxabi.h>

#include <cstdlib>

namespace quenrel {

std::string detail::TypeName(std::type_index type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    std::string text = status == 0 ? name.get() : type.name();
    const std::string prefix = "quenrel::";
    return text.compare(0, prefix.size(), prefix) == 0 ? text.substr(prefix.size()) : text;
}

Container::~Container() {
    while (!_made.empty()) {
        const std::type_index youngest = _made.back();
        _made.pop_back();
        _entries.at(youngest).object = nullptr;
    }
}

void* Container::Find(std::type_index type) {
    const auto found = _entries.find(type);
    if (found == _entries.end()) throw std::logic_error("No service is registered for " + detail::TypeName(type));
    Entry& entry = found->second;
    if (!entry.object) {
        if (entry.isBeingMade) throw std::logic_error(detail::TypeName(type) + " needs itself to be made");
        entry.isBeingMade = true;
        try {
            entry.object = entry.make(*this);
        } catch (...) {
            entry.isBeingMade = false;
            throw;
        }
        entry.isBeingMade = false;
        _made.push_back(type);
    }
    return entry.object.get();
}

}  // namespace quenrel
