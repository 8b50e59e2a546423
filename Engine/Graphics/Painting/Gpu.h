// Talks to OpenGL ES for this folder: pictures to draw into, programs, buffers. Colours are premultiplied from here on.
#pragma once

#include <GLES3/gl3.h>

#include "Engine/Graphics/Mesh.h"
#include "Engine/Graphics/Painting/Drying.h"
#include "Engine/Graphics/Texture.h"

namespace quenrel {

class Glow;

// A picture that can be drawn into and drawn.
class Surface {
public:
    Surface(int width, int height, bool halfFloat = false);
    ~Surface();
    Surface(const Surface&) = delete;

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsHalfFloat() const { return _isHalfFloat; }
    GLuint Texture() const { return _texture; }
    GLuint Framebuffer() const { return _framebuffer; }
    bool IsDoubtful() const;  // it may have lost what was drawn on it, since Gpu::DoubtSurfaces

    std::unique_ptr<Glow> glow;  // of what a camera that glows has drawn on it

private:
    int _width, _height;
    bool _isHalfFloat;
    GLuint _texture = 0, _framebuffer = 0;
    int _doubts;  // before it was made
};

// What a mesh's triangles look like.
struct Ink {
    enum Feature : unsigned {
        kTextured = 1,
        kSmooth = 2,
        kVisibility = 4,
        kNeon = 8,
        kAnts = 16,
        kOneColor = 32,  // the tint is all of it: triangles are quicker without a colour to spread between corners
        kAll = 64
    };
    unsigned features = 0;
    GLuint texture = 0;
    uint64_t textureVersion = 0;
    bool isExact = false;  // the texture lies pixel on pixel: there is nothing to smooth
    Color tint;            // straight
    Color emission;        // kNeon
    bool isEven = false;   // put together in a layer, so that see-through ink stays even where it crosses itself
    float number = 0;      // kVisibility: how much of the texture shows; kAnts: where the dashes are
    Vec2 tiling{1, 1};
    std::optional<Drying> drying;  // only for what is put together in a layer
    bool operator==(const Ink&) const = default;
};

// How triangles mix with what is there.
enum class Mix { Over, Replace, Brightest };

struct IndexRange {
    size_t first, count;
};

struct Gpu {
    static void Start();
    static void Stop();
    static bool IsRunning();

    // --- where to ---------------------------------------------------------------------------------------------------
    struct Target {
        GLuint framebuffer = 0;
        int width = 1, height = 1;
        int bottom = 0;  // where it begins on the surface
    };
    static const Target& GetTarget();  // that is drawn into
    static void DrawInto(const Target& target);
    static void DrawInto(const Surface& surface) {
        DrawInto(Target{surface.Framebuffer(), surface.Width(), surface.Height()});
    }
    static void ClipTo(const Rect& pixels);  // whole pixels
    static void Clear(Color straight);
    static void SetMix(Mix mix);
    // What is drawn from here on goes on a sheet of its own, where the strongest colour wins. To change to it and back
    // takes long, so there is room on it for several pictures of a small target, one above the other.
    static void BeginLayer();
    static int CountOnLayer();
    static void GoToOnLayer(int number);
    // Back on the target: gives that sheet, to be drawn onto it.
    static GLuint LeaveLayer();
    // That sheet's placement, so that this one of its pictures covers the target.
    static Mat4 PlacementFromLayer(int number);

    // --- what -------------------------------------------------------------------------------------------------------
    static GLuint Use(const Texture& texture);  // uploads it when that is due
    static void Draw(const Mesh& mesh, int submesh, std::span<const IndexRange> ranges, const Mat4& toClip,
                     const Ink& ink);
    // How much at the front of a mesh, or of one of its submeshes, is as it was last drawn.
    static size_t SentVertices(const Mesh& mesh) { return mesh._buffer.sent; }
    static size_t SentIndices(const Mesh& mesh, size_t submesh) { return mesh._submeshes[submesh].buffer.sent; }
    // Triangles that are drawn only once: `vertices` and `indices` go into buffers of the device.
    static void SetLoose(std::span<const Vertex> vertices, std::span<const uint32_t> indices);
    static void DrawLoose(size_t firstIndex, size_t count, const Mat4& toClip, const Ink& ink);
    // A surface's picture over the whole target, moved by `placement` (clip space to clip space).
    static void DrawPicture(GLuint texture, const Mat4& placement, bool isExact = false);

    // For those who bring a program of their own, a constant text that gets `at`, 0 to 1 over the whole target, or over
    // where its `toClip` places that.
    static GLuint Use(const char* fragmentShader);
    static void DrawAll(GLuint texture, bool isExact = false);
    static void UseSecond(GLuint texture);  // another one beside it, for the sampler of number 1

    static Bitmap Read(const Rect& pixels);  // of what is drawn into
    static Bitmap Read(const Texture& texture);

    static void DeleteUnusedSurfaces();  // once a frame
    static void DoubtSurfaces();         // all that there are now
    static void Forget(const Texture& texture);
    static void Forget(const Mesh& mesh);
    // Drivers keep what was deleted until the next drawing, and there may be none for a while: so here is one.
    static void LetGo();
};

}  // namespace quenrel
