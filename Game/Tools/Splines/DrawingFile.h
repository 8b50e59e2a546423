// A drawing's SVG file, open for the spline tools: its steps come out as containers in the world and go back in as
// paths. All else in the file stays. It needs a World. What is wrong is a DrawingError.
#pragma once

#include <pugixml.hpp>

#include "Engine/Base/Color.h"
#include "Engine/Data/Files.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"

namespace quenrel {

// Of a step that the file doesn't have yet.
struct StepLook {
    bool isMesh = false;
    std::string color = "#232B7A";
};

class DrawingFile {
public:
    DrawingFile();  // an empty page
    explicit DrawingFile(const Path& path);

    std::vector<std::string> StepIds() const;
    bool HasStep(const std::string& id) const { return Group(id); }
    // On a new node of that name, at the origin.
    SplineContainer& Step(const std::string& id) const;
    // The same curves, on a node that stands where the group's transform has moved it.
    SplineContainer& PlacedStep(const std::string& id) const;

    // The step gets these curves, as they lie in the world, and loses its transforms. A new one is drawn last.
    void Store(const std::string& id, const SplineContainer& container, const StepLook& look = {});
    // Nothing is written that the game wouldn't load.
    void Save(const Path& path) const;

private:
    pugi::xml_node Group(const std::string& id) const;
    pugi::xml_node AddGroup(const std::string& id, const StepLook& look);

    pugi::xml_document _document;
};

}  // namespace quenrel
