// Pictures on the graphics side.
#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Math.h"
#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

enum class Filter { Bilinear, Point };
enum class Wrap { Clamp, Repeat };

class Texture {
public:
    // Pixels are uploaded with the first drawing that uses them, so textures can be made without a window.
    static std::shared_ptr<Texture> From(Bitmap bitmap, Filter filter = Filter::Bilinear, Wrap wrap = Wrap::Clamp);
    // A PNG below Resources/, shared by all who ask for it; none when missing, a log line when broken.
    static std::shared_ptr<Texture> Load(const std::string& key);
    static const std::shared_ptr<Texture>& White();  // 1 x 1

    ~Texture();
    int Width() const { return _width; }
    int Height() const { return _height; }
    const std::string& Name() const { return _name; }  // the key's last part
    void Replace(Bitmap bitmap);                       // new content, maybe of another size
    Bitmap Read() const;

private:
    friend class Device;
    Texture();
    int _width = 0, _height = 0;
    std::string _name;
    struct Storage;
    std::unique_ptr<Storage> _storage;
};

}  // namespace quenrel
