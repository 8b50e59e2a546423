#pragma once

namespace quenrel {

void AddSocialTypes();  // the components that templates may name

}  // namespace quenrel
