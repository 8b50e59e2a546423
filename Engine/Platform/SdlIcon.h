#pragma once

struct SDL_Window;

namespace quenrel {

// Gives the window the resource "Icon". Without a sound one it keeps the desktop's own.
void SetWindowIcon(SDL_Window* window);

}  // namespace quenrel
