#pragma once

namespace quenrel {

void AddToolsTypes();  // what the templates in Resources/Workshop may say besides the game's

}  // namespace quenrel
