// What templates can say about pictures of the world.
#pragma once

namespace quenrel {

void AddGraphicsTypes();

}  // namespace quenrel
