// Vector pictures: workers rasterise them at the sizes at which they are shown.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/Graphics/Bitmap.h"
#include "Engine/Graphics/Sprite.h"

namespace quenrel {

// Broken files give none, with a log line.
std::shared_ptr<Sprite> LoadSvg(const std::string& key, const Path& file, float rim);

// The same drawing under a style sheet of its own. What is no SVG stays as it is.
std::shared_ptr<Sprite> Restyled(const std::shared_ptr<Sprite>& sprite, std::string styleSheet);

// A square picture at once, for who needs its pixels. Throws when the file is broken.
Bitmap RasteriseSvg(const Path& file, int side);

// Once a frame: begins with the pictures that were asked for, and lets go of those that nobody shows any more.
void TendSvgPictures();
// Lets go of all of them.
void DropSvgPictures();

}  // namespace quenrel
