// Why a stroke was taken off the drawing. The numbers are stored in saved drawings.
#pragma once

namespace quenrel {

enum class DeletionReason { None = 0, Undo = 1, ModerationRejected = 2, AutoClearByError = 3 };

}  // namespace quenrel
