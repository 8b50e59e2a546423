#pragma once

namespace quenrel {

void AddDrawingLibraryTypes();

}  // namespace quenrel
