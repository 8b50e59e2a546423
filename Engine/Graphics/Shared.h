// Things that are loaded once and shared by all who ask for them, for as long as anybody has one.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "Engine/Data/Resources.h"

namespace quenrel {

template <class T>
class SharedByKey {
public:
    // `load` may give none, which is remembered too: what is missing or broken is looked for, and logged, only once.
    template <class Load>
    std::shared_ptr<T> Get(const std::string& key, Load load) {
        if (_folder.native() != Resources::Folder().native()) {  // the keys mean other files now
            _folder = Resources::Folder();
            _things.clear();
        }
        const auto found = _things.find(key);
        if (found != _things.end()) {
            if (found->second.isMissing) return nullptr;
            if (std::shared_ptr<T> thing = found->second.thing.lock()) return thing;
        }
        std::shared_ptr<T> thing = load();
        _things[key] = {thing, thing == nullptr};
        return thing;
    }

private:
    struct Entry {
        std::weak_ptr<T> thing;
        bool isMissing = false;
    };
    Path _folder;
    std::unordered_map<std::string, Entry> _things;
};

}  // namespace quenrel
