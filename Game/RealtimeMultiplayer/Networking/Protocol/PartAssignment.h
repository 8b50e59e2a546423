#pragma once

namespace quenrel {

struct PublishedPartAssignment {
    bool RandomMode = false;
    int Version = 0;
};

struct AcceptedPartAssignment {
    int PartIndex = -1;  // -1 when the parts go by order, or the map has none for this player
    int Version = 0;
};

}  // namespace quenrel
