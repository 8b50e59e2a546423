#include "Engine/Graphics/Painting/Glow.h"

#include "Engine/Graphics/Painting/Damage.h"

namespace quenrel {

namespace {

// How wide the halos are, in world units, so that small pictures shine like large ones.
constexpr float kNarrow = 0.07f, kWide = 0.24f;
// A blur of this many pixels is right for its 13 taps, which cost only 7 because each but the first lies between two
// pixels and gets both.
constexpr float kPixels = 2;
constexpr int kPairs = 3;

constexpr const char* kBrighten = R"(
in vec2 at;
uniform sampler2D picture;
uniform vec2 pixel;  // of the smaller picture
out vec4 result;
vec3 bright(vec2 offset) { return max(texture(picture, at + offset * pixel).rgb - 1.0, 0.0); }
void main() {
    vec2 side = vec2(0.25, -0.25);
    result = vec4((bright(side.xx) + bright(side.yy) + bright(side.xy) + bright(side.yx)) * 0.25, 1);
}
)";
constexpr const char* kBlur = R"(
in vec2 at;
uniform sampler2D picture;
uniform vec2 pixel;    // one step along the way
uniform vec2 taps[3];  // how many steps away, and how much it weighs
out vec4 result;
void main() {
    float rest = 1.0;
    vec3 sum = vec3(0);
    for (int i = 0; i < 3; ++i) {
        vec2 away = taps[i].x * pixel;
        sum += taps[i].y * (texture(picture, at + away).rgb + texture(picture, at - away).rgb);
        rest -= 2.0 * taps[i].y;
    }
    result = vec4(sum + rest * texture(picture, at).rgb, 1);
}
)";
// How much of the dark is left where the light falls.
constexpr const char* kShade = R"(
in vec2 at;
uniform sampler2D picture;  // narrow
uniform sampler2D wide;
out vec4 result;
void main() { result = vec4(exp(-0.2 * texture(picture, at).rgb - 0.45 * texture(wide, at).rgb), 1); }
)";
// What is too bright for the screen keeps its hue and turns white in its middle. Light makes nothing darker.
constexpr const char* kCompose = R"(
in vec2 at;
uniform sampler2D picture;
uniform sampler2D shade;
out vec4 result;
void main() {
    vec3 ink = texture(picture, at).rgb;
    float strength = max(max(ink.r, ink.g), max(ink.b, 1.0));
    ink = mix(ink / strength, vec3(1), 0.85 - 0.85 / strength);
    result = vec4(1.0 - (1.0 - ink) * texture(shade, at).rgb, 1);
}
)";

// Pairs of neighbouring taps of a bell curve, each pair as one tap in between.
std::array<Vec2, kPairs> Taps(float deviation) {
    auto weight = [=](int i) {
        const float x = static_cast<float>(i) / std::max(deviation, 0.1f);
        return std::exp(-0.5f * x * x);
    };
    float sum = weight(0);
    for (int i = 1; i <= 2 * kPairs; ++i) sum += 2 * weight(i);
    std::array<Vec2, kPairs> taps;
    for (int i = 0; i < kPairs; ++i) {
        const float near = weight(2 * i + 1), far = weight(2 * i + 2), both = std::max(near + far, 1e-9f);
        taps[static_cast<size_t>(i)] = {static_cast<float>(2 * i + 1) + far / both, both / sum};
    }
    return taps;
}

Rect Scaled(const Rect& part, const Surface& from, const Surface& to) {
    const float x = static_cast<float>(to.Width()) / static_cast<float>(from.Width());
    const float y = static_cast<float>(to.Height()) / static_cast<float>(from.Height());
    const Vec2 min{std::floor(part.x * x) - 1, std::floor(part.y * y) - 1};
    const Vec2 max{std::ceil((part.x + part.width) * x) + 1, std::ceil((part.y + part.height) * y) + 1};
    const Rect all{0, 0, static_cast<float>(to.Width()), static_cast<float>(to.Height())};
    return Rect::Between(min, max).Intersection(all);
}

}  // namespace

Surface& Glow::World(const View& view) {
    auto fit = [](std::unique_ptr<Surface>& surface, int width, int height) {
        width = std::max(width, 1);
        height = std::max(height, 1);
        if (surface && surface->Width() == width && surface->Height() == height) return;
        surface = std::make_unique<Surface>(width, height, true);
    };
    fit(_world, view.width, view.height);
    // So much smaller that the halo is a few pixels wide; by powers of two, so that a moving camera keeps them.
    const float exact = kNarrow * view.PixelsPerUnit() / kPixels;
    const int scale = 1 << std::clamp(static_cast<int>(std::round(std::log2(std::max(exact, 1.0f)))), 0, 5);
    for (auto* surface : {&_bright, &_across, &_narrow}) fit(*surface, view.width / scale, view.height / scale);
    if (!_shade || _shade->Width() != _narrow->Width() || _shade->Height() != _narrow->Height()) {
        _shade = std::make_unique<Surface>(_narrow->Width(), _narrow->Height());
    }
    for (auto* surface : {&_wideAcross, &_wide}) fit(*surface, view.width / (2 * scale), view.height / (2 * scale));
    return *_world;
}

float Glow::Reach(const View& view) const { return 2.5f * kWide * view.PixelsPerUnit(); }

void Glow::Update(const View& view, const Rect& part) {
    Gpu::SetMix(Mix::Replace);
    auto pass = [&](const Surface& from, const Surface& to, const char* shader, Vec2 step, float deviation) {
        Gpu::DrawInto(to);
        Gpu::ClipTo(Scaled(part, *_world, to));
        const GLuint program = Gpu::Use(shader);
        glUniform2f(glGetUniformLocation(program, "pixel"), step.x / static_cast<float>(to.Width()),
                    step.y / static_cast<float>(to.Height()));
        if (deviation > 0) glUniform2fv(glGetUniformLocation(program, "taps"), kPairs, &Taps(deviation)[0].x);
        Gpu::DrawAll(from.Texture());
    };
    const float pixels = view.PixelsPerUnit() * static_cast<float>(_narrow->Width()) / static_cast<float>(view.width);
    pass(*_world, *_bright, kBrighten, {1, 1}, 0);
    pass(*_bright, *_across, kBlur, {1, 0}, kNarrow * pixels);
    pass(*_across, *_narrow, kBlur, {0, 1}, kNarrow * pixels);
    pass(*_narrow, *_wideAcross, kBlur, {1, 0}, kWide * pixels / 2);
    pass(*_wideAcross, *_wide, kBlur, {0, 1}, kWide * pixels / 2);
    Gpu::UseSecond(_wide->Texture());
    glUniform1i(glGetUniformLocation(Gpu::Use(kShade), "wide"), 1);
    pass(*_narrow, *_shade, kShade, {1, 1}, 0);
    Gpu::SetMix(Mix::Over);
}

void Glow::Paint(const Rect& part) {
    Gpu::ClipTo(part);
    Gpu::SetMix(Mix::Replace);
    Gpu::UseSecond(_shade->Texture());
    glUniform1i(glGetUniformLocation(Gpu::Use(kCompose), "shade"), 1);
    Gpu::DrawAll(_world->Texture(), true);
    Gpu::SetMix(Mix::Over);
}

}  // namespace quenrel
