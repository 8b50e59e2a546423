#pragma once

#include <optional>
#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

struct ApprovedPartJson {
    std::string PartPath;
    std::string Data;
};

// The drawings that players left for others to play with.
class IFirebaseMultiplayerService {
public:
    virtual ~IFirebaseMultiplayerService() = default;
    virtual bool IsFirebaseReady() const = 0;
    virtual Task<bool> UploadPlayerDrawing(std::string drawingId, int partIndex, std::string jsonData) = 0;
    virtual Task<std::optional<ApprovedPartJson>> LoadApprovedPartJson(std::string drawingId, int partIndex,
                                                                       CancelToken ct) = 0;
    virtual void Init() = 0;
};

}  // namespace quenrel
