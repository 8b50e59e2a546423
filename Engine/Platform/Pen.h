// The pen of a drawing tablet, which SDL doesn't know.
#pragma once

#include <memory>

#include "Engine/UI/Devices.h"

namespace quenrel {

class IPen {
public:
    virtual ~IPen() = default;
    // What it did since the last call; `height` is the window's, whose origin is at the bottom left here.
    virtual void Poll(PenState& pen, int height) = 0;
};

// On X11, through the XInput extension. None elsewhere, and then there is no pen.
std::unique_ptr<IPen> OpenX11Pen(const char* display, unsigned long window);

}  // namespace quenrel
