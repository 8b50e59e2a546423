/*
 * Ties the group state to its payload, a PreviewGroupConfig pointer.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct PreviewGroupConfig;

class GroupPreviewState : public AbsentState<IPayloadedState<const PreviewGroupConfig*>> {};

}  // namespace quenrel
