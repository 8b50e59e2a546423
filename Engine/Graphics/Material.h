// How triangles are coloured: texture x vertex colour x tint, plus what glows.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Graphics/Texture.h"

namespace quenrel {

// What a material can do; each has its own properties. Edges are smooth with all of them, see Rim in Mesh.h.
//   Unlit   _MainTex, _Color
//   Ink     _BaseMap, _BaseColor; see-through ink that crosses itself stays even, without darker spots
//   Stamp   _BaseMap, _BaseColor, _TextureVisibility (0: plain colour)
//   Paint   _BaseMap, _BaseColor; stamps melt into one stroke, which then dries on paper: _GrainMap (how high the paper
//           is), _GrainSize (of that picture, in the mesh's units), _Tooth (0..1: light strokes leave the valleys
//           white), _Granulation (0..1: less paint stays on the hills), _Opacity, _Shore (paint that gathers at the
//           edge)
//   Neon    _BaseMap, _BaseColor, _EmissionColor (may exceed 1: it shines where the camera lets it glow)
//   Ants    _BaseColor, _DashLength, _Phase: dashes along uv.x, in its units, with white between them, so that they are
//           seen on any paint; they run when somebody moves the phase
enum class Shader { Unlit, Ink, Stamp, Paint, Neon, Ants };

class Material {
public:
    static std::shared_ptr<Material> Make(Shader shader, std::string name = "");
    // Resources/<key>.json, shared by all who ask for it; none, and a log line, when it is missing or damaged:
    // {"shader": "Ink", "textures": {"_BaseMap": key}, "colors": {"_BaseColor": {...}}, "floats": {...}, "tiling":
    // {...}}
    static std::shared_ptr<Material> Load(const std::string& key);
    std::shared_ptr<Material> Clone() const;  // its name ends with " (Instance)"

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    Shader GetShader() const { return _shader; }

    // Properties that the shader doesn't have read as none and are ignored when set.
    bool Has(std::string_view property) const { return Find(property) != nullptr; }
    std::optional<Color> GetColor(std::string_view property) const;
    void SetColor(std::string_view property, Color color);
    std::optional<float> GetFloat(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    std::shared_ptr<Texture> GetTexture(std::string_view property) const;
    void SetTexture(std::string_view property, std::shared_ptr<Texture> texture);
    Vec2 Tiling() const { return _tiling; }
    void SetTiling(Vec2 tiling);
    uint64_t Version() const;  // another number after each change, of its textures too

private:
    struct Value {
        enum class Kind { Color, Number, Texture } kind;
        std::string_view name;
        Color color;
        float number = 0;
        std::shared_ptr<quenrel::Texture> texture;
    };
    const Value* Find(std::string_view property) const;
    Value* Find(std::string_view property, Value::Kind kind);

    std::string _name;
    Shader _shader = Shader::Unlit;
    std::vector<Value> _values;
    Vec2 _tiling{1, 1};
    uint64_t _version = 1;
};

// Colours of one renderer over a shared material: read, change, write back, and others' values stay.
class PropertyBlock {
public:
    std::optional<Color> GetColor(std::string_view property) const;
    void SetColor(std::string_view property, Color color);
    bool operator==(const PropertyBlock&) const = default;

private:
    std::vector<std::pair<std::string, Color>> _colors;
};

}  // namespace quenrel
