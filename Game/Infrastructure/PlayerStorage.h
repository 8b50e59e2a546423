#pragma once

#include "Game/DrawingLibrary/IDrawingSaveService.h"
#include "Game/Infrastructure/IPathProvider.h"
#include "Game/SoloDrawing/IImageGenerator.h"

namespace quenrel {

// The start opens the player's folder only once the first screen has settled. Whoever reads the sketchbook, saves or
// shares calls this first: a quick player must not find it empty, nor lose a drawing.
class PlayerStorage {
public:
    PlayerStorage(IPathProvider* paths, IImageGenerator* images, IDrawingSaveService* drawings)
        : _paths(paths), _images(images), _drawings(drawings) {}

    void EnsureReady() {
        if (_isReady) return;
        _paths->Initialize();
        _images->Initialize(_paths);
        _drawings->Initialize();
        _isReady = true;
    }

private:
    IPathProvider* _paths;
    IImageGenerator* _images;
    IDrawingSaveService* _drawings;
    bool _isReady = false;
};

}  // namespace quenrel
