// The parts of the screen that have to be drawn anew.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// What is remembered of something drawn, to see later whether it is still the same.
struct Trace {
    uint64_t id;  // another one for each look
    Rect pixels;  // where it is
};

// A few rectangles of whole pixels that don't overlap much: what lies close together becomes one.
class Damage {
public:
    void Reset(int width, int height);
    void Add(const Rect& pixels);  // grown to whole pixels, cut to the screen
    void AddAll() { Add(_all); }
    // Where two lists, both back to front, don't draw the same.
    void AddDifferences(std::span<const Trace> before, std::span<const Trace> now);

    bool IsEmpty() const { return _parts.empty(); }
    std::span<const Rect> Parts() const { return _parts; }
    const Rect& All() const { return _all; }

private:
    Rect _all;
    std::vector<Rect> _parts;
};

Rect Whole(const Rect& r);  // grown to whole pixels
inline float Area(const Rect& r) { return r.width * r.height; }
inline Rect Grown(const Rect& r, float by) { return {r.x - by, r.y - by, r.width + 2 * by, r.height + 2 * by}; }

}  // namespace quenrel
