/*
 * Turns a pack's status into its name, as a string literal that the caller needn't free.
 */
#include "Engine/Services/AssetPackStore.h"

namespace quenrel {

const char* NameOf(AssetPackStatus status) {
    switch (status) {
        case AssetPackStatus::Unknown:
            return "Unknown";
        case AssetPackStatus::Pending:
            return "Pending";
        case AssetPackStatus::Downloading:
            return "Downloading";
        case AssetPackStatus::Transferring:
            return "Transferring";
        case AssetPackStatus::Completed:
            return "Completed";
        case AssetPackStatus::Failed:
            return "Failed";
        case AssetPackStatus::Canceled:
            return "Canceled";
        case AssetPackStatus::WaitingForWifi:
            return "WaitingForWifi";
        case AssetPackStatus::NotInstalled:
            return "NotInstalled";
        case AssetPackStatus::RequiresUserConfirmation:
            return "RequiresUserConfirmation";
    }
    // Reached only by a number outside the enumeration, such as one cast from an integer. Without
    // a default case, a compiler can warn when a new status has no name here.
    return "Other";
}

}  // namespace quenrel
