#include "Engine/Graphics/Material.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Shared.h"

namespace quenrel {

namespace {

// A material as its file says it.
struct MaterialFile {
    Shader shader = Shader::Unlit;
    std::map<std::string, std::string> textures;
    std::map<std::string, Color> colors;
    std::map<std::string, float> floats;
    Vec2 tiling{1, 1};
    FIELDS(shader, textures, colors, floats, tiling)
};

}  // namespace

std::shared_ptr<Material> Material::Make(Shader shader, std::string name) {
    using enum Value::Kind;
    auto material = std::make_shared<Material>();
    material->_name = std::move(name);
    material->_shader = shader;
    auto& values = material->_values;
    if (shader == Shader::Unlit) {
        values = {{Texture, "_MainTex", {}, 0, nullptr}, {Color, "_Color", kWhite, 0, nullptr}};
        return material;
    }
    if (shader != Shader::Ants) values.push_back({Texture, "_BaseMap", {}, 0, nullptr});
    values.push_back({Color, "_BaseColor", kWhite, 0, nullptr});
    if (shader == Shader::Stamp) values.push_back({Number, "_TextureVisibility", {}, 1, nullptr});
    if (shader == Shader::Paint) {
        values.push_back({Texture, "_GrainMap", {}, 0, nullptr});
        values.push_back({Number, "_GrainSize", {}, 1, nullptr});
        values.push_back({Number, "_Opacity", {}, 1, nullptr});
        for (const char* name : {"_Tooth", "_Granulation", "_Shore"}) values.push_back({Number, name, {}, 0, nullptr});
    }
    if (shader == Shader::Neon) values.push_back({Color, "_EmissionColor", kClear, 0, nullptr});
    if (shader == Shader::Ants) {
        values.push_back({Number, "_DashLength", {}, 0.3f, nullptr});
        values.push_back({Number, "_Phase", {}, 0, nullptr});
    }
    return material;
}

std::shared_ptr<Material> Material::Load(const std::string& key) {
    static SharedByKey<Material> loaded;
    static std::vector<std::shared_ptr<Material>> kept;  // they are few, and wanted again and again
    return loaded.Get(key, [&]() -> std::shared_ptr<Material> {
        const std::optional<std::string> text = Resources::ReadText(key, {".json"});
        if (!text) return nullptr;
        try {
            const auto file = FromJson<MaterialFile>(*text);
            std::shared_ptr<Material> material = Make(file.shader, key.substr(key.rfind('/') + 1));
            for (const auto& [name, texture] : file.textures) material->SetTexture(name, Texture::Load(texture));
            for (const auto& [name, color] : file.colors) material->SetColor(name, color);
            for (const auto& [name, number] : file.floats) material->SetFloat(name, number);
            material->SetTiling(file.tiling);
            kept.push_back(material);
            return material;
        } catch (const JsonError& error) {
            LogError("The material '" + key + "' is damaged: " + error.what());
            return nullptr;
        }
    });
}

std::shared_ptr<Material> Material::Clone() const {
    auto clone = std::make_shared<Material>(*this);
    clone->_name += " (Instance)";
    return clone;
}

const Material::Value* Material::Find(std::string_view property) const {
    for (const Value& value : _values) {
        if (value.name == property) return &value;
    }
    return nullptr;
}

Material::Value* Material::Find(std::string_view property, Value::Kind kind) {
    auto* value = const_cast<Value*>(Find(property));
    return value && value->kind == kind ? value : nullptr;
}

std::optional<Color> Material::GetColor(std::string_view property) const {
    const Value* value = Find(property);
    if (!value || value->kind != Value::Kind::Color) return std::nullopt;
    return value->color;
}

std::optional<float> Material::GetFloat(std::string_view property) const {
    const Value* value = Find(property);
    if (!value || value->kind != Value::Kind::Number) return std::nullopt;
    return value->number;
}

std::shared_ptr<Texture> Material::GetTexture(std::string_view property) const {
    const Value* value = Find(property);
    return value ? value->texture : nullptr;
}

void Material::SetColor(std::string_view property, Color color) {
    Value* value = Find(property, Value::Kind::Color);
    if (!value || value->color == color) return;
    value->color = color;
    ++_version;
}

void Material::SetFloat(std::string_view property, float number) {
    Value* value = Find(property, Value::Kind::Number);
    if (!value || value->number == number) return;
    value->number = number;
    ++_version;
}

void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> texture) {
    Value* value = Find(property, Value::Kind::Texture);
    if (!value || value->texture == texture) return;
    value->texture = std::move(texture);
    ++_version;
}

void Material::SetTiling(Vec2 tiling) {
    if (_tiling == tiling) return;
    _tiling = tiling;
    ++_version;
}

std::optional<Color> PropertyBlock::GetColor(std::string_view property) const {
    for (const auto& [name, color] : _colors) {
        if (name == property) return color;
    }
    return std::nullopt;
}

void PropertyBlock::SetColor(std::string_view property, Color color) {
    for (auto& [name, value] : _colors) {
        if (name == property) {
            value = color;
            return;
        }
    }
    _colors.emplace_back(property, color);
}

}  // namespace quenrel
