#pragma once

#include <optional>
#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

struct ApprovedPartJson {
    std::string PartPath;  // the object's name, percent-encoded: what a report names
    std::string Data;      // unchecked, for ReadRemoteDrawing
};

// The drawings that players left for others to play with. Nothing here throws: a failure is logged, and answered with
// false or none.
class IFirebaseMultiplayerService {
public:
    virtual ~IFirebaseMultiplayerService() = default;
    virtual bool IsFirebaseReady() const = 0;
    virtual Task<bool> UploadPlayerDrawing(std::string drawingId, int partIndex, std::string jsonData) = 0;
    // One of the part's approved records, picked at random.
    virtual Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string drawingId, int partIndex,
                                                                       CancelToken ct) = 0;
    virtual void Init() = 0;
    // Every match begins with this, perhaps before Init: ends with it, after 5 s, or when cancelled.
    // Gives IsFirebaseReady.
    virtual Task<bool> WaitUntilReady(CancelToken ct) = 0;
};

}  // namespace quenrel
