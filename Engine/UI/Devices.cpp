/*
 * Holds the one shared Devices, made on the first call.
 */
#include "Engine/UI/Devices.h"

namespace quenrel {

Devices& Devices::Current() {
    static Devices devices;
    return devices;
}

}  // namespace quenrel
