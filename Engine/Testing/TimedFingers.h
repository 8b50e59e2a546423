// Fingers as on a real screen: they report at their own pace, one after the other, and frames come when they come.
#pragma once

#include <functional>
#include <map>

#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Platform/SdlInput.h"

namespace quenrel {

struct TimedFingers {
    using Path = std::function<Vec2(double)>;  // pixels after so many seconds

    // In seconds, in turn: at 30, 60 and 144 a second, and as in a window whose frames are woken by input or held up.
    static const std::vector<std::vector<double>>& AllFrames() {
        static const std::vector<std::vector<double>> frames{
            {1.0 / 30}, {1.0 / 60}, {1.0 / 144}, {0.00004, 0.0166, 0.003, 0.00004, 0.041, 0.0167, 0.009}};
        return frames;
    }

    FrameLoop& loop;
    std::vector<double> frames;
    double reportsASecond = 120;

    // They touch the screen, go along their paths and lift.
    void Draw(double seconds, const std::vector<Path>& paths) const {
        std::multimap<double, SDL_Event> reports;  // by time
        for (size_t i = 0; i < paths.size(); ++i) {
            const double late = 0.4 * static_cast<double>(i) / reportsASecond;
            const auto add = [&](uint32_t what, double time) {
                const Vec2 place = paths[i](time), screen = Screen::Size();
                SDL_Event event{};
                event.tfinger.type = what;
                event.tfinger.fingerId = static_cast<SDL_FingerID>(i);
                event.tfinger.x = place.x / screen.x;
                event.tfinger.y = 1 - place.y / screen.y;
                reports.emplace(time + late, event);
            };
            add(SDL_FINGERDOWN, 0);
            for (int k = 1; k < seconds * reportsASecond; ++k) add(SDL_FINGERMOTION, k / reportsASecond);
            add(SDL_FINGERMOTION, seconds);
            add(SDL_FINGERUP, seconds);
        }

        SdlInput input;
        double now = 0;
        auto next = reports.begin();
        for (size_t frame = 0; next != reports.end() || input.HasMore() || !Devices::Current().touches.empty();
             ++frame) {
            const double length = frames[frame % frames.size()];
            now += length;
            for (; next != reports.end() && next->first <= now; ++next) input.Add(next->second);
            input.Fill(Devices::Current(), 1);
            loop.Step(length);
        }
    }
};

}  // namespace quenrel
