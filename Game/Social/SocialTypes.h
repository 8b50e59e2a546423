#pragma once

namespace quenrel {

void AddSocialTypes();

}  // namespace quenrel
