/*
 * Keeps a picture's pixels in main memory until they are uploaded, and gets them back from Gpu
 * when they are asked for later. New textures and new content both pass through Replace, which
 * gives each content a version of its own. Load shares textures by key, and the destructor makes
 * Gpu forget what it holds for the texture.
 */
#include "Engine/Graphics/Texture.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Shared.h"

namespace quenrel {

namespace {

// One counter for all textures, raised before it is read, so the first version is 1.
uint64_t gVersions = 0;

}  // namespace

Texture::Texture(Bitmap bitmap, Filter filter, Wrap wrap) : _filter(filter), _wrap(wrap) { Replace(std::move(bitmap)); }

Texture::~Texture() { Gpu::Forget(*this); }

std::shared_ptr<Texture> Texture::From(Bitmap bitmap, Filter filter, Wrap wrap) {
    return std::shared_ptr<Texture>(new Texture(std::move(bitmap), filter, wrap));
}

std::shared_ptr<Texture> Texture::Load(const std::string& key) {
    static SharedByKey<Texture> loaded;
    return loaded.Get(key, [&]() -> std::shared_ptr<Texture> {
        const std::optional<std::string> file = Resources::ReadText(key, {".png"});
        if (!file) return nullptr;
        std::optional<Bitmap> bitmap = DecodePng(*file);
        if (!bitmap) {
            LogError("The picture '" + key + "' is damaged");
            return nullptr;
        }
        std::shared_ptr<Texture> texture = From(std::move(*bitmap), Filter::Mipmap, Wrap::Repeat);
        // "Art/Mage/Shot" gives "Shot". Without a slash rfind gives npos, and npos + 1 is 0, so
        // the whole key stays.
        texture->_name = key.substr(key.rfind('/') + 1);
        return texture;
    });
}

const std::shared_ptr<Texture>& Texture::White() {
    static const std::shared_ptr<Texture> white = From(Bitmap(1, 1, {255, 255, 255, 255}));
    return white;
}

void Texture::Replace(Bitmap bitmap) {
    _width = bitmap.width;
    _height = bitmap.height;
    _pixels = std::move(bitmap);
    _version = ++gVersions;
}

Bitmap Texture::Read() const {
    // No pixels here means that they were uploaded. Otherwise this is a copy, so unpremultiplying
    // it leaves _pixels as they are.
    Bitmap bitmap = _pixels.pixels.empty() ? Gpu::Read(*this) : _pixels;
    bitmap.Unpremultiply();
    return bitmap;
}

}  // namespace quenrel
