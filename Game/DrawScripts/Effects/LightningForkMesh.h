// The stroke is a bolt of lightning: drawn from start to end with forks growing off it, faded out, and struck anew in
// another shape, for ever. The drawn path itself is kept for whoever saves the stroke.
#pragma once

#include <vector>

#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class LineMeshRenderer;

class LightningForkMesh : public Component {
public:
    const std::vector<Vec3>& GetOriginalPoints() const { return _path; }
    void StrikeAtOnce();  // a whole bolt now, for a picture

    void OnCreated() override;
    void OnDisabled() override { StopAllRoutines(); }

private:
    struct Branch {
        Ref<LineMeshRenderer> line;
        std::vector<Vec3> points;
        float length = 0;
        float spawnDistance = 0;  // of the trunk, when this one starts to grow
        float drawn = -1;         // negative: not started
    };

    Routine Strike();
    void BuildBolt();
    void AddForks(size_t parent, int depth, float displacement);
    bool Grow(float way);
    void Show(Branch& branch);
    void SetAlpha(float alpha);
    void HideAll();
    LineMeshRenderer& TakeForkRenderer();

    Ref<LineMeshRenderer> _root;
    std::string_view _tint;
    Color _tintColor;
    std::vector<Vec3> _path;
    std::vector<Branch> _branches;                      // the trunk first
    std::vector<Ref<LineMeshRenderer>> _forkRenderers;  // reused from bolt to bolt
    size_t _forksInUse = 0;
    std::vector<Vec3> _shown;
};

}  // namespace quenrel
