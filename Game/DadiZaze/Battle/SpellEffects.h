// The three ways in which a judged stroke leaves the sheet. Each ends by destroying it.
#pragma once

#include "Engine/Base/Math.h"

namespace quenrel {

class Node;

void FlyInto(Node& stroke, Vec3 worldPosition);  // shrinking on its way
void Dissolve(Node& meshStroke);
void FlashAndDissolve(Node& meshStroke);  // turns red first

}  // namespace quenrel
