#include "Engine/Services/Vibrator.h"

#include <SDL2/SDL.h>

#include "Engine/Async/Task.h"

namespace quenrel {

namespace {

class SdlRumble : public IVibrator {
public:
    ~SdlRumble() override {
        Forget();
        if (_isStarted) SDL_QuitSubSystem(SDL_INIT_HAPTIC);
    }

    bool Play(std::vector<Pulse> pulses) override {
        if (!Ensure()) return false;
        RunSafe(Rumble(std::move(pulses)), "Rumbling");
        return _device != nullptr;
    }
    void PlayDefault() override { Play({{200, 160}}); }

private:
    bool Ensure() {
        if (!_isStarted) _isStarted = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0;
        for (int i = 0; _isStarted && !_device && i < SDL_NumHaptics(); ++i) {
            _device = SDL_HapticOpen(i);
            if (_device && SDL_HapticRumbleInit(_device) != 0) Forget();
        }
        return _device != nullptr;
    }
    void Forget() {
        if (_device) SDL_HapticClose(std::exchange(_device, nullptr));
    }

    Task<> Rumble(std::vector<Pulse> pulses) {
        for (const Pulse pulse : pulses) {
            if (!_device) co_return;
            if (pulse.milliseconds <= 0) continue;
            const float strength = static_cast<float>(pulse.amplitude) / 255;
            if (strength > 0 && SDL_HapticRumblePlay(_device, strength, static_cast<Uint32>(pulse.milliseconds)) != 0) {
                Forget();  // it was unplugged
            }
            co_await RealSeconds{static_cast<float>(pulse.milliseconds) / 1000};
        }
    }

    bool _isStarted = false;
    SDL_Haptic* _device = nullptr;
};

}  // namespace

std::unique_ptr<IVibrator> OpenRumble() { return std::make_unique<SdlRumble>(); }

}  // namespace quenrel
