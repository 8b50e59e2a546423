#pragma once

#include "Engine/Base/Fields.h"

namespace quenrel {

// Belongs with the saved records; nothing reads or writes it so far.
struct ProgressData {
    int CharacterId = 0;
    FIELDS(CharacterId)
};

}  // namespace quenrel
