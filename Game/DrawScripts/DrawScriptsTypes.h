#pragma once

namespace quenrel {

// The components of this folder that templates may name.
void AddDrawScriptsTypes();

}  // namespace quenrel
