#include "Engine/UI/Text/TextLayout.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

constexpr float kPitch = 1.35f;     // from line to line, as a share of the size: Vietnamese needs room for its accents
constexpr float kBaseline = 0.36f;  // below the middle of the line
constexpr float kShrink = 0.94f;    // from one try to the next
constexpr float kNoLimit = std::numeric_limits<float>::infinity();

constexpr char kLatin[] = "Andika", kArabic[] = "Noto Sans Arabic";
constexpr std::string_view kLeftToRight = "\u202D";  // every letter that follows stays where it is
constexpr std::string_view kEllipsis = "…";

// Another font would be put in its place without a word, and every text would come out a little different.
void CheckFont(const char* family, const char* package) {
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(family));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* name = nullptr;
    if (!found || FcPatternGetString(found, FC_FAMILY, 0, &name) != FcResultMatch ||
        std::string_view(reinterpret_cast<const char*>(name)) != family) {
        LogError("The font " + std::string(family) + " is missing (package " + package + "); texts look wrong");
    }
    if (found) FcPatternDestroy(found);
    FcPatternDestroy(wanted);
}

// Pango and Cairo keep some 20 kB of every size that ever had letters, for good. So a text that shrinks doesn't fit to
// the last hair: it takes a whole size, and they see few.
float Shrunk(float wanted, float smallest) { return std::max(std::floor(wanted), smallest); }

PangoContext* Context() {
    static PangoContext* const context = [] {
        CheckFont(kLatin, "fonts-sil-andika");
        CheckFont(kArabic, "fonts-noto-core");
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_new());
        // Widths grow exactly with the size, so that a text breaks into the same lines on every screen.
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_context_set_round_glyph_positions(made, false);
        return made;
    }();
    return context;
}

float ToUnits(int pango) { return static_cast<float>(pango) / PANGO_SCALE; }

void Apply(PangoAttrList* list, const RichText::Span& span, PangoAttribute* attribute) {
    attribute->start_index = static_cast<guint>(span.start);
    attribute->end_index = static_cast<guint>(span.end);
    pango_attr_list_insert(list, attribute);
}

std::shared_ptr<PangoLayout> MakeLayout(const RichText& text, const TextStyle& style, float fontSize,
                                        float width = kNoLimit, bool breaksWords = false) {
    std::shared_ptr<PangoLayout> layout(pango_layout_new(Context()), g_object_unref);
    static PangoFontDescription* const font = pango_font_description_from_string("Andika,Noto Sans Arabic");
    pango_font_description_set_weight(font, style.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_absolute_size(font, fontSize * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font);
    pango_layout_set_auto_dir(layout.get(), false);
    pango_context_set_base_dir(Context(), style.rightToLeft ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR);
    pango_layout_set_text(layout.get(), text.text.data(), static_cast<int>(text.text.size()));
    if (std::isfinite(width)) {
        pango_layout_set_width(layout.get(), static_cast<int>(std::max(1.0f, width) * PANGO_SCALE));
        pango_layout_set_wrap(layout.get(), breaksWords ? PANGO_WRAP_WORD_CHAR : PANGO_WRAP_WORD);
    }
    if (text.spans.empty() && style.heading == 0) return layout;

    PangoAttrList* attributes = pango_attr_list_new();
    if (style.heading > 0) {
        const auto size = static_cast<int>(std::min(fontSize, style.heading) * PANGO_SCALE);
        const RichText::Span heading{0, std::min(text.text.find('\n'), text.text.size()), false, false, {}};
        Apply(attributes, heading, pango_attr_size_new_absolute(size));
    }
    for (const RichText::Span& span : text.spans) {
        if (span.bold) Apply(attributes, span, pango_attr_weight_new(PANGO_WEIGHT_BOLD));
        if (span.italic) Apply(attributes, span, pango_attr_style_new(PANGO_STYLE_ITALIC));
    }
    pango_layout_set_attributes(layout.get(), attributes);
    pango_attr_list_unref(attributes);
    return layout;
}

// Each line that may stay as a paragraph of its own, with all that is left in the last.
RichText Shortened(const RichText& text, PangoLayout* layout, int lines) {
    RichText result;
    for (int i = 0; i < lines; ++i) {
        const PangoLayoutLine* line = pango_layout_get_line_readonly(layout, i);
        const auto start = static_cast<size_t>(line->start_index);
        size_t end = i + 1 < lines ? start + static_cast<size_t>(line->length) : text.text.size();
        while (end > start && text.text[end - 1] == ' ') --end;  // a blank at the end would count again
        if (i > 0) result.text += '\n';
        const auto added = static_cast<ptrdiff_t>(result.text.size());
        result.Append(text, start, end);
        std::replace(result.text.begin() + added, result.text.end(), '\n', ' ');
    }
    return result;
}

// Going from the end of the text to the left: as many letters as fit, or as many words, but one word at least.
template <class Fits>
size_t FirstLetterThatFits(const std::string& text, size_t start, size_t end, Fits fits) {
    size_t first = end;
    for (size_t i = end; i-- > start;) {
        const bool isLetter = (static_cast<unsigned char>(text[i]) & 0xC0) != 0x80;
        if (isLetter && !fits(i)) break;
        if (isLetter) first = i;
    }
    return first;
}
template <class Fits>
size_t FirstWordThatFits(const std::string& text, size_t start, size_t end, Fits fits) {
    size_t first = start;
    for (size_t i = end; i-- > start;) {
        if (text[i] != ' ') continue;
        if (first > start && !fits(i + 1)) break;
        first = i + 1;
        if (!fits(first)) break;
    }
    return first;
}

// Breaks one paragraph that is in display order. Its sentence begins at the right, with the last letters, so the first
// line takes as much of the text's end as fits. With `lines` running out, the rest is cut.
void BreakParagraph(RichText& result, const RichText& text, size_t start, size_t end, const TextStyle& style,
                    float fontSize, float width, int& lines) {
    RichText whole;
    whole.text = kLeftToRight;
    whole.Append(text, start, end);
    const std::shared_ptr<PangoLayout> layout = MakeLayout(whole, style, fontSize);
    PangoLayoutLine* line = pango_layout_get_line_readonly(layout.get(), 0);
    const auto xAt = [&](size_t index) {
        int x = 0;
        pango_layout_line_index_to_x(line, static_cast<int>(index - start + kLeftToRight.size()), false, &x);
        return ToUnits(x);
    };
    while (true) {
        if (!result.text.empty()) result.text += '\n';
        result.text += kLeftToRight;
        const float right = xAt(end);
        size_t from = start;
        if (right - xAt(start) > width) {
            const bool isLast = --lines <= 0;
            if (isLast) result.text += kEllipsis;
            from = isLast ? FirstLetterThatFits(text.text, start, end,
                                                [&](size_t i) { return right - xAt(i) <= width - fontSize; })
                          : FirstWordThatFits(text.text, start, end, [&](size_t i) { return right - xAt(i) <= width; });
            if (isLast) start = from;
        }
        result.Append(text, from, end);
        if (from == start) return;
        end = from - 1;
    }
}

RichText BreakDisplayOrder(const RichText& text, const TextStyle& style, float fontSize, float width, int lines) {
    RichText result;
    for (size_t start = 0; start <= text.text.size() && lines > 0; --lines) {
        const size_t end = std::min(text.text.find('\n', start), text.text.size());
        BreakParagraph(result, text, start, end, style, fontSize, width, lines);
        start = end + 1;
    }
    return result;
}

}  // namespace

TextLayout::TextLayout(const RichText& text, const TextStyle& style, Vec2 room) : _style(style) {
    float fontSize = style.size;
    Break(text, fontSize, room, false);
    // A long heading shrinks by itself, and leaves what stands below it as large as it is.
    if (style.heading > 0 && !style.wraps && _lines.front().width > room.x) {
        const float heading = std::min(fontSize, style.heading);
        _style.heading = Shrunk(heading * room.x / _lines.front().width, std::min(heading, style.smallest));
        Break(text, fontSize, room, false);
    }
    while (!Fits(room) && fontSize > style.smallest) {
        // One line shrinks as it has to; several may break elsewhere when they are smaller.
        const float wanted =
            style.wraps ? std::round(fontSize * kShrink) : fontSize * std::min(room.x / _size.x, room.y / _size.y);
        fontSize = Shrunk(std::min(wanted, fontSize * 0.999f), style.smallest);
        Break(text, fontSize, room, false);
    }
    if (!Fits(room)) {
        _isCut = _size.x > room.x + 0.5f || _lines.size() > 1;  // one line that is only too high stays whole
        Break(text, fontSize, room, true);
    }
    _smallestSize = _style.heading > 0 ? std::min(fontSize, _style.heading) : fontSize;
}

// Half a unit more is no reason to shrink a text.
bool TextLayout::Fits(Vec2 room) const { return _size.x <= room.x + 0.5f && _size.y <= room.y + 0.5f; }

void TextLayout::Break(const RichText& text, float fontSize, Vec2 room, bool cut) {
    const float pitch = fontSize * kPitch, width = _style.wraps || cut ? room.x : kNoLimit;
    int mostLines = std::numeric_limits<int>::max();
    if (cut) mostLines = _style.wraps ? std::max(1, static_cast<int>((room.y + 0.5f) / pitch)) : 1;
    if (text.isInDisplayOrder) {
        _text = BreakDisplayOrder(text, _style, fontSize, width, mostLines);
        _layout = MakeLayout(_text, _style, fontSize);
    } else {
        _text = text;
        _layout = MakeLayout(_text, _style, fontSize, width, cut);
        if (pango_layout_get_line_count(_layout.get()) > mostLines) {
            _text = Shortened(text, _layout.get(), mostLines);
            _layout = MakeLayout(_text, _style, fontSize, width, cut);
            pango_layout_set_ellipsize(_layout.get(), PANGO_ELLIPSIZE_END);
        }
    }

    _lines.clear();
    _size = {};
    for (GSList* each = pango_layout_get_lines_readonly(_layout.get()); each; each = each->next) {
        Line line{static_cast<PangoLayoutLine*>(each->data), 0, 0, 0};
        PangoRectangle logical;
        pango_layout_line_get_extents(line.line, nullptr, &logical);
        line.width = ToUnits(logical.width);
        _size.x = std::max(_size.x, line.width);
        _lines.push_back(line);
    }
    const size_t headingEnd = std::min(_text.text.find('\n'), _text.text.size());
    const auto sizeOf = [&](const Line& line) {
        const bool isHeading = static_cast<size_t>(line.line->start_index) <= headingEnd;
        return isHeading && _style.heading > 0 ? std::min(fontSize, _style.heading) : fontSize;
    };
    for (size_t i = _lines.size(); i-- > 0;) {
        Line& line = _lines[i];
        const float size = sizeOf(line);
        line.bottom = _size.y;
        line.baseline = line.bottom + size * (kPitch / 2 - kBaseline);
        _size.y += size * kPitch;
    }
}

}  // namespace quenrel
