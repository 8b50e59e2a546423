#include "Engine/Spline/Tessellator.h"

#include <GL/glu.h>

#include <algorithm>
#include <memory>

namespace quenrel {

namespace {

// Works without a picture or a context, on any thread. Vertices travel through it as their number plus one.
class GluTessellator {
public:
    explicit GluTessellator(Triangles& result) : _result(result) {
        Set(
            GLU_TESS_VERTEX_DATA, +[](void* vertex, void* self) {
                static_cast<GluTessellator*>(self)->_result.indices.push_back(ToIndex(vertex));
            });
        Set(
            GLU_TESS_EDGE_FLAG, +[](GLboolean) {});  // with this, it makes nothing but plain triangles
        Set(
            GLU_TESS_COMBINE_DATA, +[](double place[3], void**, float*, void** vertex, void* self) {
                *vertex = static_cast<GluTessellator*>(self)->AddCrossing(place);
            });
        Set(
            GLU_TESS_ERROR_DATA, +[](GLenum, void* self) { static_cast<GluTessellator*>(self)->_failed = true; });
        gluTessProperty(_glu.get(), GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_NONZERO);
        gluTessNormal(_glu.get(), 0, 0, 1);
    }

    bool Run() {
        const size_t count = _result.vertices.size();
        gluTessBeginPolygon(_glu.get(), this);
        gluTessBeginContour(_glu.get());
        for (size_t i = 0; i < count; ++i) {
            const Vec3 vertex = _result.vertices[i];
            double place[3] = {vertex.x, vertex.y, vertex.z};
            gluTessVertex(_glu.get(), place, ToPointer(i));
        }
        gluTessEndContour(_glu.get());
        gluTessEndPolygon(_glu.get());
        return !_failed;
    }

private:
    template <class Callback>
    void Set(GLenum which, Callback callback) {
        gluTessCallback(_glu.get(), which, reinterpret_cast<_GLUfuncptr>(callback));
    }
    static void* ToPointer(size_t index) { return reinterpret_cast<void*>(index + 1); }
    static uint32_t ToIndex(void* pointer) { return static_cast<uint32_t>(reinterpret_cast<size_t>(pointer) - 1); }
    void* AddCrossing(const double place[3]) {
        _result.vertices.emplace_back(static_cast<float>(place[0]), static_cast<float>(place[1]),
                                      static_cast<float>(place[2]));
        return ToPointer(_result.vertices.size() - 1);
    }

    Triangles& _result;
    std::unique_ptr<GLUtesselator, decltype(&gluDeleteTess)> _glu{gluNewTess(), &gluDeleteTess};
    bool _failed = false;
};

}  // namespace

Triangles Tessellate(std::span<const Vec3> outline) {
    Triangles result;
    if (!std::all_of(outline.begin(), outline.end(), [](Vec3 v) { return IsFinite(v); })) return result;
    result.vertices.assign(outline.begin(), outline.end());
    if (!GluTessellator(result).Run() || result.indices.empty()) return {};
    return result;
}

}  // namespace quenrel
