// Pictures on the graphics side.
#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Math.h"
#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

enum class Filter {
    Bilinear,
    Point,
    Mipmap,  // bilinear, and smooth too when it is drawn much smaller than it is
};
enum class Wrap { Clamp, Repeat };

class Texture {
public:
    // Pixels are uploaded with the first drawing that uses them, so textures can be made without a window.
    static std::shared_ptr<Texture> From(Bitmap bitmap, Filter filter = Filter::Bilinear, Wrap wrap = Wrap::Clamp);
    // A PNG below Resources/, shared by all who ask for it; none when missing, a log line when broken. It repeats.
    static std::shared_ptr<Texture> Load(const std::string& key);
    static const std::shared_ptr<Texture>& White();  // 1 x 1

    ~Texture();
    int Width() const { return _width; }
    int Height() const { return _height; }
    Filter GetFilter() const { return _filter; }
    const std::string& Name() const { return _name; }  // the key's last part
    void Replace(Bitmap bitmap);                       // new content, maybe of another size
    uint64_t Version() const { return _version; }      // grows with each Replace, and no two textures share one
    Bitmap Read() const;

private:
    friend struct Gpu;
    Texture(Bitmap bitmap, Filter filter, Wrap wrap);

    int _width, _height;
    Filter _filter;
    Wrap _wrap;
    std::string _name;
    uint64_t _version;
    mutable Bitmap _pixels;        // only until they are uploaded
    mutable unsigned _handle = 0;  // the device's name for it, none before the upload
};

}  // namespace quenrel
