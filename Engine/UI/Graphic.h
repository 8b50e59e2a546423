// What can be seen in the UI.
#pragma once

#include <memory>
#include <string>

#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Sprite.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// Triangles with one texture; positions are local to the graphic's node.
struct UiMesh {
    std::shared_ptr<Texture> texture;  // none: plain colour
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    void Clear();
    void AddQuad(const Rect& rect, const Rect& uv, Color color);
};

class Graphic : public Component, public IRectListener {
public:
    // Only what catches the pointer stops it: taps go through everything else, and a stroke may start there.
    bool catchesPointer = false;

    Color GetColor() const { return _color; }
    void SetColor(Color color);  // multiplied in
    // Call it when the mesh would come out differently; it is filled once before the next drawing.
    void Changed() { _stale = true; }
    void OnRectChanged() override { Changed(); }

protected:
    // Fills the mesh for the present rectangle. `pixelsPerUnit` tells how large it is shown.
    virtual void Fill(UiMesh& mesh, float pixelsPerUnit) = 0;
    Color _color;

private:
    friend class UiPainter;
    bool _stale = true;
    UiMesh _mesh;
};

// A sprite, or a plain rectangle without one.
class Image : public Graphic {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);  // 0..1: how much of it is there, in the fill's direction
    enum class FillKind { All, Horizontal, Vertical, Radial };  // radial: clockwise from the top
    bool keepAspect = false;
    FillKind fillKind = FillKind::All;
    FIELDS(_sprite, _color, _fillAmount, fillKind, keepAspect, catchesPointer)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;

private:
    std::shared_ptr<Sprite> _sprite;
    float _fillAmount = 1;
};

// The solid shape that cards, buttons and dialogs are made of: ink, paper and paint in three nested rounded rectangles,
// the ink pooled at the bottom, a crescent of bare paper at the top left. Drawn once for a size and then shared.
class Card : public Graphic {
public:
    Color ink, paint, paper;
    float line = 6, pool = 8;
    float radius = 44;       // a negative one: as round as it gets
    bool crescent = true;
    bool uneven = true;      // corners as if cut by hand
    bool pressed = false;    // moved down by the pool, the pool gone
    FIELDS(ink, paint, paper, line, pool, radius, crescent, uneven, _color, catchesPointer)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
};

enum class TextAlign { Left, Center, Right };
enum class TextPlace { Top, Middle, Bottom };

// Text in any of the game's languages, with <b>, <i> and <color=...> tags. Texts in display order (Arabic that was
// joined and reordered before) are drawn in stored order; when they wrap, the sentence still begins on the first line.
class Label : public Graphic {
public:
    const std::string& GetText() const { return _text; }
    void SetText(std::string_view text);  // an equal text costs nothing
    float size = 40;
    float smallest = 28;     // shrinks down to this when it is too long, then ends in "…"
    bool bold = true;
    bool markup = true;      // off for names of other players: they are shown letter by letter
    bool rightToLeft = false;
    bool wraps = true;
    float rim = 0;           // a white rim around the letters, this wide
    Color rimColor;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    FIELDS(_text, size, smallest, bold, markup, rightToLeft, wraps, rim, rimColor, align, place, _color, catchesPointer)

    Vec2 PreferredSize(float width) const;  // of the text when it may be this wide

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;

private:
    std::string _text;
};

}  // namespace quenrel
