// What templates can say about the UI: its components, and the attributes `rect` and `pivot` of nodes.
#pragma once

namespace quenrel {

void AddUiTypes();

}  // namespace quenrel
