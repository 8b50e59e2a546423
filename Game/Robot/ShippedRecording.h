#pragma once

#include <string>

#include "Engine/Data/Files.h"

namespace quenrel {

// Writes the one part of a picture that was uploaded to the server with this folder into `file`, with another player's
// name or none, and without what nobody would see. Throws RobotError when there is none, or more than one.
void KeepUploadedPart(const Path& serverFolder, const Path& file, const std::string& playerName);

}  // namespace quenrel
