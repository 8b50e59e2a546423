// Where a stranger's record enters the game. Whatever comes out can be timed, drawn, animated and saved as it is.
#pragma once

#include <string>

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"

namespace quenrel {

struct MultiplayerDrawingConfig;

// The record is held against the part that it claims to be. Throws when the text is no record, or above 1 MiB, and when
// the picture has no such part. Strokes that no hand could have drawn are left out; accuracy, times, colours and the
// name are held to their ranges. The paper and how it comes alive are the picture's, whatever the file says. `Lines`
// may come out empty. Safe on any thread.
RemoteDrawingData ReadRemoteDrawing(const std::string& json, const MultiplayerDrawingConfig& picture, int part);

// JSON has no infinity but the likes of 1e999, and for one of those its reader refuses the whole text. Made merely
// absurd, such a number costs no more than its own stroke.
std::string WithFiniteNumbers(std::string_view json);

}  // namespace quenrel
