/*
 * Draws a run of neighbouring items into one surface and shows that surface in their place. Update
 * compares the look numbers of the items with the traces of the shown sheet; where they differ, it
 * prepares a second sheet as far as the frame's spare work goes, and that one takes over only once
 * it is whole. Afterwards Count says how many items the sheet stands for. Paint and PaintWithPaper
 * use the sheet's surface without checking that there is one, so they need a count above zero.
 */
#include "Engine/Graphics/Painting/KeptPicture.h"

namespace quenrel {

namespace {

// A picture made while the camera moves shows more than is seen, so that it lasts for a while.
constexpr float kMargin = 1.5f;
// A sheet made at 40 pixels to a unit serves a moving camera until the view asks for more than
// 100.
constexpr float kTooBlurred = 2.5f;
constexpr float kNewSurface = 2;  // to make room for a pixel takes as long as to draw so many

// The ink is multiplied by its alpha already: half-clear red, (0.5, 0, 0, 0.5), on white paper
// gives (1, 0.5, 0.5, 1).
constexpr const char* kOnPaper = R"(
in vec2 at;
uniform sampler2D picture;
uniform vec4 paper;
out vec4 result;
void main() {
    vec4 ink = texture(picture, at);
    result = ink + paper * (1.0 - ink.a);
}
)";

std::unique_ptr<Surface> Copy(const Surface& surface) {
    auto copy = std::make_unique<Surface>(surface.Width(), surface.Height(), surface.IsHalfFloat());
    Gpu::DrawInto(*copy);
    Gpu::Clear(kClear);
    Gpu::DrawPicture(surface.Texture(), {});
    return copy;
}

}  // namespace

bool KeptPicture::Update(const View& view, bool cameraRests, bool halfFloat, float& spareWork) {
    const auto fits = [&](const Sheet& sheet) {
        return sheet.surface && sheet.surface->IsHalfFloat() == halfFloat && sheet.view.width == view.width &&
               sheet.view.height == view.height && (sheet.view == view || Covers(sheet, view));
    };
    // A camera at rest accepts nothing but its very own view; a moving one puts up with a
    // stretched picture.
    const auto isSharp = [&](const Sheet& sheet) {
        const bool isBlurred = view.PixelsPerUnit() > kTooBlurred * sheet.view.PixelsPerUnit();
        return fits(sheet) && !sheet.surface->IsDoubtful() && (sheet.view == view || (!cameraRests && !isBlurred));
    };
    const bool isOld = !isSharp(_sheet);
    bool isNewView = false;
    // The counts have to agree too, as CountSame alone would overlook items that were added on
    // top.
    if (!isOld && _sheet.traces.size() == items.size() && CountSame(_sheet) == items.size()) {
        _next = {};
    } else if (spareWork > 0) {
        // A next sheet that still suits the view is carried on from the frame before.
        if (!isSharp(_next)) {
            isOld ? BeginAnew(cameraRests ? view : view.Widened(kMargin), halfFloat, spareWork)
                  : GoOnFromSheet(spareWork);
        }
        // The items may change while the next sheet is being prepared. Those that only came on top
        // don't count here; they wait for the round after.
        if (CountSame(_next) < _next.traces.size()) PlanToMend();
        isNewView = DrawNext(spareWork) && isOld;
    }
    // All or nothing: of a sheet with five traces, three of them still right, no part can be shown
    // alone, so the count is 0. It is 0 as well while GoOnFromSheet has taken the surface away.
    _count = fits(_sheet) && CountSame(_sheet) == _sheet.traces.size() ? _sheet.traces.size() : 0;
    return isNewView;
}

// Counts from the lowest up to the first difference: traces 7, 8, 9 against items 7, 8, 4 give 2.
size_t KeptPicture::CountSame(const Sheet& sheet) const {
    const auto isSame = [](const Trace& trace, const Item* item) { return trace.id == item->LookId(); };
    return static_cast<size_t>(std::ranges::mismatch(sheet.traces, items, isSame).in1 - sheet.traces.begin());
}

std::vector<Trace> KeptPicture::TracesIn(const View& view) const {
    std::vector<Trace> traces;
    for (const Item* item : items) traces.push_back({item->LookId(), view.ToPixels(item->World())});
    return traces;
}

void KeptPicture::BeginAnew(const View& view, bool halfFloat, float& spareWork) {
    _next = {std::make_unique<Surface>(view.width, view.height, halfFloat), view, TracesIn(view)};
    _strips = {{view.All()}, {}, 0};
    _firstLeft = 0;
    spareWork -= kNewSurface * Area(view.All());
}

// What has dried on top is drawn over the rest. While that takes several frames, the old picture is still needed.
void KeptPicture::GoOnFromSheet(float& spareWork) {
    const View view = _sheet.view;
    _strips = {};
    _firstLeft = _sheet.traces.size();
    // Something on the sheet itself is out of date. It keeps its old traces, from which
    // PlanToMend, called next by Update, finds the places.
    if (CountSame(_sheet) < _firstLeft) {
        _next = std::move(_sheet);
        return;
    }
    // There is at least one item beyond the sheet's traces here, or Update would have found
    // nothing to do; so the first one left exists.
    std::vector<Trace> traces = TracesIn(view);
    Rect box = traces[_firstLeft].pixels;
    for (const Trace& trace : std::span(traces).subspan(_firstLeft)) box = box.Union(trace.pixels);
    box = Whole(box).Intersection(view.All());
    _strips.left = {box};
    if (WorkOf(std::span(items).subspan(_firstLeft), view, box) <= spareWork) {
        _next = std::move(_sheet);
    } else {
        _next = {Copy(*_sheet.surface), view, {}};
        spareWork -= kNewSurface * Area(view.All());
    }
    _next.traces = std::move(traces);
}

// Something has gone, changed or come in between.
void KeptPicture::PlanToMend() {
    // What was still left to draw has to be added by hand: the traces say it is on the sheet, so
    // comparing them wouldn't find it.
    std::vector<Trace> traces = TracesIn(_next.view);
    Damage damage;
    damage.Reset(_next.view.width, _next.view.height);
    for (const Rect& part : _strips.left) damage.Add(part);
    damage.AddDifferences(_next.traces, traces);
    _strips = {{damage.Parts().begin(), damage.Parts().end()}, {}, 0};
    _firstLeft = 0;
    _next.traces = std::move(traces);
}

// True when it is whole, and has taken the old one's place.
bool KeptPicture::DrawNext(float& spareWork) {
    // Ends with the traces, not with the items, which may have grown since these were planned.
    const auto rest = std::span(items).subspan(_firstLeft, _next.traces.size() - _firstLeft);
    Gpu::DrawInto(*_next.surface);
    if (!DrawStrips(rest, _next.view, _strips, _firstLeft > 0, spareWork)) return false;
    _sheet = std::exchange(_next, {});
    return true;
}

Bounds KeptPicture::Content() const {
    Bounds content;
    for (const Item* item : items) content.Add(item->World());
    return content;
}

bool KeptPicture::Covers(const Sheet& sheet, const View& view) const {
    const Bounds content = Content();
    if (content.IsEmpty()) return true;
    // The square that the view shows, in the clip space of the sheet. Only content inside it
    // matters: if it reaches to 1.3 but the content ends at 0.9, the sheet is still enough.
    const Bounds seen = Bounds::Around({}, {2, 2, 0}).Transformed(sheet.view.toClip * view.toClip.Inverse());
    const Bounds there = content.Transformed(sheet.view.toClip);
    constexpr float kEdge = 1.001f;
    return std::max(seen.min.x, there.min.x) >= -kEdge && std::max(seen.min.y, there.min.y) >= -kEdge &&
           std::min(seen.max.x, there.max.x) <= kEdge && std::min(seen.max.y, there.max.y) <= kEdge;
}

void KeptPicture::Paint(const View& view, const Rect& part) const {
    const Rect seen = Whole(view.ToPixels(Content())).Intersection(part);  // there is nothing beside it
    if (!(seen.width > 0 && seen.height > 0)) return;
    Gpu::ClipTo(seen);
    // Another view takes the picture from the sheet's clip space back to the world and from there
    // to where it is seen now.
    Gpu::DrawPicture(_sheet.surface->Texture(),
                     _sheet.view == view ? Mat4{} : view.toClip * _sheet.view.toClip.Inverse());
    Gpu::ClipTo(part);
}

bool KeptPicture::PaintWithPaper(Color paper, const View& view, const Rect& part) const {
    // Each pixel of the part is written, so it pays only if the content fills nine tenths of it:
    // 9,000 pixels of 100 x 100.
    if (_sheet.view != view || Area(view.ToPixels(Content()).Intersection(part)) < 0.9f * Area(part)) return false;
    glUniform4f(glGetUniformLocation(Gpu::Use(kOnPaper), "paper"), paper.r * paper.a, paper.g * paper.a,
                paper.b * paper.a, paper.a);
    Gpu::SetMix(Mix::Replace);
    Gpu::DrawAll(_sheet.surface->Texture(), true);
    Gpu::SetMix(Mix::Over);
    return true;
}

}  // namespace quenrel
