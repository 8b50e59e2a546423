/*
 * Ties the replay state to its payload, a shared FullDrawingData.
 */
#pragma once

#include <memory>

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct FullDrawingData;

class DrawingReplayState : public AbsentState<IPayloadedState<std::shared_ptr<FullDrawingData>>> {};

}  // namespace quenrel
