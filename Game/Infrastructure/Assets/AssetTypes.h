// How each kind of asset is read. Records with FIELDS need nothing but to be asked for.
#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Sprite.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

// Only declared, so asking for a type with neither FIELDS nor a specialization doesn't compile.
// Read returns a shared_ptr<void> that IAssetProvider casts to Pointer's element type unchecked,
// so both have to mean the same type.
template <class T>
struct AssetType;

template <class T>
using AssetPtr = typename AssetType<T>::Pointer;

template <HasFields T>
struct AssetType<T> {
    using Pointer = std::shared_ptr<const T>;
    // A missing file gives null silently, while a broken one is logged with its path and also
    // gives null, so JsonError doesn't reach the caller.
    static std::shared_ptr<void> Read(const std::string& path) {
        const std::optional<std::string> json = Resources::ReadText(path, {".json"});
        if (!json) return nullptr;
        try {
            return std::make_shared<T>(FromJson<T>(*json));
        } catch (const JsonError& error) {
            LogError("Resources/" + path + ".json: " + error.what());
            return nullptr;
        }
    }
};

template <>
struct AssetType<std::string> {
    using Pointer = std::shared_ptr<const std::string>;
    static std::shared_ptr<void> Read(const std::string& path);
};
// Sprites and textures come as pointers to non-const, unlike records and text.
template <>
struct AssetType<Sprite> {
    using Pointer = std::shared_ptr<Sprite>;
    static std::shared_ptr<void> Read(const std::string& path);
};
template <>
struct AssetType<Texture> {
    using Pointer = std::shared_ptr<Texture>;
    static std::shared_ptr<void> Read(const std::string& path);
};
template <>
struct AssetType<Template> {
    using Pointer = TemplateRef;
    static std::shared_ptr<void> Read(const std::string& path);
};

}  // namespace quenrel
