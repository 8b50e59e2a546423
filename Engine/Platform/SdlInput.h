// Turns SDL's events into what a frame sees of fingers, mouse and keys.
#pragma once

#include <SDL2/SDL_events.h>

#include <deque>
#include <functional>

#include "Engine/UI/Devices.h"

namespace quenrel {

// Everything that has happened by now. After SDL has waited, SDL_PollEvent would find nothing at first.
void TakeSdlEvents(const std::function<void(const SDL_Event&)>& take);

// A finger that goes down and comes up at once is seen down in one frame and up in the next, each time where it was.
// So an event that would cover another one up waits for the next frame, and everything after it too.
class SdlInput {
public:
    void Add(const SDL_Event& event);
    bool HasMore() const { return !_waiting.empty(); }
    // Once a frame. SDL counts the window in points, which may be larger than pixels.
    void Fill(Devices& devices, float pixelsPerPoint);

private:
    void Compose(std::string_view word);

    struct Waiting {
        SDL_Event event;
        double since;
        char latin;  // what the key of this text writes on a Latin keyboard; 0: nothing, or there was no key
    };
    std::deque<Waiting> _waiting;
    std::string _composed;     // what an input method has of a word that isn't done
    char _latin = 0;           // of the last key
    bool _isShortcut = false;  // the last key was pressed with Control
};

}  // namespace quenrel
