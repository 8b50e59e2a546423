#include "Engine/Graphics/Painting/KeptPicture.h"

namespace quenrel {

namespace {

// A picture made while the camera moves shows more than is seen, so that it lasts for a while.
constexpr float kMargin = 1.5f;
constexpr float kTooBlurred = 2.5f;
// The device begins with so many indices while we hand it the rest.
constexpr size_t kWorthBeginning = 60000;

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

float WorkOf(std::span<const Item* const> items, const View& view) {
    float work = 0;
    for (const Item* item : items) work += item->Work(view);
    return work;
}

}  // namespace

bool KeptPicture::Update(const View& view, bool cameraRests, bool halfFloat, float& spareWork) {
    const Rect all{0, 0, static_cast<float>(view.width), static_cast<float>(view.height)};
    const bool fits = _sheet.surface && _sheet.surface->Width() == view.width &&
                      _sheet.surface->Height() == view.height && _sheet.surface->IsHalfFloat() == halfFloat;
    const bool isOld = !fits || (_sheet.view != view && (cameraRests || !Covers(view)));
    const bool mayWait = isOld && fits && Covers(view) && (_next.surface || WorkOf(items, view) > spareWork);
    if (mayWait && DrawNext(view, spareWork)) return true;
    if (!mayWait) _next = {};
    if (isOld && !mayWait) {
        const bool isFirst = !_sheet.surface;  // all of it is on the screen already
        if (!fits) _sheet.surface = std::make_unique<Surface>(view.width, view.height, halfFloat);
        _sheet.view = cameraRests ? view : view.Widened(kMargin);
        _sheet.traces.clear();
        for (const Item* item : items) _sheet.traces.push_back({item->LookId(), _sheet.view.ToPixels(item->World())});
        Gpu::DrawInto(*_sheet.surface);
        DrawAnew(_sheet, all);
        return !isFirst;
    }

    size_t same = 0;
    while (same < items.size() && same < _sheet.traces.size() && items[same]->LookId() == _sheet.traces[same].id)
        ++same;
    if (same == items.size() && same == _sheet.traces.size()) return false;
    Gpu::DrawInto(*_sheet.surface);
    if (same == _sheet.traces.size()) {
        for (; same < items.size(); ++same) {
            const Trace trace{items[same]->LookId(), _sheet.view.ToPixels(items[same]->World())};
            items[same]->Draw(_sheet.view, all);
            _sheet.traces.push_back(trace);
        }
        return false;
    }
    thread_local std::vector<Trace> traces;
    thread_local Damage damage;
    traces.clear();
    for (const Item* item : items) traces.push_back({item->LookId(), _sheet.view.ToPixels(item->World())});
    damage.Reset(view.width, view.height);
    damage.AddDifferences(_sheet.traces, traces);
    _sheet.traces.swap(traces);
    for (const Rect& part : damage.Parts()) DrawAnew(_sheet, part);
    return false;
}

// Goes on with the next picture, strip by strip: a single stroke may take longer than a frame should. True when it is
// whole and has taken this one's place.
bool KeptPicture::DrawNext(const View& view, float& spareWork) {
    if (spareWork <= 0) return false;
    const auto isSame = [](const Trace& trace, const Item* item) { return trace.id == item->LookId(); };
    if (!_next.surface || _next.view != view || !std::ranges::equal(_next.traces, items, isSame)) {
        _next = {std::make_unique<Surface>(view.width, view.height, _sheet.surface->IsHalfFloat()), view, {}};
        for (const Item* item : items) _next.traces.push_back({item->LookId(), view.ToPixels(item->World())});
        _strips = 0;
    }
    constexpr int kStrips = 32;
    Gpu::DrawInto(*_next.surface);
    for (; spareWork > 0 && _strips < kStrips; ++_strips) {
        const auto bottom = static_cast<float>(view.height * _strips / kStrips);
        const auto top = static_cast<float>(view.height * (_strips + 1) / kStrips);
        const Rect strip{0, bottom, static_cast<float>(view.width), top - bottom};
        DrawAnew(_next, strip);
        for (size_t i = 0; i < items.size(); ++i) {
            const Rect& pixels = _next.traces[i].pixels;
            if (pixels.Overlaps(strip))
                spareWork -= items[i]->Work(view) * std::min(1.0f, strip.height / pixels.height);
        }
    }
    if (_strips < kStrips) return false;
    _sheet = std::exchange(_next, {});
    return true;
}

void KeptPicture::DrawAnew(Sheet& sheet, const Rect& part) {
    Gpu::ClipTo(part);
    Gpu::Clear(kClear);
    size_t waiting = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        if (!sheet.traces[i].pixels.Overlaps(part)) continue;
        items[i]->Draw(sheet.view, part);
        waiting += items[i]->IndexCount();
        if (waiting < kWorthBeginning) continue;
        Gpu::Begin();
        waiting = 0;
    }
}

Bounds KeptPicture::Content() const {
    Bounds content;
    for (const Item* item : items) content.Add(item->World());
    return content;
}

bool KeptPicture::Covers(const View& view) const {
    if (view.PixelsPerUnit() > kTooBlurred * _sheet.view.PixelsPerUnit()) return false;
    const Bounds content = Content();
    if (content.IsEmpty()) return true;
    const Bounds seen = Bounds::Around({}, {2, 2, 0}).Transformed(_sheet.view.toClip * view.toClip.Inverse());
    const Bounds there = content.Transformed(_sheet.view.toClip);
    constexpr float kEdge = 1.001f;
    return std::max(seen.min.x, there.min.x) >= -kEdge && std::max(seen.min.y, there.min.y) >= -kEdge &&
           std::min(seen.max.x, there.max.x) <= kEdge && std::min(seen.max.y, there.max.y) <= kEdge;
}

void KeptPicture::Paint(const View& view, const Rect& part) const {
    const Rect seen = Whole(view.ToPixels(Content())).Intersection(part);  // there is nothing beside it
    if (!(seen.width > 0 && seen.height > 0)) return;
    Gpu::ClipTo(seen);
    Gpu::DrawPicture(_sheet.surface->Texture(),
                     _sheet.view == view ? Mat4{} : view.toClip * _sheet.view.toClip.Inverse());
    Gpu::ClipTo(part);
}

bool KeptPicture::PaintWithPaper(Color paper, const View& view, const Rect& part) const {
    if (_sheet.view != view || Area(view.ToPixels(Content()).Intersection(part)) < 0.9f * Area(part)) return false;
    glUniform4f(glGetUniformLocation(Gpu::Use(kOnPaper), "paper"), paper.r * paper.a, paper.g * paper.a,
                paper.b * paper.a, paper.a);
    glDisable(GL_BLEND);
    Gpu::DrawAll(_sheet.surface->Texture(), true);
    glEnable(GL_BLEND);
    return true;
}

}  // namespace quenrel
