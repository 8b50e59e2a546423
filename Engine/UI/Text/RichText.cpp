/*
 * Splits a marked-up string into plain text and spans of bold, italic or colour. Parse reads tags
 * and characters from the front, and Append copies a piece of the result with its styles. Spans
 * count bytes of the UTF-8 text, not characters.
 */
#include "Engine/UI/Text/RichText.h"

#include <array>

#include "Engine/Base/Text.h"
#include "Engine/Scene/FromText.h"

namespace quenrel {

namespace {

constexpr size_t kLongestSource = 8 << 10;  // more than a screen holds; laying out a megabyte takes minutes
constexpr size_t kLongestTag = 64;          // looking farther for its end would make long texts slow

// Parse keeps one open span for each kind. Bold and colour can overlap, but two colours don't
// nest.
enum Kind { Bold, Italic, Colored, KindCount };

struct Tag {
    Kind kind;
    bool ends = false;
    std::optional<Color> color;
    size_t length = 0;
};

// The text must not be empty. What isn't a known tag gives nullopt and is shown as it stands, "<"
// included. For "<b>" the name is "b" and the length 3.
std::optional<Tag> TagAt(std::string_view text) {
    if (text[0] != '<') return std::nullopt;
    const size_t close = text.substr(0, kLongestTag).find('>');
    if (close == std::string_view::npos) return std::nullopt;
    std::string_view name = text.substr(1, close - 1);
    Tag tag{Bold, StartsWith(name, "/"), {}, close + 1};
    if (tag.ends) name.remove_prefix(1);
    if (name == "b") return tag;
    tag.kind = Italic;
    if (name == "i") return tag;
    tag.kind = Colored;
    if (tag.ends) return name == "color" ? std::optional(tag) : std::nullopt;
    Color color;
    if (!StartsWith(name, "color=") || !FromText(name.substr(6), color)) return std::nullopt;
    tag.color = color;
    return tag;
}

bool IsInDisplayOrder(std::string_view text) {
    while (!text.empty()) {
        // NextCodePoint also moves the view on. One such letter decides for the whole text.
        if (IsJoinedArabic(NextCodePoint(text))) return true;
    }
    return false;
}

}  // namespace

RichText RichText::Parse(std::string_view source, bool markup) {
    RichText rich;
    rich.isInDisplayOrder = IsInDisplayOrder(source.substr(0, kLongestSource));
    std::array<std::optional<Span>, KindCount> open;
    const auto close = [&](std::optional<Span>& span) {
        span->end = rich.text.size();
        rich.spans.push_back(*std::exchange(span, std::nullopt));
    };
    // How much is left over at the end: of 10000 bytes 1808 stay unread. A tag or character across
    // the limit is still read whole.
    const size_t tooMuch = source.size() - std::min(source.size(), kLongestSource);
    while (source.size() > tooMuch) {
        if (const std::optional<Tag> tag = markup ? TagAt(source) : std::nullopt) {
            // In "<color=red>ab<color=blue>cd</color>ef" the second tag ends the red span and
            // starts a blue one, and "ef" is plain. An end tag with nothing open is dropped.
            std::optional<Span>& span = open[tag->kind];
            // Bringing a text into display order can swap the two tags of a pair: then the end tag comes first.
            const bool opens = span ? !tag->ends && !rich.isInDisplayOrder : !tag->ends || rich.isInDisplayOrder;
            // For a swapped pair the end tag has opened a span without a colour, and the start tag
            // brings it now.
            if (span && !tag->ends && rich.isInDisplayOrder) span->color = tag->color;
            if (span) close(span);
            if (opens) span = Span{rich.text.size(), 0, tag->kind == Bold, tag->kind == Italic, tag->color};
            source.remove_prefix(tag->length);
            continue;
        }
        switch (const char32_t c = NextCodePoint(source)) {
            // Localization writes the brackets of foreign names so that they can't be taken for tags.
            case 0xFF1C:
                rich.text += '<';
                break;
            case 0xFF1E:
                rich.text += '>';
                break;
            default:
                AppendUtf8(rich.text, c);
        }
    }
    // A tag without an end holds to the end of the text.
    for (std::optional<Span>& span : open) {
        if (span) close(span);
    }
    return rich;
}

// `start` must not lie beyond the other text, or std::string throws.
void RichText::Append(const RichText& other, size_t start, size_t end) {
    for (Span span : other.spans) {
        span.start = std::max(span.start, start);
        span.end = std::min(span.end, end);
        if (span.start >= span.end) continue;
        // With 10 bytes here and a piece from 5, a span of 6 to 8 becomes 11 to 13. The difference
        // may wrap below zero, but the sum comes out right. The text is appended last because its
        // old size is needed here.
        span.start += text.size() - start;
        span.end += text.size() - start;
        spans.push_back(span);
    }
    text.append(other.text, start, end - start);
}

}  // namespace quenrel
