#include "Engine/Graphics/Painting/Gpu.h"

#include <GLES2/gl2ext.h>

#include <array>
#include <stdexcept>
#include <unordered_set>

#include "Engine/Graphics/Painting/Glow.h"
#include "Engine/Graphics/Painting/Shaders.h"

namespace quenrel {

namespace {

struct Program {
    GLuint handle = 0;
    GLint toClip = -1, pixel = -1, tint = -1, tiling = -1, number = -1, emission = -1;
};

// To make room for a large picture takes longer than to fill it. So the last few are kept for a while.
constexpr size_t kMostSpareSurfaces = 4;
constexpr int kFramesToKeepThem = 600;
struct SpareSurface {
    int width, height;
    bool isHalfFloat;
    GLuint texture, framebuffer;
    int frames = 0;  // since it was needed
    void Delete() const {
        glDeleteFramebuffers(1, &framebuffer);
        glDeleteTextures(1, &texture);
    }
};

struct State {
    std::array<Program, Ink::kAll> programs;
    Program picture;
    std::unordered_map<const char*, GLuint> ownPrograms;
    GLuint exactly = 0;  // samples the nearest pixel, which takes half the time
    GLuint looseArrays = 0, noArrays = 0;
    DeviceBuffer looseVertices, looseIndices;
    Gpu::Target target;
    std::unique_ptr<Surface> layer;
    std::vector<SpareSurface> spareSurfaces;
    int doubts = 0;                               // that came up about what is on surfaces
    Gpu::Target belowLayer;                       // that the layer goes onto
    std::unordered_set<const Texture*> textures;  // those that live on the device
    std::unordered_set<const Mesh*> meshes;
};
std::unique_ptr<State> gState;

GLuint Compile(GLenum type, const std::string& defines, const char* source) {
    // Unless told so, a card need not read more than 2 from a picture, and neon is brighter.
    const std::string precision = "precision highp float;\nprecision mediump sampler2D;\n";
    const std::string text = "#version 300 es\n" + precision + defines + source;
    const char* pointer = text.c_str();
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &pointer, nullptr);
    glCompileShader(shader);
    GLint ok = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
    if (!ok) {
        char log[1000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        throw std::runtime_error(std::string("The graphics driver refuses a shader: ") + log);
    }
    return shader;
}

GLuint Link(const std::string& defines, const char* vertexShader, const char* fragmentShader) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {Compile(GL_VERTEX_SHADER, defines, vertexShader), Compile(GL_FRAGMENT_SHADER, defines, fragmentShader)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint ok = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &ok);
    if (!ok) {
        char log[1000] = "";
        glGetProgramInfoLog(program, sizeof log, nullptr, log);
        throw std::runtime_error(std::string("The graphics driver can't link a shader program: ") + log);
    }
    return program;
}

Program MakeProgram(const std::string& defines, const char* vertexShader, const char* fragmentShader) {
    Program program;
    program.handle = Link(defines, vertexShader, fragmentShader);
    auto place = [&](const char* name) { return glGetUniformLocation(program.handle, name); };
    program.toClip = place("toClip");
    program.pixel = place("pixel");
    program.tint = place("tint");
    program.tiling = place("tiling");
    program.number = place("number");
    program.emission = place("emission");
    return program;
}

// Compiled when first needed: most games use three or four of them.
const Program& ProgramFor(unsigned features) {
    Program& program = gState->programs[features];
    if (program.handle) return program;
    std::string defines;
    if (features & Ink::kTextured) defines += "#define TEXTURED\n";
    if (features & Ink::kSmooth) defines += "#define SMOOTH\n";
    if (features & Ink::kVisibility) defines += "#define VISIBILITY\n";
    if (features & Ink::kNeon) defines += "#define NEON\n";
    if (features & Ink::kAnts) defines += "#define ANTS\n";
    if (features & Ink::kOneColor) defines += "#define ONE_COLOR\n";
    program = MakeProgram(defines, kVertexShader, kFragmentShader);
    return program;
}

// Half as wide and high, each pixel the mean of four. The pixels are premultiplied.
Bitmap Halved(const Bitmap& large) {
    Bitmap small(std::max(large.width / 2, 1), std::max(large.height / 2, 1));
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width; ++x) {
            const int left = 2 * x, low = 2 * y;
            const int right = std::min(left + 1, large.width - 1), high = std::min(low + 1, large.height - 1);
            const auto mean = [&](uint8_t Rgba8::* channel) {
                return static_cast<uint8_t>((large.At(left, low).*channel + large.At(right, low).*channel +
                                             large.At(left, high).*channel + large.At(right, high).*channel + 2) /
                                            4);
            };
            small.At(x, y) = {mean(&Rgba8::r), mean(&Rgba8::g), mean(&Rgba8::b), mean(&Rgba8::a)};
        }
    }
    return small;
}

// A driver without a graphics card compiles a program to do this, which takes as long as several frames.
void SendSmallerOnes(Bitmap picture) {
    for (GLint level = 1; picture.width > 1 || picture.height > 1; ++level) {
        picture = Halved(picture);
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, picture.width, picture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     picture.pixels.data());
    }
}

void BindPicture(GLuint texture, bool isExact) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glBindSampler(0, isExact ? gState->exactly : 0);
}

void DescribeVertices() {
    auto attribute = [](GLuint index, GLint count, GLenum type, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 3, GL_BYTE, offsetof(Vertex, rim));
}

// Into the buffer that is bound there: what it doesn't have yet.
template <class T>
void Send(GLenum kind, DeviceBuffer& buffer, std::span<const T> data) {
    if (buffer.sent == data.size()) return;
    if (buffer.capacity < data.size()) {
        buffer.capacity = std::max(data.size(), 2 * buffer.capacity);
        buffer.sent = 0;
        glBufferData(kind, static_cast<GLsizeiptr>(buffer.capacity * sizeof(T)), nullptr, GL_DYNAMIC_DRAW);
    }
    const std::span<const T> rest = data.subspan(buffer.sent);
    glBufferSubData(kind, static_cast<GLintptr>(buffer.sent * sizeof(T)), static_cast<GLsizeiptr>(rest.size_bytes()),
                    rest.data());
    buffer.sent = data.size();
}

void Prepare(const Mat4& toClip, const Ink& ink) {
    const Program& program = ProgramFor(ink.features);
    glUseProgram(program.handle);
    glUniformMatrix4fv(program.toClip, 1, GL_FALSE, toClip.columns.data());
    glUniform4f(program.tint, ink.tint.r, ink.tint.g, ink.tint.b, ink.tint.a);
    if (ink.features & Ink::kSmooth) {
        glUniform2f(program.pixel, 2.0f / static_cast<float>(gState->target.width),
                    2.0f / static_cast<float>(gState->target.height));
    }
    if (ink.features & (Ink::kTextured | Ink::kAnts)) glUniform2f(program.tiling, ink.tiling.x, ink.tiling.y);
    if (ink.features & Ink::kTextured) BindPicture(ink.texture, ink.isExact);
    if (ink.features & (Ink::kVisibility | Ink::kAnts)) glUniform1f(program.number, ink.number);
    if (ink.features & Ink::kNeon) {
        glUniform4f(program.emission, ink.emission.r, ink.emission.g, ink.emission.b, ink.emission.a);
    }
}

}  // namespace

// --- surfaces ------------------------------------------------------------------------------------------------------

Surface::Surface(int width, int height, bool halfFloat)
    : _width(width), _height(height), _isHalfFloat(halfFloat), _doubts(gState->doubts) {
    std::vector<SpareSurface>& spare = gState->spareSurfaces;
    const auto isAlike = [&](const SpareSurface& s) {
        return s.width == width && s.height == height && s.isHalfFloat == halfFloat;
    };
    if (const auto found = std::ranges::find_if(spare, isAlike); found != spare.end()) {
        _texture = found->texture;
        _framebuffer = found->framebuffer;
        spare.erase(found);
        return;
    }
    glGenTextures(1, &_texture);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, halfFloat ? GL_RGBA16F : GL_RGBA8, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
}

Surface::~Surface() {
    if (!Gpu::IsRunning()) return;
    std::vector<SpareSurface>& spare = gState->spareSurfaces;
    spare.push_back({_width, _height, _isHalfFloat, _texture, _framebuffer});
    if (spare.size() <= kMostSpareSurfaces) return;
    spare.front().Delete();
    spare.erase(spare.begin());
}

bool Surface::IsDoubtful() const { return _doubts < gState->doubts; }

// --- the device ----------------------------------------------------------------------------------------------------

void Gpu::Start() {
    gState = std::make_unique<State>();
    glGenSamplers(1, &gState->exactly);
    for (const GLenum which : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glSamplerParameteri(gState->exactly, which, GL_NEAREST);
    }
    for (const GLenum which : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glSamplerParameteri(gState->exactly, which, GL_CLAMP_TO_EDGE);
    }
    glGenVertexArrays(1, &gState->noArrays);
    glGenVertexArrays(1, &gState->looseArrays);
    glGenBuffers(1, &gState->looseVertices.handle);
    glGenBuffers(1, &gState->looseIndices.handle);
    glBindVertexArray(gState->looseArrays);
    glBindBuffer(GL_ARRAY_BUFFER, gState->looseVertices.handle);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gState->looseIndices.handle);
    DescribeVertices();
    glDisable(GL_FRAMEBUFFER_SRGB_EXT);  // some windows would brighten all colours
    glEnable(GL_SCISSOR_TEST);
    SetMix(Mix::Over);
}

void Gpu::Stop() {
    if (!gState) return;
    // What lives on takes its pixels home: the next device gets them again.
    while (!gState->textures.empty()) {
        const Texture& texture = **gState->textures.begin();
        if (texture._pixels.pixels.empty()) texture._pixels = Read(texture);
        Forget(texture);
    }
    while (!gState->meshes.empty()) Forget(**gState->meshes.begin());
    for (const Program& program : gState->programs) glDeleteProgram(program.handle);
    glDeleteProgram(gState->picture.handle);
    for (const auto& [shader, program] : gState->ownPrograms) glDeleteProgram(program);
    gState->layer.reset();
    for (const SpareSurface& surface : gState->spareSurfaces) surface.Delete();
    glDeleteSamplers(1, &gState->exactly);
    glDeleteVertexArrays(1, &gState->noArrays);
    glDeleteVertexArrays(1, &gState->looseArrays);
    glDeleteBuffers(1, &gState->looseVertices.handle);
    glDeleteBuffers(1, &gState->looseIndices.handle);
    gState.reset();
}

bool Gpu::IsRunning() { return gState != nullptr; }

const Gpu::Target& Gpu::GetTarget() { return gState->target; }

void Gpu::DrawInto(const Target& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, target.bottom, target.width, target.height);
    glScissor(0, target.bottom, target.width, target.height);
    gState->target = target;
}

void Gpu::BeginLayer() {
    const Target below = gState->belowLayer = gState->target;
    const int height = below.height * CountOnLayer();
    std::unique_ptr<Surface>& layer = gState->layer;
    if (!layer || layer->Width() != below.width || layer->Height() != height) {
        layer = std::make_unique<Surface>(below.width, height);
    }
    GoToOnLayer(0);
    SetMix(Mix::Brightest);
}

int Gpu::CountOnLayer() {
    constexpr int kPixels = 1 << 20, kTallest = 4096;
    const auto& [_, width, height, bottom] = gState->target;
    return std::clamp(kPixels / (width * height), 1, std::max(kTallest / height, 1));
}

void Gpu::GoToOnLayer(int number) {
    const Target& below = gState->belowLayer;
    DrawInto({gState->layer->Framebuffer(), below.width, below.height, number * below.height});
}

GLuint Gpu::LeaveLayer() {
    DrawInto(gState->belowLayer);
    SetMix(Mix::Over);
    return gState->layer->Texture();
}

Mat4 Gpu::PlacementFromLayer(int number) {
    const int count = gState->layer->Height() / gState->target.height;
    return Mat4::Pose({0, static_cast<float>(count - 1 - 2 * number)}, {}, {1, static_cast<float>(count), 1});
}

void Gpu::ClipTo(const Rect& pixels) {
    glScissor(static_cast<GLint>(pixels.x), static_cast<GLint>(pixels.y) + gState->target.bottom,
              static_cast<GLsizei>(pixels.width), static_cast<GLsizei>(pixels.height));
}

void Gpu::Clear(Color c) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::SetMix(Mix mix) {
    if (mix == Mix::Replace) {
        glDisable(GL_BLEND);  // a factor of zero isn't enough: what was never drawn may be no number
        return;
    }
    glEnable(GL_BLEND);
    glBlendEquation(mix == Mix::Brightest ? GL_MAX : GL_FUNC_ADD);
    glBlendFunc(GL_ONE, mix == Mix::Over ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);
}

GLuint Gpu::Use(const Texture& texture) {
    if (texture._pixels.pixels.empty()) return texture._handle;
    if (!texture._handle) {
        glGenTextures(1, &texture._handle);
        gState->textures.insert(&texture);
    }
    texture._pixels.Premultiply();
    glBindTexture(GL_TEXTURE_2D, texture._handle);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture._width, texture._height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texture._pixels.pixels.data());
    const bool mipmap = texture._filter == Filter::Mipmap;
    const GLint filter = texture._filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture._wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    if (mipmap) SendSmallerOnes(std::move(texture._pixels));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmap ? GL_LINEAR_MIPMAP_NEAREST : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    texture._pixels = {};
    return texture._handle;
}

void Gpu::Draw(const Mesh& mesh, int submesh, std::span<const IndexRange> ranges, const Mat4& toClip, const Ink& ink) {
    const Mesh::Submesh& part = mesh._submeshes[static_cast<size_t>(submesh)];
    if (part.indices.empty() || ranges.empty()) return;
    if (!mesh._arrays) {
        glGenVertexArrays(1, &mesh._arrays);
        glGenBuffers(1, &mesh._buffer.handle);
        glBindVertexArray(mesh._arrays);
        glBindBuffer(GL_ARRAY_BUFFER, mesh._buffer.handle);
        DescribeVertices();
        gState->meshes.insert(&mesh);
    } else {
        glBindVertexArray(mesh._arrays);
    }
    if (!part.buffer.handle) glGenBuffers(1, &part.buffer.handle);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, part.buffer.handle);

    glBindBuffer(GL_ARRAY_BUFFER, mesh._buffer.handle);
    Send(GL_ARRAY_BUFFER, mesh._buffer, std::span<const Vertex>(mesh._vertices));
    Send(GL_ELEMENT_ARRAY_BUFFER, part.buffer, std::span<const uint32_t>(part.indices));
    Prepare(toClip, ink);
    for (const IndexRange& range : ranges) {
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(range.first * sizeof(uint32_t)));
    }
}

void Gpu::SetLoose(std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
    glBindVertexArray(gState->looseArrays);
    glBindBuffer(GL_ARRAY_BUFFER, gState->looseVertices.handle);
    gState->looseVertices.sent = gState->looseIndices.sent = 0;
    Send(GL_ARRAY_BUFFER, gState->looseVertices, vertices);
    Send(GL_ELEMENT_ARRAY_BUFFER, gState->looseIndices, indices);
}

void Gpu::DrawLoose(size_t firstIndex, size_t count, const Mat4& toClip, const Ink& ink) {
    glBindVertexArray(gState->looseArrays);
    Prepare(toClip, ink);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)));
}

void Gpu::DrawPicture(GLuint texture, const Mat4& placement, bool isExact) {
    Program& program = gState->picture;
    if (!program.handle) program = MakeProgram("", kPictureVertexShader, kPictureFragmentShader);
    glBindVertexArray(gState->noArrays);
    glUseProgram(program.handle);
    glUniformMatrix4fv(program.toClip, 1, GL_FALSE, placement.columns.data());
    BindPicture(texture, isExact || placement == Mat4{});
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

GLuint Gpu::Use(const char* fragmentShader) {
    GLuint& program = gState->ownPrograms[fragmentShader];
    const bool isNew = !program;
    if (isNew) program = Link("", kWholeVertexShader, fragmentShader);
    glUseProgram(program);
    if (isNew) glUniformMatrix4fv(glGetUniformLocation(program, "toClip"), 1, GL_FALSE, Mat4{}.columns.data());
    return program;
}

void Gpu::UseSecond(GLuint texture) {
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, texture);
    glActiveTexture(GL_TEXTURE0);
}

void Gpu::DrawAll(GLuint texture, bool isExact) {
    glBindVertexArray(gState->noArrays);
    BindPicture(texture, isExact);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

Bitmap Gpu::Read(const Rect& pixels) {
    Bitmap bitmap(static_cast<int>(pixels.width), static_cast<int>(pixels.height));
    bitmap.premultiplied = true;
    glReadPixels(static_cast<GLint>(pixels.x), static_cast<GLint>(pixels.y), bitmap.width, bitmap.height, GL_RGBA,
                 GL_UNSIGNED_BYTE, bitmap.pixels.data());
    return bitmap;
}

Bitmap Gpu::Read(const Texture& texture) {
    if (!texture._handle) return Bitmap(texture._width, texture._height);
    GLint before = 0;
    GLuint framebuffer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture._handle, 0);
    const Bitmap bitmap = Read(Rect{0, 0, static_cast<float>(texture._width), static_cast<float>(texture._height)});
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
    glDeleteFramebuffers(1, &framebuffer);
    return bitmap;
}

void Gpu::Forget(const Texture& texture) {
    if (!gState || !texture._handle) return;
    glDeleteTextures(1, &texture._handle);
    texture._handle = 0;
    gState->textures.erase(&texture);
}

void Gpu::DeleteUnusedSurfaces() {
    std::erase_if(gState->spareSurfaces, [](SpareSurface& surface) {
        if (++surface.frames <= kFramesToKeepThem) return false;
        surface.Delete();
        return true;
    });
}

void Gpu::DoubtSurfaces() { ++gState->doubts; }

void Gpu::LetGo() {
    if (!gState) return;
    const Surface dot(1, 1);
    DrawInto(dot);
    Clear(kClear);
    glFlush();
}

void Gpu::Forget(const Mesh& mesh) {
    if (!gState || !mesh._arrays) return;
    glDeleteVertexArrays(1, &mesh._arrays);
    mesh._arrays = 0;
    auto drop = [](DeviceBuffer& buffer) {
        glDeleteBuffers(1, &buffer.handle);
        buffer = {};
    };
    drop(mesh._buffer);
    for (const Mesh::Submesh& part : mesh._submeshes) drop(part.buffer);
    gState->meshes.erase(&mesh);
}

}  // namespace quenrel
