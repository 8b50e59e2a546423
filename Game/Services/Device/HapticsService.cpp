/*
 * Turns a kind of haptic into pulses and plays them, with a rest between two so that quick calls
 * do not pile up. A vibrator that refuses the pulses gets its default vibration instead.
 */
#include "Game/Services/Device/HapticsService.h"

#include "Engine/Base/Time.h"
#include "Engine/Services/Vibrator.h"

namespace quenrel {

namespace {

std::vector<Pulse> PulsesOf(HapticType type) {
    switch (type) {
        case HapticType::Light:
            return {{18, 120}};
        case HapticType::Medium:
            return {{24, 180}};
        case HapticType::Heavy:
            return {{32, 255}};
        case HapticType::Success:
            return {{18, 140}, {40, 0}, {22, 200}};
        case HapticType::Warning:
            return {{28, 160}, {50, 0}, {28, 160}};
        case HapticType::Error:
            return {{20, 200}, {35, 0}, {20, 200}, {35, 0}, {28, 255}};
    }
    // Reached only by a value outside the enum, since each named type returns above.
    return {{20, 160}};
}

}  // namespace

void HapticsService::Play(HapticType type) {
    if (!_enabled || Time::UnscaledNow() < _nextAllowedTime) return;
    // The rest starts before the vibrator is asked, so a refused pattern counts too. A dropped
    // call does not lengthen it.
    _nextAllowedTime = Time::UnscaledNow() + DefaultCooldown;
    if (!_vibrator->Play(PulsesOf(type))) _vibrator->PlayDefault();
}

void HapticsService::Vibrate() {
    // Neither waits for the rest nor starts one.
    if (_enabled) _vibrator->PlayDefault();
}

}  // namespace quenrel
