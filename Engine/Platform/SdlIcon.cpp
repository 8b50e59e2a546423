/*
 * Draws the SVG resource "Icon" at 128 x 128 and hands it to SDL as the window's icon. A missing
 * file is passed over, a damaged one logged.
 */
#include "Engine/Platform/SdlIcon.h"

#include <SDL2/SDL.h>

#include "Engine/Base/Log.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/SvgSprite.h"

namespace quenrel {

void SetWindowIcon(SDL_Window* window) {
    constexpr int kSide = 128;
    const std::optional<Path> file = Resources::Find("Icon", {".svg"});
    if (!file) return;
    try {
        Bitmap icon = RasteriseSvg(*file, kSide);
        // SDL expects colours that aren't multiplied by their alpha.
        icon.Unpremultiply();
        // Swaps row 0 with 127 and so on to 63 with 64.
        for (int y = 0; y < kSide / 2; ++y) {  // SDL counts rows from the top
            std::swap_ranges(&icon.At(0, y), &icon.At(0, y) + kSide, &icon.At(0, kSide - 1 - y));
        }
        SDL_Surface* surface =
            SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), kSide, kSide, 32, 4 * kSide, SDL_PIXELFORMAT_RGBA32);
        // SDL copies the picture, so surface and bitmap may go afterwards.
        SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    } catch (...) {
        LogException("The window's icon is damaged");
    }
}

}  // namespace quenrel
