/*
 * Lays text out with Pango, draws its letters into a texture and shows them as quads. Fill is the
 * way in: it has the picture drawn again when text, style, area or scale differ from last time,
 * and otherwise only takes the new colours. Draw sets the lines on pixels and Cut divides the
 * bitmap where colours change. All labels share a count of pixels and a list of those with a
 * texture, from which DropUnseen frees the ones out of sight. The last two methods turn byte
 * indices into caret positions and back, with a layout of their own.
 */
#include <pango/pango.h>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/UI/Passes/UiTree.h"
#include "Engine/UI/Text/TextPicture.h"

namespace quenrel {

namespace {

// The share of the spare width that lies to the left of a line. A mirrored layout swaps the sides:
// Left gives 0, or 1 when mirrored, and the middle stays 0.5.
float ShareOf(TextAlign align) {
    const float share = align == TextAlign::Left ? 0 : align == TextAlign::Right ? 1 : 0.5f;
    return Rectangle::IsMirrored() ? 1 - share : share;
}
float ShareOf(TextPlace place) { return place == TextPlace::Bottom ? 0 : place == TextPlace::Top ? 1 : 0.5f; }

// Texts that are out of sight keep their pictures until all together have grown too large.
constexpr size_t kMostPixels = 8 << 20;
// The sum of Pixels() over the labels in gWithPicture. Whoever replaces or drops a texture
// subtracts the old count before and adds the new one after, or the sum drifts.
size_t gPixels = 0;
std::vector<Label*> gWithPicture;

// Both edges are in layout units, counted from the beginning of the line.
struct Colored {
    float left, right;
    Color color;
};

// The parts of a line with a colour of their own, from left to right.
std::vector<Colored> ColorsOf(const RichText& text, PangoLayoutLine* line) {
    std::vector<Colored> colors;
    // Bytes of the whole text, the end not included. A span that wraps is cut to each line it
    // touches: bytes 5 to 20 on a line of 10 to 30 colour 10 to 20.
    const auto start = static_cast<size_t>(line->start_index), end = start + static_cast<size_t>(line->length);
    const auto xAt = [&](size_t index) {
        int x = 0;
        pango_layout_line_index_to_x(line, static_cast<int>(index), false, &x);
        return static_cast<float>(x) / PANGO_SCALE;
    };
    for (const RichText::Span& span : text.spans) {
        if (!span.color || span.start >= end || span.end <= start) continue;
        // In right-to-left text the later byte lies farther left, so the two edges may come the
        // wrong way round.
        const float a = xAt(std::max(span.start, start)), b = xAt(std::min(span.end, end));
        colors.push_back({std::min(a, b), std::max(a, b), *span.color});
    }
    // Spans come in the order of the text, which need not be the order on the line; Cut walks from
    // left to right and relies on this.
    std::sort(colors.begin(), colors.end(), [](const Colored& a, const Colored& b) { return a.left < b.left; });
    return colors;
}

}  // namespace

// The letters as they were last drawn. Another colour needs no new picture.
struct Label::Picture {
    // Everything that asks for new letters when it changes; colours are left out on purpose. The
    // text is only a view, so a Look that is kept must point at a string that lives as long.
    struct Look {
        std::string_view text;
        TextStyle style;
        bool markup;
        float rim;
        TextAlign align;
        TextPlace place;
        bool operator==(const Look&) const = default;
    };
    struct Part {
        Rect rect, uv;
        std::optional<Color> color;  // none: the label's own
        bool isRim = false;
    };

    // The view points into the label's own text and holds until that is next set. The smallest
    // size is capped, so that it does not exceed the size itself.
    static Look LookOf(const Label& label) {
        const TextStyle style{label.size,        std::min(label.size, label.smallest),
                              label.bold,        label.wraps,
                              label.rightToLeft, label.heading};
        return {label._text, style, label.markup, label.rim, label.align, label.place};
    }
    void Draw(const Look& look, const Rect& area, float scale);
    size_t Pixels() const {
        return texture ? static_cast<size_t>(texture->Width()) * static_cast<size_t>(texture->Height()) : 0;
    }
    void Cut(const TextLayout& layout, const std::vector<Vec2>& starts, const TextPicture& drawn, float scale);

    // What look.text points at, so that the label may change its text and still be compared with
    // the old one.
    std::string text;
    Look look{};
    Rect area;
    // Counts only while there is a texture: Draw leaves the old value here when the text is empty.
    Vec2 size;  // of the lines
    // Zero before the first drawing and after DropUnseen, which differs from any real scale and so
    // makes Fill draw.
    float scale = 0;
    Color color, rimColor;
    int64_t lastSeen = 0;
    std::shared_ptr<Texture> texture;
    std::vector<Part> parts;
};

Label::Label() : _picture(std::make_unique<Picture>()) { _color = kInk; }
// Both the list and the count outlive the label, and the list holds bare pointers. Only labels
// with a texture are in it.
Label::~Label() {
    gPixels -= _picture->Pixels();
    if (_picture->texture) std::erase(gWithPicture, this);
}

void Label::SetText(std::string_view text) {
    if (text == _text) return;
    _text = text;
    if (Rectangle* rectangle = Rectangle::Of(GetNode())) UiTree::ContentChanged(*rectangle);
}

// The smallest size is raised to the size, so that the answer is for letters that have not been
// shrunk. Margins come off before the layout and are added again after: with a margin of 10, a
// width of 200 leaves 180 for the text.
Vec2 Label::PreferredSize(float width) const {
    TextStyle style = Picture::LookOf(*this).style;
    style.smallest = style.size;
    const Vec2 text = TextLayout(RichText::Parse(_text, markup), style, {width - 2 * margin.x, kAnyWidth}).Size();
    return Vec2{std::ceil(text.x), text.y} + margin * 2;
}

Rect Label::LetterBox() const {
    const Rect area = TextArea();
    const Picture::Look look = Picture::LookOf(*this);
    // The size from the last drawing serves as long as it fits; otherwise the text is measured
    // again, which costs a layout.
    const bool isDrawn = _picture->texture && look == _picture->look && area == _picture->area;
    const Vec2 size =
        isDrawn ? _picture->size : TextLayout(RichText::Parse(_text, markup), look.style, area.Size()).Size();
    const Vec2 left = area.Size() - size;
    return {area.x + left.x * ShareOf(align), area.y + left.y * ShareOf(place), size.x, size.y};
}

// Asking also marks the label as seen, although the method is const. A label neither asked nor
// drawn anew in this frame or the last counts as out of sight. Area and scale are not compared
// here, but in Fill.
bool Label::LooksDifferent() const {
    _picture->lastSeen = Time::Frame();
    return Picture::LookOf(*this) != _picture->look || ColorNow() != _picture->color || rimColor != _picture->rimColor;
}

Rect Label::TextArea() const {
    const Rect area = Area();
    return Rect::Between(area.Min() + margin, area.Max() - margin);
}

// A disabled label changes its colour but keeps its own alpha, so that a fade goes on unbroken.
Color Label::ColorNow() const { return LooksDisabled() ? kDisabledText.WithAlpha(_color.a) : _color; }

void Label::Fill(UiMesh& mesh, float pixelsPerUnit) {
    Picture& picture = *_picture;
    const Picture::Look look = Picture::LookOf(*this);
    if (look != picture.look || TextArea() != picture.area || pixelsPerUnit != picture.scale) {
        // Out of the list and the count before Draw replaces the texture, and in again after it,
        // so that no label is listed twice and an empty text is not listed at all.
        if (picture.texture) std::erase(gWithPicture, this);
        gPixels -= picture.Pixels();
        picture.Draw(look, TextArea(), pixelsPerUnit);
        gPixels += picture.Pixels();
        if (picture.texture) gWithPicture.push_back(this);
        // Has to come before DropUnseen, which would otherwise throw away the picture just made.
        picture.lastSeen = Time::Frame();
        if (gPixels > kMostPixels) DropUnseen();
    }
    picture.color = ColorNow();
    picture.rimColor = rimColor;
    mesh.texture = picture.texture;
    // The rim fades ahead of the letters: it lies under them too, and would show through.
    const Color fadedRim = rimColor.WithAlpha(rimColor.a * picture.color.a * picture.color.a);
    // The rim is the first part, so the letters come over it. At half alpha the rim keeps a
    // quarter of its own.
    for (const Picture::Part& part : picture.parts) {
        mesh.AddQuad(part.rect, part.uv, part.isRim ? fadedRim : part.color.value_or(picture.color));
    }
}

// In frame 10, labels seen in 9 or 10 stay and one last seen in 8 goes. The sum may stay above the
// limit when all are in sight. The mesh goes too, as Fill gave it the same texture.
void Label::DropUnseen() {
    std::erase_if(gWithPicture, [](Label* label) {
        Picture& picture = *label->_picture;
        if (picture.lastSeen >= Time::Frame() - 1) return false;
        gPixels -= picture.Pixels();
        picture.texture = nullptr;
        picture.scale = 0;  // so that it is drawn again
        label->DropMesh();
        return true;
    });
}

void Label::Picture::Draw(const Look& newLook, const Rect& newArea, float newScale) {
    // The copy comes first, then the view is turned to it; newLook.text still points into the
    // label.
    text = newLook.text;
    look = newLook;
    look.text = text;
    area = newArea;
    scale = newScale;
    texture = nullptr;
    parts.clear();
    // Look, area and scale are noted by now, so an empty text is not tried again on every Fill.
    if (text.empty()) return;

    const TextLayout layout(RichText::Parse(text, look.markup), look.style, area.Size());
    size = layout.Size();
    // Lines begin and stand on whole pixels.
    const float bottom = area.y + (area.height - layout.Size().y) * ShareOf(look.place);
    // In pixels, not units: a left edge of 10.3 at scale 2 is 20.6 and becomes 21.
    std::vector<Vec2> starts;
    for (const TextLayout::Line& line : layout.Lines()) {
        const float left = area.x + (area.width - line.width) * ShareOf(look.align);
        starts.push_back({std::round(left * scale), std::round((bottom + line.baseline) * scale)});
    }
    TextPicture drawn = TextPicture::Draw(layout, starts, scale, look.rim);
    // Text without anything to draw leaves no texture and no parts.
    if (drawn.width == 0) return;
    Cut(layout, starts, drawn, scale);
    texture = Texture::From(std::move(drawn.bitmap));
}

// One part, or several where the colour changes.
void Label::Picture::Cut(const TextLayout& layout, const std::vector<Vec2>& starts, const TextPicture& drawn,
                         float scale) {
    const Rect all{static_cast<float>(drawn.left) / scale, static_cast<float>(drawn.bottom) / scale,
                   static_cast<float>(drawn.width) / scale, static_cast<float>(drawn.height) / scale};
    // With a rim the texture is twice as high: letters in the half from 0 to 0.5, the rim in the
    // other. Both halves cover the same place on the screen.
    const float layers = look.rim > 0 ? 2 : 1;
    if (look.rim > 0) parts.push_back({all, {0, 0.5f, 1, 0.5f}, std::nullopt, true});
    const auto add = [&](float left, float right, float bottom, float top, std::optional<Color> color) {
        // Whatever reaches beyond the bitmap is cut off, and gaps of no width vanish here. In a
        // picture 100 wide, a part from 25 to 75 gets u 0.25 and width 0.5.
        const Rect rect = all.Intersection(Rect::Between({left, bottom}, {right, top}));
        if (rect.width <= 0 || rect.height <= 0) return;
        const Rect uv{(rect.x - all.x) / all.width, (rect.y - all.y) / all.height / layers, rect.width / all.width,
                      rect.height / all.height / layers};
        parts.push_back({rect, uv, color});
    };

    const float left = all.x, right = all.x + all.width;
    float top = all.y + all.height;
    for (size_t i = 0; i < starts.size(); ++i) {
        const TextLayout::Line& line = layout.Lines()[i];
        // Each band ends where the next begins, and the last goes down to the bitmap's edge, so
        // that no row is lost or drawn twice.
        const float bottom = i + 1 == starts.size() ? all.y : starts[i].y / scale + line.bottom - line.baseline;
        float from = left;
        // Plain up to the colour, then the colour, then on from its end; what remains is plain
        // again.
        for (const Colored& colored : ColorsOf(layout.Text(), line.line)) {
            const float start = starts[i].x / scale + colored.left, end = starts[i].x / scale + colored.right;
            add(from, start, bottom, top, std::nullopt);
            add(start, end, bottom, top, colored.color);
            from = end;
        }
        add(from, right, bottom, top, std::nullopt);
        top = bottom;
    }
}

// --- fields that are typed into ------------------------------------------------------------------------------------

float Label::CaretAt(size_t index) const {
    // The index counts bytes and must lie at the beginning of a letter or at the end. Only the
    // first line is looked at, and the result counts from the label's left edge.
    const TextLayout layout(RichText::Parse(_text, markup), Picture::LookOf(*this).style, TextArea().Size());
    const TextLayout::Line& line = layout.Lines().front();
    // It stands behind the letter before it, which in Arabic is at its left.
    const char* text = _text.c_str();
    const char* letter = index > 0 ? g_utf8_prev_char(text + index) : text;
    int x = 0;
    // Behind "room" the index is 4: the letter begins at byte 3 and its far edge is asked for. At
    // index 0 it is the near edge of the first letter.
    pango_layout_line_index_to_x(line.line, static_cast<int>(letter - text), index > 0, &x);
    return margin.x + (TextArea().width - line.width) * ShareOf(align) + static_cast<float>(x) / PANGO_SCALE;
}

size_t Label::IndexAt(float x) const {
    const TextLayout layout(RichText::Parse(_text, markup), Picture::LookOf(*this).style, TextArea().Size());
    const TextLayout::Line& line = layout.Lines().front();
    const float inLine = x - margin.x - (TextArea().width - line.width) * ShareOf(align);
    int index = 0, behind = 0;
    pango_layout_line_x_to_index(line.line, static_cast<int>(inLine * PANGO_SCALE), &index, &behind);
    // Pango names the byte where the letter begins and how many characters to go past it. On the
    // far half of a leading "ž" that is 0 and 1, which gives byte 2, as the letter takes two
    // bytes.
    std::string_view rest = std::string_view(_text).substr(static_cast<size_t>(index));
    for (; behind > 0 && !rest.empty(); --behind) NextCodePoint(rest);
    return _text.size() - rest.size();
}

}  // namespace quenrel
