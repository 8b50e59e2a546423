// Materials as people write them: Resources/Materials/*.json.
#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Material.h"
#include "Engine/Graphics/Shared.h"

namespace quenrel {

namespace {

// The maps are sorted, so properties are applied, and warnings logged, in the order of their
// names.
struct MaterialFile {
    Shader shader = Shader::Unlit;
    std::map<std::string, std::string> textures;
    std::map<std::string, Color> colors;
    std::map<std::string, float> floats;
    Vec2 tiling{1, 1};
    FIELDS(shader, textures, colors, floats, tiling)
};

// Throws JsonError for a damaged file, which Load catches. A property that doesn't fit the shader
// only costs a warning, and the rest still applies.
std::shared_ptr<Material> Read(const std::string& key, const std::string& json) {
    const MaterialFile file = FromJson<MaterialFile>(json);
    // "Materials/Wet/Blue" gives the name "Blue". Without a slash rfind gives npos, and adding 1
    // wraps to 0, so the whole key is the name.
    std::shared_ptr<Material> material = Material::Make(file.shader, key.substr(key.rfind('/') + 1));
    const auto check = [&](const std::string& property) {
        if (!material->Has(property)) LogWarning("The material '" + key + "' can't have a " + property);
    };
    for (const auto& [property, texture] : file.textures) {
        check(property);
        material->SetTexture(property, Texture::Load(texture));
        // Reads back what was set, so this also speaks up when the shader has no such property,
        // after the warning from check.
        if (!material->GetTexture(property)) LogWarning("The material '" + key + "' lacks its picture " + texture);
    }
    for (const auto& [property, color] : file.colors) {
        check(property);
        material->SetColor(property, color);
    }
    for (const auto& [property, number] : file.floats) {
        check(property);
        material->SetFloat(property, number);
    }
    material->SetTiling(file.tiling);
    return material;
}

}  // namespace

// All who ask for a key get the same object, so a change to it shows everywhere; Clone it first
// for a change of one's own.
std::shared_ptr<Material> Material::Load(const std::string& key) {
    static SharedByKey<Material> loaded;
    // Holding a pointer here keeps each loaded material alive until the program ends.
    static std::vector<std::shared_ptr<Material>> kept;  // they are few, and wanted again and again
    return loaded.Get(key, [&]() -> std::shared_ptr<Material> {
        const std::optional<std::string> json = Resources::ReadText(key, {".json"});
        if (!json) {
            LogError("Resources/" + key + ".json is missing");
            return nullptr;
        }
        try {
            // Read runs before the list grows, so a file that throws leaves nothing behind in it.
            return kept.emplace_back(Read(key, *json));
        } catch (const JsonError& error) {
            LogError("Resources/" + key + ".json: " + error.what());
            return nullptr;
        }
    });
}

}  // namespace quenrel
