#pragma once

namespace quenrel {

void AddServicesTypes();  // the components that templates may name

}  // namespace quenrel
