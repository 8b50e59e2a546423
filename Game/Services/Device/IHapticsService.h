/*
 * The haptics that game code asks for by meaning, leaving pulses and timing to the implementation.
 */
#pragma once

namespace quenrel {

enum class HapticType { Light, Medium, Heavy, Success, Warning, Error };

class IHapticsService {
public:
    virtual ~IHapticsService() = default;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual void Play(HapticType type) = 0;
    virtual void Vibrate() = 0;
};

}  // namespace quenrel
