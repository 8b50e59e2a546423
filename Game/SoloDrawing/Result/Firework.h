#pragma once

#include <vector>

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Rockets that rise from the place of the node above and burst into paint, over everything on the screen. Gone when
// the last spark is.
class Firework : public Graphic {
public:
    int rockets = 5;
    int sparks = 26;         // in each burst
    float interval = 0.45f;  // seconds from one rocket to the next
    float riseSeconds = 0.7f, burstSeconds = 1.4f;
    float reach = 190;  // of a burst, canvas units
    float sparkRadius = 11;
    std::vector<Color> paints;
    FIELDS(rockets, sparks, interval, riseSeconds, burstSeconds, reach, sparkRadius, paints)

    void OnStarted() override;
    void OnUpdate() override;

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;

private:
    struct Rocket {
        Vec2 burst;  // where
        float turn;  // of its sparks
        size_t paint;
    };
    void AddBurst(UiMesh& mesh, const Rocket& rocket, float share) const;

    std::vector<Rocket> _flight;
    Vec2 _ground;
    float _time = 0;
};

}  // namespace quenrel
