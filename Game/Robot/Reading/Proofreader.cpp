/*
 * Judges the labels of the current world by measuring them, not by looking at a picture. Learn
 * fills a set of words; FaultsOf then lays a label out anew, works out where its letters stand on
 * the screen, and compares the result with the learnt words, the fonts, the card, the edges of the
 * screen and what else lies there. The words have to be learnt first, or whatever WordsOf keeps
 * counts as foreign. Labels are only read here, so the same one can be checked again at another
 * size.
 */
#include "Game/Robot/Reading/Proofreader.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Engine/Scene/World.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Text/TextLayout.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr float kReadable = 24;      // canvas units
constexpr float kSlack = 2;          // pixels
constexpr float kLargestIcon = 200;  // larger pictures lie behind cards

// Without those that have a digit or only capitals: numbers, codes and the names of players.
std::vector<std::u32string> WordsOf(const std::string& text) {
    // One empty word to begin with, so that back() is valid for the first letter.
    std::vector<std::u32string> words(1);
    for (const char32_t letter : ToCodePoints(text)) {
        if (g_unichar_isalnum(letter) || letter == '_') {
            words.back() += letter;
        } else {
            words.emplace_back();
        }
    }
    // Empty words, left behind by two separators in a row, go too, since all_of holds where there
    // are no letters. Of "Room_4821, OK: go" only "go" stays.
    std::erase_if(words, [](const std::u32string& word) {
        return std::ranges::any_of(word, g_unichar_isdigit) || std::ranges::all_of(word, g_unichar_isupper);
    });
    return words;
}

// Players' names may be anything, and as long as they like.
bool ShowsAName(const Label& label) {
    // Only a single word of plain text passes for a name; with a space in it, the label is checked
    // like any other.
    return !label.markup && label.GetNode().Name().find("Name") != std::string::npos &&
           label.GetText().find(' ') == std::string::npos;
}

Rect BoxOf(const Component& widget) { return Rectangle::Of(widget.GetNode())->WorldRect(); }

TextLayout LayoutOf(const Label& label) {
    return {
        RichText::Parse(label.GetText(), label.markup),
        {label.size, std::min(label.size, label.smallest), label.bold, label.wraps, label.rightToLeft, label.heading},
        Rectangle::Of(label.GetNode())->Size() - label.margin * 2};
}

// Around the letters, on the screen.
Rect InkOf(const Label& label, const TextLayout& layout) {
    // In canvas units until the scale is applied, with y counted from the bottom. In a room 200
    // wide with a margin of 10, a text 100 wide leaves 80 to spare: aligned right it starts at 10
    // + 80 = 90, and at 10 when the screen is mirrored. The spare room is negative when the text
    // is larger than its place, and then the ink sticks out on the side away from its alignment.
    const Vec2 room = Rectangle::Of(label.GetNode())->Size();
    const Vec2 spare = room - label.margin * 2 - layout.Size();
    const float across = label.align == TextAlign::Left ? 0 : label.align == TextAlign::Right ? 1 : 0.5f;
    const float up = label.place == TextPlace::Bottom ? 0 : label.place == TextPlace::Top ? 1 : 0.5f;
    // Taken off above and below, so that only the letters count and not the air around the lines:
    // 6 units on either side at size 30.
    const float leading = 0.2f * layout.SmallestSize();
    const Rect box = BoxOf(label);
    const float scale = box.width / room.x;
    return {box.x + (label.margin.x + spare.x * (Rectangle::IsMirrored() ? 1 - across : across)) * scale,
            box.y + (label.margin.y + spare.y * up + leading) * scale, layout.Size().x * scale,
            (layout.Size().y - 2 * leading) * scale};
}

// Both directions have to exceed the slack; boxes that share an edge, or cross by 2 pixels, are
// still apart.
bool Overlap(const Rect& a, const Rect& b) {
    const Rect both = a.Intersection(b);
    return both.width > kSlack && both.height > kSlack;
}

// The slack is for both sides together: of a box 100 wide, 98 have to lie inside.
bool IsWithin(const Rect& inner, const Rect& outer) {
    const Rect both = inner.Intersection(outer);
    return both.width >= inner.width - kSlack && both.height >= inner.height - kSlack;
}

// What is in a list never counts as off screen, as it can be scrolled into view.
bool IsOffScreen(const Node& node, const Rect& box) {
    return !node.GetAbove<ScrollView>() && !IsWithin(box, Rect::Between({}, Screen::Size()));
}

// Andika and Noto Sans Arabic are all that is sure to be there.
bool HasAllLetters(const TextLayout& layout) {
    for (const TextLayout::Line& line : layout.Lines()) {
        // Pango quietly takes another installed font for a letter that is lacking, so a count of
        // zero unknown glyphs proves little. Hence the family of each run is looked at as well.
        if (pango_layout_get_unknown_glyphs_count(line.line->layout) > 0) return false;
        for (const GSList* run = line.line->runs; run; run = run->next) {
            PangoFont* font = static_cast<PangoGlyphItem*>(run->data)->item->analysis.font;
            if (!font) continue;
            const std::string_view family =
                pango_font_family_get_name(pango_font_face_get_family(pango_font_get_face(font)));
            if (family != "Andika" && family != "Noto Sans Arabic") return false;
        }
    }
    return true;
}

// What is on another canvas or in another list may pass over or under it.
bool AreNeighbours(const Node& a, const Node& b) {
    // Only the second node has to be visible, so the possible obstacle or card goes there, and the
    // label that is checked goes first.
    return a.GetAbove<Canvas>() == b.GetAbove<Canvas>() && a.GetAbove<ScrollView>() == b.GetAbove<ScrollView>() &&
           Group::Above(&b).alpha > 0;
}

// The name of a text, an icon or a button that is in its way.
std::optional<std::string> ObstacleOf(const Label& label, const Rect& ink) {
    const Node& node = label.GetNode();
    for (const Label* other : Proofreader::LabelsInSight()) {
        const bool isSameWord = label.rim > 0 && other->rim > 0;  // a painted one is several labels
        if (other == &label || isSameWord || !AreNeighbours(node, other->GetNode())) continue;
        // The boxes are compared first, as that spares laying out the other text when they are
        // apart.
        if (Overlap(ink, BoxOf(*other)) && Overlap(ink, InkOf(*other, LayoutOf(*other))))
            return other->GetNode().Name();
    }
    for (const Image* icon : node.Parent()->GetAllBelow<Image>(false)) {
        const Node* holder = icon->GetNode().Parent();
        // Only pictures that hang on the label itself or beside it under the same parent are
        // looked at, which is why the label needs a parent.
        if ((holder != &node && holder != node.Parent()) || BoxOf(*icon).height > kLargestIcon) continue;
        const Rect box = BoxOf(*icon);
        // An icon of 100 by 100 is in the way only with its inner 70 by 70. A text that lies
        // wholly in the icon's full box is meant to be on it and passes.
        const Vec2 air = box.Size() * 0.15f;  // no picture fills its box
        if (Overlap(ink, Rect::Between(box.Min() + air, box.Max() - air)) && !IsWithin(ink, box)) return "an icon";
    }
    for (const Button* button : World::Current().FindAll<Button>(false)) {
        // A button's own caption is below it and can't be in its way.
        if (node.IsBelow(button->GetNode()) || !button->GetNode().Get<Card>()) continue;
        if (AreNeighbours(node, button->GetNode()) && Overlap(ink, BoxOf(*button)) && !IsWithin(ink, BoxOf(*button))) {
            return button->GetNode().Name();
        }
    }
    return std::nullopt;
}

}  // namespace

// Splits the text just as FaultsOf splits a label's, so that both sides agree on what a word is.
// Capitals matter: "Play" doesn't make "play" known.
void Proofreader::Learn(const std::string& text) {
    for (std::u32string& word : WordsOf(text)) _words.insert(std::move(word));
}

// An empty list means that nothing was found. A word that occurs twice is reported twice.
std::vector<std::string> Proofreader::FaultsOf(const Label& label) const {
    if (ShowsAName(label)) return {};
    std::vector<std::string> faults;
    const TextLayout layout = LayoutOf(label);
    if (layout.IsCut()) {
        faults.push_back("is cut");
    } else if (layout.SmallestSize() < kReadable) {
        // Rounded down, or 23.7 would be reported as 24, which is readable.
        faults.push_back(fmt::format("is only {:.0f} high", std::floor(layout.SmallestSize())));
    }
    if (!HasAllLetters(layout)) faults.push_back("has a letter that the game's fonts lack");

    // Without its markup, so that tags that were understood are gone and a bracket still here is
    // one that the player sees.
    const std::string text = RichText::Parse(label.GetText(), label.markup).text;
    if (text.find_first_of("{}<>") != text.npos) faults.push_back("shows a placeholder or a tag");
    if (label.bold && label.markup && label.GetText().find("<b>") != std::string::npos)
        faults.push_back("has a bold word among bold ones");
    for (const std::u32string& word : WordsOf(text)) {
        if (!_words.contains(word)) faults.push_back("has the foreign word " + ToUtf8(word));
    }

    const Node& node = label.GetNode();
    const Rect ink = InkOf(label, layout);
    const Card* card = node.GetAbove<Card>();
    // A card outside the label's list is passed over, since rows may scroll beyond it.
    if (card && AreNeighbours(node, card->GetNode()) && !IsWithin(ink, BoxOf(*card)))
        faults.push_back("leaves its card");
    if (IsOffScreen(node, ink)) faults.push_back("leaves the screen");
    if (const auto obstacle = ObstacleOf(label, ink)) faults.push_back("lies over " + *obstacle);
    return faults;
}

std::vector<Label*> Proofreader::LabelsInSight() {
    std::vector<Label*> labels = World::Current().FindAll<Label>(false);
    // A label without height has no ink to measure, and one in a group faded to nothing can't be
    // read.
    std::erase_if(labels, [](const Label* label) {
        return label->GetText().empty() || Group::Above(&label->GetNode()).alpha <= 0 || BoxOf(*label).height <= 0;
    });
    return labels;
}

std::vector<std::string> Proofreader::ButtonsOffScreen() {
    std::vector<std::string> names;
    for (const Button* button : World::Current().FindAll<Button>(false)) {
        if (IsOffScreen(button->GetNode(), BoxOf(*button))) names.push_back(button->GetNode().Name());
    }
    return names;
}

}  // namespace quenrel
