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
    // What takes more work than a frame has to spare is drawn over several frames, while the old picture is seen.
    bool Update(const View& view, bool cameraRests, bool halfFloat, float& spareWork);
    void Paint(const View& view, const Rect& part) const;
    // The paper and the picture on it in one go, which saves clearing and mixing. False, and nothing, where it
    // wouldn't.
    bool PaintWithPaper(Color paper, const View& view, const Rect& part) const;

private:
    struct Sheet {
        std::unique_ptr<Surface> surface;
        View view;
        std::vector<Trace> traces;  // what is on it
    };

    Bounds Content() const;
    bool Covers(const View& view) const;
    void DrawAnew(Sheet& sheet, const Rect& part);
    bool DrawNext(const View& view, float& spareWork);

    Sheet _sheet;
    Sheet _next;      // that will take its place
    int _strips = 0;  // of it that are drawn, from below
};

}  // namespace quenrel
