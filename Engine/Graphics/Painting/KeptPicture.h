// What has dried, kept as a picture.
#pragma once

#include "Engine/Graphics/Painting/Item.h"

namespace quenrel {

class KeptPicture {
public:
    // Neighbours in the drawing order, back to front. Changed only by the painter, in every frame.
    std::vector<const Item*> items;

    // Brings the picture up to date: what dried on top is added, and where something has gone or come in between it is
    // mended. All of it is drawn anew only for another view: at once when the camera rests, and while it moves when
    // there is something to see beyond the picture, or it gets too blurred. True when it looks different then.
    bool Update(const View& view, bool cameraRests, bool halfFloat);
    void Paint(const View& view, const Rect& part) const;
    // The paper and the picture on it in one go, which saves clearing and mixing. False, and nothing, where it
    // wouldn't.
    bool PaintWithPaper(Color paper, const View& view, const Rect& part) const;

private:
    Bounds Content() const;
    bool Covers(const View& view) const;
    void DrawAnew(const Rect& part);

    std::unique_ptr<Surface> _surface;
    View _view;
    std::vector<Trace> _traces;  // what is on it
};

}  // namespace quenrel
