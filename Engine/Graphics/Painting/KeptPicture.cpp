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

}  // namespace

bool KeptPicture::Update(const View& view, bool cameraRests, bool halfFloat) {
    const Rect all{0, 0, static_cast<float>(view.width), static_cast<float>(view.height)};
    const bool fits = _surface && _surface->Width() == view.width && _surface->Height() == view.height &&
                      _surface->IsHalfFloat() == halfFloat;
    if (!fits || (_view != view && (cameraRests || !Covers(view)))) {
        if (!fits) _surface = std::make_unique<Surface>(view.width, view.height, halfFloat);
        _view = cameraRests ? view : view.Widened(kMargin);
        _traces.clear();
        for (const Item* item : items) _traces.push_back({item->LookId(), _view.ToPixels(item->World())});
        Gpu::DrawInto(*_surface);
        DrawAnew(all);
        return true;
    }

    size_t same = 0;
    while (same < items.size() && same < _traces.size() && items[same]->LookId() == _traces[same].id) ++same;
    if (same == items.size() && same == _traces.size()) return false;
    Gpu::DrawInto(*_surface);
    if (same == _traces.size()) {
        for (; same < items.size(); ++same) {
            const Trace trace{items[same]->LookId(), _view.ToPixels(items[same]->World())};
            items[same]->Draw(_view, all);
            _traces.push_back(trace);
        }
        return false;
    }
    thread_local std::vector<Trace> traces;
    thread_local Damage damage;
    traces.clear();
    for (const Item* item : items) traces.push_back({item->LookId(), _view.ToPixels(item->World())});
    damage.Reset(view.width, view.height);
    damage.AddDifferences(_traces, traces);
    _traces.swap(traces);
    for (const Rect& part : damage.Parts()) DrawAnew(part);
    return false;
}

void KeptPicture::DrawAnew(const Rect& part) {
    Gpu::ClipTo(part);
    Gpu::Clear(kClear);
    size_t waiting = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        if (!_traces[i].pixels.Overlaps(part)) continue;
        items[i]->Draw(_view, part);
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
    if (view.PixelsPerUnit() > kTooBlurred * _view.PixelsPerUnit()) return false;
    const Bounds content = Content();
    if (content.IsEmpty()) return true;
    const Bounds seen = Bounds::Around({}, {2, 2, 0}).Transformed(_view.toClip * view.toClip.Inverse());
    const Bounds there = content.Transformed(_view.toClip);
    constexpr float kEdge = 1.001f;
    return std::max(seen.min.x, there.min.x) >= -kEdge && std::max(seen.min.y, there.min.y) >= -kEdge &&
           std::min(seen.max.x, there.max.x) <= kEdge && std::min(seen.max.y, there.max.y) <= kEdge;
}

void KeptPicture::Paint(const View& view, const Rect& part) const {
    const Rect seen = Whole(view.ToPixels(Content())).Intersection(part);  // there is nothing beside it
    if (!(seen.width > 0 && seen.height > 0)) return;
    Gpu::ClipTo(seen);
    Gpu::DrawPicture(_surface->Texture(), _view == view ? Mat4{} : view.toClip * _view.toClip.Inverse());
    Gpu::ClipTo(part);
}

bool KeptPicture::PaintWithPaper(Color paper, const View& view, const Rect& part) const {
    if (_view != view || Area(view.ToPixels(Content()).Intersection(part)) < 0.9f * Area(part)) return false;
    glUniform4f(glGetUniformLocation(Gpu::Use(kOnPaper), "paper"), paper.r * paper.a, paper.g * paper.a,
                paper.b * paper.a, paper.a);
    glDisable(GL_BLEND);
    Gpu::DrawAll(_surface->Texture(), true);
    glEnable(GL_BLEND);
    return true;
}

}  // namespace quenrel
