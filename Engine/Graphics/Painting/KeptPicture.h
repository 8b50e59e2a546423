// What has dried, kept as a picture.
#pragma once

#include "Engine/Graphics/Painting/Strips.h"

namespace quenrel {

class KeptPicture {
public:
    // Neighbours in the drawing order, back to front. Changed only by the painter, in every frame.
    std::vector<const Item*> items;

    // Brings the picture up to date: what dried on top is added, and where something has gone or come in between it is
    // mended. All of it is drawn anew only for another view: when the camera rests, and while it moves when there is
    // something to see beyond the picture, or it gets too blurred. What takes more work than a frame has to spare is
    // prepared over several frames. True when it looks different then.
    bool Update(const View& view, bool cameraRests, bool halfFloat, float& spareWork);
    // So many of the items, from the lowest, are on it. The others have to be drawn themselves.
    size_t Count() const { return _count; }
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
    bool Covers(const Sheet& sheet, const View& view) const;
    size_t CountSame(const Sheet& sheet) const;
    std::vector<Trace> TracesIn(const View& view) const;
    void BeginAnew(const View& view, bool halfFloat, float& spareWork);
    void GoOnFromSheet(float& spareWork);
    void PlanToMend();
    bool DrawNext(float& spareWork);

    Sheet _sheet;
    size_t _count = 0;
    Sheet _next;            // will take its place
    Strips _strips;         // to be drawn on that
    size_t _firstLeft = 0;  // of its items; those below are on it already
};

}  // namespace quenrel
