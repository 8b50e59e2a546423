#pragma once

#include "Game/Achievement/Player/IProfileService.h"

namespace quenrel {

// Names like "SunnyOtter42", which tell nothing about a child.
class NicknameService : public INicknameService {
public:
    std::string GeneratePlayerNickname() override;
    std::string GenerateOpponentNickname() override { return GeneratePlayerNickname(); }
};

}  // namespace quenrel
