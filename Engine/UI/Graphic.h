// What can be seen in the UI. A graphic draws into the rectangle of its node; several on one node lie over each other
// in the order of the components, and below the node's children.
#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Sprite.h"
#include "Engine/UI/Look.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// Triangles with one texture; positions are local to the graphic's node, in canvas units.
struct UiMesh {
    std::shared_ptr<Texture> texture;  // none: plain colour
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;

    // The upper right and lower left corners are `uneven` times as round as the other two, as if cut by hand; none is
    // rounder than the rectangle allows.
    struct Corners {
        float radius = 0, uneven = 1;
    };

    // With its edges moved to whole pixels.
    static Rect OnPixels(const Rect& rect, float pixelsPerUnit);

    void Clear();
    void AddQuad(const Rect& rect, const Rect& uv = {0, 0, 1, 1}, Color color = kWhite);
    // These have smooth edges. `uv` belongs to the whole rectangle.
    void AddRounded(const Rect& rect, Corners corners, Color color = kWhite, const Rect& uv = {0, 0, 1, 1});
    // What lies between two of them; the inner edge is smooth only if it shows.
    void AddFrame(const Rect& outer, Corners outerCorners, const Rect& inner, Corners innerCorners, Color color,
                  bool innerEdgeShows = false);
    // A line with round ends, clockwise from the top; an amount of 1 goes all the way round.
    void AddArc(Vec2 center, float radius, float width, float amount, Color color = kWhite);
};

inline constexpr float kAnyWidth = std::numeric_limits<float>::infinity();

class Graphic : public Component {
public:
    // Only what catches the pointer stops it: taps go through everything else, and a stroke may start there.
    bool catchesPointer = false;

    Color GetColor() const { return _color; }
    void SetColor(Color color) { _color = color; }  // multiplied in
    // Say so when the mesh would come out differently: it is filled once before the next drawing. Another size of the
    // rectangle and the fields of the graphics below are noticed without a word.
    void Changed() { _stale = true; }
    // Below a widget that was switched off.
    bool LooksDisabled() const { return _disabled; }
    // How large it would like to be when it may be this wide, for layouts that ask. Most don't mind.
    virtual Vec2 PreferredSize(float /*width*/) const { return {}; }

    void OnCreated() override;

protected:
    Graphic() = default;
    Rect Area() const { return Rectangle::Of(GetNode())->LocalRect(); }

    // Fills the empty mesh for the present rectangle. `pixelsPerUnit` tells how large it is shown.
    virtual void Fill(UiMesh& mesh, float pixelsPerUnit) = 0;
    // Asked in every frame in which it is seen: whether Fill would give another mesh now, though nobody said so.
    virtual bool LooksDifferent() const { return false; }
    virtual Color Tint() const;                   // what the mesh's colours are multiplied with
    virtual float Overhang() const { return 0; }  // how far it may draw beyond its rectangle
    virtual Rect TouchArea() const { return Area(); }
    virtual Vec2 Shift() const { return {}; }  // moves it and everything below its node
    // While they are neither scaled nor turned, the graphics below keep to whole pixels: that makes them sharp.
    virtual bool IsOnPixels() const { return false; }
    void DropMesh();  // until it is seen again
    Color _color;

private:
    friend struct UiTree;
    friend struct UiPainter;
    UiMesh _mesh;
    Rect _filledArea;
    float _filledScale = 0;
    Vec2 _shift;
    bool _stale = true;
    bool _disabled = false;
};

// A sprite, or a plain rectangle without one.
class Image : public Graphic {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);  // 0..1: how much of it is there, in the fill's direction
    // From the left, from below, clockwise from the top, and the same as a line in a ring.
    enum class FillKind { All, Horizontal, Vertical, Radial, Ring };
    FillKind fillKind = FillKind::All;
    bool keepAspect = false;
    bool followsReading = false;  // an arrow: it points the other way where one reads from the right
    bool trimmed = false;         // what can be seen of the picture fits the rectangle, not the paper around it
    float radius = 0;             // rounds the corners, as in Card
    float thickness = 16;         // of a ring
    FIELDS(_sprite, _color, _fillAmount, fillKind, keepAspect, followsReading, trimmed, radius, thickness,
           catchesPointer)

    Vec2 PreferredSize(float width) const override;  // the sprite's own

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return LookNow() != _filled; }
    bool IsOnPixels() const override { return true; }

private:
    struct Look {
        FillKind fillKind;
        bool keepAspect, trimmed;
        float radius, thickness;
        Sprite::View view;
        bool operator==(const Look&) const = default;
    };
    Look LookNow() const;
    Rect SeenPart() const;
    Rect PictureArea() const;

    std::shared_ptr<Sprite> _sprite;
    float _fillAmount = 1;
    float _pixelsPerUnit = 1;
    Look _filled{};
};

// The solid shape that cards, buttons and dialogs are made of: ink, paper and paint in three nested rounded rectangles,
// the ink pooled at the bottom, a crescent of bare paper at the top left. The pool lies below the node's rectangle.
class Card : public Graphic {
public:
    Color ink = kInk, paint = kPaper, paper = kPaper;
    float line = 6, pool = 8;
    float radius = 0.42f;  // up to 1: a share of the height; negative: as round as it gets, and even
    bool uneven = true;    // corners as if cut by hand
    float crescent = 6;    // how wide it is; there is none on white things and without a line
    bool chosen = false;   // the tool that is open, the option that was picked
    bool focused = false;  // a ring around it
    float pressed = 0;     // 0..1: moved down by the pool, with everything below the node, and the pool gone
    FIELDS(ink, paint, paper, line, pool, radius, uneven, crescent, chosen, focused, pressed, _color, catchesPointer)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return LookNow() != _filled; }
    Color Tint() const override { return _color; }
    float Overhang() const override { return pool + 20; }
    Rect TouchArea() const override;
    Vec2 Shift() const override { return {0, -pressed * pool}; }
    bool IsOnPixels() const override { return true; }

private:
    struct Look {
        Color ink, paint, paper;
        float line, pool, radius, crescent;
        bool uneven, focused;
        bool operator==(const Look&) const = default;
    };
    Look LookNow() const;
    Look _filled{};
};

// Left is where lines begin: at the right where rectangles are mirrored.
enum class TextAlign { Left, Center, Right };
enum class TextPlace { Top, Middle, Bottom };

// Text in any of the game's languages, with <b>, <i> and <color=...> tags. Texts in display order (Arabic that was
// joined and reordered before) are drawn in stored order; when they wrap, the sentence still begins on the first line.
class Label : public Graphic {
public:
    Label();
    ~Label() override;
    const std::string& GetText() const { return _text; }
    void SetText(std::string_view text);  // an equal text costs nothing
    float size = 40;
    float smallest = 28;  // shrinks down to this when it is too long, then ends in "…"
    float heading = 0;    // the first paragraph is no larger than this; 0 for one size
    bool bold = true;
    bool markup = true;  // off for names of other players: they are shown letter by letter
    bool rightToLeft = false;
    bool wraps = true;
    Vec2 margin;    // kept free at the sides and the ends of the rectangle
    float rim = 0;  // a rim around the letters, this wide
    Color rimColor = kWhite;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    FIELDS(_text, size, smallest, heading, bold, markup, rightToLeft, wraps, margin, rim, rimColor, align, place,
           _color, catchesPointer)

    Vec2 PreferredSize(float width) const override;  // of the text at its full size
    Rect LetterBox() const;                          // where in the rectangle the letters are

    // For fields that are typed into: where the caret stands before the byte `index` of a text on one line, from the
    // left edge of the rectangle, and which index is nearest to such a place.
    float CaretAt(size_t index) const;
    size_t IndexAt(float x) const;

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override;
    Color Tint() const override { return kWhite; }  // the colours are in the mesh: parts may have their own
    float Overhang() const override { return size / 2 + rim; }
    bool IsOnPixels() const override { return true; }

private:
    static void DropUnseen();
    Color ColorNow() const;
    Rect TextArea() const;
    std::string _text;
    struct Picture;
    std::unique_ptr<Picture> _picture;
};

}  // namespace quenrel
