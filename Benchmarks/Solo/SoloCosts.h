#pragma once

#include "Engine/Base/Fields.h"

namespace quenrel {

struct SoloCosts {
    double startMilliseconds = 0;  // until the menu is painted
    double menuMebibytes = 0;      // at the peak, the own server's included
    double inkMilliseconds = 0;    // behind the finger
    FIELDS(startMilliseconds, menuMebibytes, inkMilliseconds)
};

}  // namespace quenrel
