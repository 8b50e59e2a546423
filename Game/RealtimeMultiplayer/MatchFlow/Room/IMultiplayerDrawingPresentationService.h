/*
 * Lets callers turn a drawing id into a title and a preview picture without knowing where either
 * comes from.
 */
#pragma once

#include <memory>
#include <string>

namespace quenrel {

class Sprite;

class IMultiplayerDrawingPresentationService {
public:
    virtual ~IMultiplayerDrawingPresentationService() = default;
    virtual std::string GetTitle(const std::string& drawingId) = 0;
    virtual std::shared_ptr<Sprite> GetPreviewSprite(const std::string& drawingId) = 0;
};

}  // namespace quenrel
