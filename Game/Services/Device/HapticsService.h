/*
 * Haptics over a vibrator, with a switch and a single rest shared by all types in Play.
 */
#pragma once

#include "Game/Services/Device/IHapticsService.h"

namespace quenrel {

class IVibrator;

class HapticsService : public IHapticsService {
public:
    static constexpr double DefaultCooldown = 0.12;

    explicit HapticsService(IVibrator* vibrator) : _vibrator(vibrator) {}

    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool enabled) override { _enabled = enabled; }
    void Play(HapticType type) override;
    void Vibrate() override;

private:
    // Not owned, and used without a null check: it must be there and outlive this service.
    IVibrator* _vibrator;
    bool _enabled = true;
    // On the unscaled clock, so slowing or pausing game time does not stretch the rest.
    double _nextAllowedTime = 0;
};

}  // namespace quenrel
