/*
 * Turns SVG files into sprites and keeps pictures of them in the sizes in which they are shown. At
 * notes which size is wanted and answers with what there is; TendSvgPictures advances the frame,
 * has workers draw the sizes that are due, and drops pictures that went unseen. Results come back
 * through Arrive, and a failure marks the sprite as broken, after which no more pictures are begun
 * for it. The list of sprites, the frame number and the sum of running work are shared by all of
 * these.
 */
#include "Engine/Graphics/SvgSprite.h"

#include <charconv>
#include <pugixml.hpp>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Graphics/Cutout.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/SvgDrawing.h"

namespace quenrel {

namespace {

// A size that only passes by, while something grows or a list is resized, isn't worth a picture of its own.
constexpr int kAsksForAPicture = 3;
// Workers rasterise so much side by side that others find one too: four large pictures, or a screen's many small ones.
constexpr size_t kLarge = 1 << 20;
constexpr size_t kAtOnce = 4 * kLarge;
// In frames, so about two seconds at 60 a second.
constexpr int64_t kFramesKept = 120;
// Above this, unseen pictures go even if they are fresh or small.
constexpr size_t kBytesKept = 48 << 20;
constexpr size_t kSmall = 64 << 10;          // icons stay: they come back with every dialog, and at once
constexpr size_t kSmallBytesKept = 4 << 20;  // but not all, in every size that they ever had

// A picture counts for at most 1 MiB, so four large ones fill kAtOnce. One of 64 by 64 pixels
// counts 16 KiB, and 256 of those fit.
size_t WorkFor(PixelSize size) { return std::min(size.Bytes(), kLarge); }

class SvgSprite;
std::vector<SvgSprite*> gSprites;  // those with pictures, or that want some
int64_t gFrame = 0;
// How much workers are at. Each start of the device has a sum of its own: what began before it doesn't matter.
std::shared_ptr<size_t> gRasterising = std::make_shared<size_t>(0);

// Create it with make_shared: background work holds a weak pointer from weak_from_this, so that a
// sprite may go while its picture is being drawn, and the result is then thrown away.
class SvgSprite : public Sprite, public std::enable_shared_from_this<SvgSprite> {
public:
    SvgSprite(std::string name, SvgDrawing drawing) : _drawing(std::move(drawing)) {
        _name = std::move(name);
        _size = _drawing.size;
    }
    ~SvgSprite() override { std::erase(gSprites, this); }

    View At(Vec2 pixels) const override {
        const PixelSize size = PixelSize::Of(pixels);
        // An empty list means that the sprite isn't registered, and an entry is about to be added.
        // Whoever empties _pictures must therefore take the sprite out of gSprites too, or it
        // would be listed twice.
        if (_pictures.empty()) gSprites.push_back(const_cast<SvgSprite*>(this));
        auto found = std::ranges::find(_pictures, size, &Picture::size);
        if (found == _pictures.end()) found = _pictures.insert(_pictures.end(), Picture{.size = size});
        // Counts frames, not calls: five calls in one frame are one ask.
        if (found->lastAsked != gFrame) ++found->asks;
        found->lastAsked = gFrame;
        if (found->texture) return {found->texture, kAll};

        Picture* nearest = nullptr;
        auto distance = [&](const Picture& p) { return std::abs(p.size.width - size.width); };
        for (Picture& picture : _pictures) {
            if (picture.texture && (!nearest || distance(picture) < distance(*nearest))) nearest = &picture;
        }
        // Counts as seen, so that the picture that fills in isn't dropped before the wanted one is
        // there.
        if (nearest) nearest->lastAsked = gFrame;
        return {nearest ? nearest->texture : nullptr, kAll};
    }

    Rect VisiblePart() const override {
        if (!_visible) {
            // Set before the work begins, so that the search starts once and callers get an empty
            // rectangle until it is done. After a failure it stays empty.
            _visible = Rect{};
            // A small picture is enough for the search: 400 by 100 has a scale of 0.32 and becomes
            // 128 by 32. The lower limit of 1 keeps very thin drawings from vanishing.
            const float scale = 128 / std::max(_size.x, _size.y);
            const PixelSize small{std::max(1, RoundHalfEven(_size.x * scale)),
                                  std::max(1, RoundHalfEven(_size.y * scale))};
            // The drawing is copied into the task, as the sprite may be gone before a worker gets
            // to it.
            const auto result =
                Background([drawing = _drawing, small] { return VisiblePartOf(Rasterise(drawing, small), kAll); });
            result.Then([weak = weak_from_this(), result] {
                const auto sprite = weak.lock();
                if (!sprite) return;
                if (result.IsFaulted()) {
                    sprite->Fail(result.Fault());
                } else {
                    sprite->_visible = result.Result();
                }
            });
        }
        return *_visible;
    }

    // Draws the picture that At has just been asked for, unless it is there.
    void Hurry(Vec2 pixels) const {
        // Relies on At having made the entry for this size: the result of the search is used
        // without a check.
        Picture& picture = *std::ranges::find(_pictures, PixelSize::Of(pixels), &Picture::size);
        if (picture.texture || _isBroken) return;
        try {
            // Drawn on the calling thread, even if a worker is at the same size; Arrive then finds
            // a texture and leaves it.
            picture.texture = Texture::From(PictureOf(_drawing, picture.size));
        } catch (...) {
            Fail(std::current_exception());
        }
    }
    bool IsBroken() const { return _isBroken; }

private:
    friend std::shared_ptr<Sprite> quenrel::Restyled(const std::shared_ptr<Sprite>&, std::string);
    friend void quenrel::TendSvgPictures();
    friend void quenrel::DropSvgPictures();

    static constexpr Rect kAll{0, 0, 1, 1};
    struct Picture {
        PixelSize size;
        std::shared_ptr<Texture> texture{};
        int asks = 0;
        // Before the first frame, so that an ask in frame 0 counts as well.
        int64_t lastAsked = -1;
        bool isComing = false;
        // More than its size tells where the paint lies apart.
        size_t Bytes() const { return texture ? PixelSize{texture->Width(), texture->Height()}.Bytes() : 0; }
    };

    bool HasPicture() const {
        return std::ranges::any_of(_pictures, [](const Picture& p) { return p.texture || p.isComing; });
    }
    bool IsDue(const Picture& p) const {
        // TendSvgPictures raises gFrame before it comes here, so what was asked for since its last
        // call has gFrame - 1. A sprite's first picture is due at once; with one there or on its
        // way, another size must have been asked for in three frames.
        return !p.texture && !p.isComing && !_isBroken && p.lastAsked >= gFrame - 1 &&
               (p.asks >= kAsksForAPicture || !HasPicture());
    }
    void Begin(Picture& picture) {
        // Keeps TendSvgPictures from beginning this size again, and from dropping it while it is
        // being drawn.
        picture.isComing = true;
        *gRasterising += WorkFor(picture.size);
        const auto result = Background(
            [drawing = _drawing, size = picture.size] { return std::make_shared<Bitmap>(PictureOf(drawing, size)); });
        // The counter is captured, not read from the global when the work is done: work begun
        // before DropSvgPictures then lowers the old sum and not the new one. It is lowered even
        // when the sprite is gone.
        result.Then([weak = weak_from_this(), size = picture.size, result, rasterising = gRasterising] {
            *rasterising -= WorkFor(size);
            if (const auto sprite = weak.lock()) sprite->Arrive(size, result);
        });
    }
    void Arrive(PixelSize size, const Task<std::shared_ptr<Bitmap>>& result) {
        // Looked up by size, because the vector may have changed since Begin; after
        // DropSvgPictures there may be no such entry.
        const auto picture = std::ranges::find(_pictures, size, &Picture::size);
        if (picture == _pictures.end()) return;
        picture->isComing = false;
        if (result.IsFaulted()) {
            Fail(result.Fault());
        } else if (!picture->texture) {
            picture->texture = Texture::From(std::move(*result.Result()));
        }
    }
    void Fail(std::exception_ptr error) const {
        // Lets only the first failure through to the log.
        if (std::exchange(_isBroken, true)) return;
        LogException("The picture " + _drawing.files[0].string() + " can't be drawn", error);
    }

    SvgDrawing _drawing;
    mutable bool _isBroken = false;
    mutable std::vector<Picture> _pictures;
    mutable std::optional<Rect> _visible;
};

// One piece of a larger drawing, placed by its viewBox. It wraps an SvgSprite and asks it for
// somewhat finer pictures; if the file mentions currentColor, the texture also holds the paint,
// and At cuts the view down to the rest.
class SvgCutout : public Cutout {
public:
    SvgCutout(std::string name, const Path& file, Rect place)
        : _place(place),
          _hasPaint(Files::Read(file).find("currentColor") != std::string::npos),
          _sprite(std::make_shared<SvgSprite>(name, SvgDrawing{{file}, place.Size(), 0, _hasPaint})) {
        _name = std::move(name);
        _size = place.Size();
        // Puts the pivot at the origin of the viewBox's coordinates, whose y points down. For "10
        // 20 30 40" it is (-10 / 30, 60 / 40), so the origin lies 1.5 heights above the lower
        // edge.
        _pivot = {-place.x / place.width, place.Max().y / place.height};
    }

    Rect Place() const override { return _place; }
    bool HasPaint() const override { return _hasPaint; }
    bool IsBroken() const override { return _sprite->IsBroken(); }
    Rect VisiblePart() const override { return {0, 0, 1, 1}; }

    View At(Vec2 pixels) const override {
        View view = _sprite->At(Finer(pixels));
        if (view.texture && _hasPaint) {
            // Half of what remains without the gap: a texture 102 high gives (1 - 2 / 102) / 2 =
            // 50 / 102, the 50 rows of the rest.
            view.uv.height = (1 - kRowsBetween / static_cast<float>(view.texture->Height())) / 2;
        }
        return view;
    }
    View Now(Vec2 pixels) const override {
        // This comes first, as Hurry needs the entry that it makes.
        _sprite->At(Finer(pixels));
        _sprite->Hurry(Finer(pixels));
        return At(pixels);
    }

private:
    // Pieces must meet exactly, so they can't keep to whole pixels; a finer picture is sharp all the same. With few
    // sizes to choose from, one picture serves many places.
    Vec2 Finer(Vec2 pixels) const {
        // The axis that needs more decides, with 15 percent on top; 0.01 keeps the logarithm away
        // from zero.
        const float scale = 1.15f * std::max({pixels.x / _size.x, pixels.y / _size.y, 0.01f});
        // Rounds up to the next half power of two. A ratio of 1 gives 1.15, whose doubled
        // logarithm of about 0.4 is rounded up to 1, so the scale is 1.41; ratios from about 0.87
        // to 1.22 share that picture.
        return _size * std::exp2(std::ceil(2 * std::log2(scale)) / 2);
    }

    Rect _place;
    // Must stay declared before _sprite, whose initialiser reads it.
    bool _hasPaint;
    std::shared_ptr<SvgSprite> _sprite;
};

// Gives 0 for a missing, unreadable or percentage value, on which LoadSvg turns to the viewBox. A
// unit is passed over: "24px" is 24.
float Length(const pugi::xml_node& svg, const char* name) {
    const std::string_view text = svg.attribute(name).value();
    float value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return text.ends_with('%') ? 0 : value;
}

// A picture in parts lies in "Ship 0.svg", "Ship 1.svg" ... Asked for "Ship", all of them are the picture; asked for
// "Ship 1", only that one.
std::vector<Path> PartsOf(const std::string& key, const Path& file) {
    std::vector<Path> parts = {file};
    const std::string name = file.stem();
    if (!name.ends_with(" 0") || key.ends_with(" 0")) return parts;
    for (;;) {
        // The number of parts found so far is the number of the next. The search ends at the first
        // gap, so "Ship 3.svg" isn't taken when there is no "Ship 2.svg".
        const std::string next = name.substr(0, name.size() - 1) + std::to_string(parts.size()) + ".svg";
        if (!Files::Exists(file.parent_path() / next)) return parts;
        parts.push_back(file.parent_path() / next);
    }
}

}  // namespace

Bitmap RasteriseSvg(const Path& file, int side) {
    return Rasterise({{file}, Vec2{1, 1} * static_cast<float>(side), 0}, {side, side});
}

std::shared_ptr<Sprite> LoadSvg(const std::string& key, const Path& file, float rim) {
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_file(file.c_str());
    const pugi::xml_node svg = document.child("svg");
    Rect box;
    std::istringstream(svg.attribute("viewBox").value()) >> box.x >> box.y >> box.width >> box.height;
    const bool isCutout = std::string_view(svg.attribute("class").value()) == "cutout";
    Vec2 size{Length(svg, "width"), Length(svg, "height")};
    // A cutout goes by its viewBox alone, which is also its place; others fall back on it when
    // width or height is of no use.
    if (isCutout || !(size.x > 0 && size.y > 0)) size = box.Size();
    // Written with a negation so that NaN is refused too.
    if (!parsed || !(size.x > 0 && size.y > 0)) {
        LogError("The picture " + file.string() + " is damaged: " + (parsed ? "it has no size" : parsed.description()));
        return nullptr;
    }
    // Without a slash, npos + 1 wraps round to 0 and the whole key is the name.
    std::string name = key.substr(key.rfind('/') + 1);
    // A cutout takes neither a rim nor further parts.
    if (isCutout) return std::make_shared<SvgCutout>(std::move(name), file, box);
    return std::make_shared<SvgSprite>(std::move(name), SvgDrawing{PartsOf(key, file), size, rim});
}

std::shared_ptr<Sprite> Restyled(const std::shared_ptr<Sprite>& sprite, std::string styleSheet) {
    const auto* svg = dynamic_cast<const SvgSprite*>(sprite.get());
    if (!svg) return sprite;
    // Works on a copy, so the given sprite keeps its look. The new one begins without pictures and
    // isn't in Load's cache: each call makes another. Sprites of textures and cutouts are handed
    // back unchanged above.
    SvgDrawing drawing = svg->_drawing;
    drawing.style = std::move(styleSheet);
    return std::make_shared<SvgSprite>(svg->Name(), std::move(drawing));
}

void TendSvgPictures() {
    ++gFrame;
    struct Entry {
        SvgSprite* sprite;
        SvgSprite::Picture* picture;
    };
    // Kept between calls for their memory, hence the clearing. The entries point into the
    // _pictures vectors, so nothing may be inserted or erased there until both loops below are
    // done.
    thread_local std::vector<Entry> wanted, unseen;
    wanted.clear();
    unseen.clear();
    size_t bytes = 0, smallBytes = 0;  // of all; of the small ones that nobody shows
    for (SvgSprite* sprite : gSprites) {
        for (SvgSprite::Picture& picture : sprite->_pictures) {
            if (sprite->IsDue(picture)) wanted.push_back({sprite, &picture});
            const size_t size = picture.Bytes();
            bytes += size;
            if (picture.lastAsked >= gFrame - 1 || picture.isComing) continue;
            unseen.push_back({sprite, &picture});
            if (size <= kSmall) smallBytes += size;
        }
    }
    // The oldest wishes first: a screen's way back comes before the tiles of its list. What has scrolled out of view is
    // no wish any more.
    for (const Entry& entry : wanted) {
        // Tested before each start, so the sum can pass the limit by less than one large picture.
        // What finds no room is due again next time if it is still asked for.
        if (*gRasterising >= kAtOnce) break;
        entry.sprite->Begin(*entry.picture);
    }

    // Longest unseen first, so that these go first when memory is short.
    std::ranges::sort(unseen, {}, [](const Entry& entry) { return entry.picture->lastAsked; });
    bool dropped = false;
    for (const Entry& entry : unseen) {
        const bool isOld = entry.picture->lastAsked < gFrame - kFramesKept;
        const size_t size = entry.picture->Bytes();
        // An entry without a texture has size 0 and doesn't stay: only its count of asks is lost.
        const bool stays = size > 0 && size <= kSmall && smallBytes <= kSmallBytesKept;
        // Both sums shrink as pictures go, so dropping ends once the limits are met: at 50 MiB,
        // fresh pictures go until no more than 48 are left.
        if (bytes <= kBytesKept && (!isOld || stays)) continue;
        bytes -= size;
        if (size <= kSmall) smallBytes -= size;
        // Only marks the entry, since erasing it now would move others that unseen points to.
        // PixelSize::Of gives sides of at least 1, so no real size looks like this.
        entry.picture->size = {};
        dropped = true;
    }
    if (!dropped) return;
    for (SvgSprite* sprite : gSprites) {
        std::erase_if(sprite->_pictures, [](const auto& picture) { return picture.size == PixelSize{}; });
    }
    // Keeps the rule that At relies on: a sprite without entries isn't in the list.
    std::erase_if(gSprites, [](const SvgSprite* sprite) { return sprite->_pictures.empty(); });
    Gpu::LetGo();
}

void DropSvgPictures() {
    // Only the pictures go. A broken sprite stays broken, and a visible part that was found is
    // kept.
    for (SvgSprite* sprite : gSprites) sprite->_pictures.clear();
    gSprites.clear();
    // Work that is still running holds on to the old counter, so the new sum starts at 0 and isn't
    // lowered by it.
    gRasterising = std::make_shared<size_t>(0);
}

}  // namespace quenrel
