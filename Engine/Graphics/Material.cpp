/*
 * Keeps a material's properties as a short list that Make lays out by shader and that never grows
 * afterwards. Getters and setters search it by name, and setters pass over names or kinds that
 * don't fit. A real change raises the version, by which others can tell that the material is
 * different. PropertyBlock is looser: it takes any name and keeps no version.
 */
#include "Engine/Graphics/Material.h"

namespace quenrel {

// In here Color, Number and Texture mean the kinds, not the types. Values hold their names as
// views, so only literals may be given as names.
std::shared_ptr<Material> Material::Make(Shader shader, std::string name) {
    using enum Value::Kind;
    auto material = std::make_shared<Material>();
    material->_name = std::move(name);
    material->_shader = shader;
    auto& values = material->_values;
    if (shader == Shader::Unlit) {
        // Unlit has property names of its own, so it is done before the common ones are added.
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
        // At 0 these effects of the paper are off until somebody sets them.
        for (const char* name : {"_Tooth", "_Granulation", "_Shore"}) values.push_back({Number, name, {}, 0, nullptr});
    }
    if (shader == Shader::Neon) values.push_back({Color, "_EmissionColor", kClear, 0, nullptr});
    if (shader == Shader::Ants) {
        values.push_back({Number, "_DashLength", {}, 0.3f, nullptr});
        values.push_back({Number, "_Phase", {}, 0, nullptr});
    }
    return material;
}

// The clone has its own values and tiling but shares the textures. Cloning a clone adds the ending
// once more.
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

// A property of another kind counts as not found, which is how the setters come to ignore it.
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
    // The kind needs no check: values of other kinds hold a null texture from Make on, and
    // SetTexture doesn't touch them.
    return value ? value->texture : nullptr;
}

void Material::SetColor(std::string_view property, Color color) {
    Value* value = Find(property, Value::Kind::Color);
    // Setting the same value again keeps the version, so nobody takes it for a change.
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
    // Compares the pointers, not the pictures.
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

// New names go to the end, and comparing blocks minds the order: the same two colours added the
// other way round make an unequal block.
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
