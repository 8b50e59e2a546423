// Draws the stamps that the textured brushes are made of, and a stroke of each brush for the list of brushes.
// To be run after a change here.
//
// Stamps are white: a stroke's colour comes from its vertices. What matters is how strong they are where.
#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/BrushHudService.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Tools/Art/ArtTools.h"

namespace quenrel {

namespace {

constexpr int kSize = 128, kLowSize = 32, kPaperSize = 256;

// To the eye, and on black: whenever the painter changes, pixels move by up to ten of 255 levels.
bool LookTheSame(Rgba8 one, Rgba8 other) {
    const auto near = [&](uint8_t Rgba8::* channel) {
        return std::abs(one.*channel * one.a - other.*channel * other.a) <= 16 * 255;
    };
    return near(&Rgba8::r) && near(&Rgba8::g) && near(&Rgba8::b);
}

// One that looks the same stays, or its file would seem to have changed.
void Save(const Path& file, const Bitmap& picture) {
    const std::optional<Bitmap> present = DecodePng(Files::TryRead(file).value_or(""));
    if (present && present->width == picture.width && std::ranges::equal(present->pixels, picture.pixels, LookTheSame))
        return;
    Files::WriteAtomically(file, EncodePng(picture));
}

float Edge(float from, float to, float value) { return SmoothStep((value - from) / (to - from)); }

// Layers of noise, each half as large and half as strong as the one before.
float Cloud(Vec2 p, float seed) {
    float sum = 0, weight = 0.5f;
    for (int octave = 0; octave < 4; ++octave, weight *= 0.5f, p *= 2)
        sum += weight * PerlinNoise(p.x + seed, p.y - seed);
    return sum / 0.9375f;
}

// `strength` is asked at places from -1 to 1 in both directions.
template <class Strength>
Bitmap Stamp(int size, Strength strength) {
    Bitmap stamp(size, size);
    constexpr int kSamples = 3;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            float sum = 0;
            for (int i = 0; i < kSamples * kSamples; ++i) {
                const Vec2 inPixel{static_cast<float>(i % kSamples) + 0.5f, static_cast<float>(i / kSamples) + 0.5f};
                const Vec2 pixel = Vec2{static_cast<float>(x), static_cast<float>(y)} + inPixel / kSamples;
                sum += Clamp01(strength(pixel * (2 / static_cast<float>(size)) - Vec2{1, 1}));
            }
            stamp.At(x, y) = Rgba8::From({1, 1, 1, sum / (kSamples * kSamples)});
        }
    }
    return stamp;
}

// --- the paper ---------------------------------------------------------------------------------------------------

// How high it is, every height equally often, so that a stroke of half the strength reaches half of it. It repeats.
Bitmap Paper() {
    std::vector<float> heights;
    for (int y = 0; y < kPaperSize; ++y) {
        for (int x = 0; x < kPaperSize; ++x) {
            // A walk on two circles: noise on them has no seam.
            const float u = static_cast<float>(x) / kPaperSize, v = static_cast<float>(y) / kPaperSize;
            const auto blended = [&](auto noise) {
                const float a = Lerp(noise(u, v), noise(u - 1, v), u),
                            b = Lerp(noise(u, v - 1), noise(u - 1, v - 1), u);
                return Lerp(a, b, v);
            };
            heights.push_back(blended([](float s, float t) {
                return Cloud(Vec2{s, t} * 30, 7) + 0.35f * Cloud(Vec2{s * 11, t * 15}, 19) +
                       0.2f * Cloud(Vec2{s, t} * 4, 3);
            }));
        }
    }
    std::vector<float> sorted = heights;
    std::ranges::sort(sorted);
    Bitmap paper(kPaperSize, kPaperSize);
    for (size_t i = 0; i < heights.size(); ++i) {
        const auto rank = std::ranges::lower_bound(sorted, heights[i]) - sorted.begin();
        paper.pixels[i] = Rgba8::From({1, 1, 1, static_cast<float>(rank) / static_cast<float>(sorted.size())});
    }
    return paper;
}

// --- the stamps --------------------------------------------------------------------------------------------------

float Pencil(Vec2 p) { return 0.86f * Edge(1, 0.5f, p.Length()); }

float Soft(Vec2 p) { return Edge(1, 0.4f, p.Length()); }

float Crayon(Vec2 p) {
    const float edge = Cloud(p * 3, 29);
    return 0.84f * Edge(0.98f, 0.8f, p.Length() + 0.3f * (edge - 0.5f));
}

// A flat felt tip with rounded corners.
float Highlighter(Vec2 p) {
    const Vec2 out{std::max(std::abs(p.x) - 0.4f, 0.0f), std::max(std::abs(p.y) - 0.75f, 0.0f)};
    return Edge(0.22f, 0.17f, out.Length());
}

float Charcoal(Vec2 p) {
    const float lumps = Cloud(p * 2.5f, 53);
    return 0.82f * Edge(1, 0.3f, p.Length() + 0.3f * (lumps - 0.5f));
}

float Wash(Vec2 p) { return Edge(1, 0.6f, p.Length() + 0.3f * (Cloud(p * 1.5f, 67) - 0.5f)); }

// Droplets, more and larger ones towards the middle.
struct Spray {
    struct Drop {
        Vec2 place;
        float radius;
    };
    std::vector<Drop> drops;
    Spray() {
        Random::Seed(5);
        for (int i = 0; i < 90; ++i) {
            const float far = std::sqrt(-std::log(1 - 0.97f * Random::Value())) * 0.5f,
                        angle = Random::Range(0.0f, 2 * kPi);
            const float radius = Random::Range(0.018f, 0.05f) * (1.15f - 0.5f * far);
            if (far + radius < 0.98f) drops.push_back({Vec2{std::cos(angle), std::sin(angle)} * far, radius});
        }
    }
    float operator()(Vec2 p) const {
        float strength = 0;
        for (const Drop& drop : drops) {
            strength = std::max(strength, Edge(drop.radius, drop.radius * 0.6f, Distance(p, drop.place)));
        }
        return strength;
    }
};

template <class Strength>
void Write(const std::string& name, Strength strength) {
    Save("Resources/Brushes/Stamps/" + name + ".png", Stamp(kSize, strength));
    Save("Resources/Pencil Stamps/" + name + "_Low.png", Stamp(kLowSize, strength));
}

// --- the previews ------------------------------------------------------------------------------------------------

// The brush's own stroke, white on nothing: whoever shows it gives it a colour.
void WritePreview(LineDrawnType brush, ILineTypeSettingsService& lineTypes) {
    constexpr float kHalfHeight = 0.36f, kAspect = 3;
    Node& page = Node::Create("Preview");
    auto& camera = page.Add<Camera>();
    camera.orthographicSize = kHalfHeight;
    camera.background = kClear;
    auto& stroke = page.Add<LineMeshRenderer>();
    stroke.ApplySettings(*lineTypes.CreateRuntime(brush, kWhite, 0.2f, LineAnimationType::None), 0);
    std::vector<Vec3> wave;
    for (float x = -0.85f; x < 0.86f; x += 0.02f) wave.push_back({x, 0.13f * std::sin(x * 3.6f)});
    stroke.SetPositions(wave);
    RenderTarget target(static_cast<int>(160 * kAspect), 160);
    camera.Render(target);
    Save("Resources/" + LineDrawnTypeUiNames::GetBrushPreviewPath(brush) + ".png", target.Read());
    page.Destroy();
}

}  // namespace

void MakeBrushArt(CommandLine& line) {
    line.Read(0, 0);
    std::filesystem::current_path(Resources::Folder().parent_path());
    Write("Pencil", Pencil);
    Write("Soft", Soft);
    Write("Crayon", Crayon);
    Write("Highlighter", Highlighter);
    Write("Charcoal", Charcoal);
    Write("Spray", Spray());
    Write("Wash", Wash);
    Save("Resources/Brushes/Paper.png", Paper());

    Resources::Open("Resources");  // anew, with what was just written
    const FrameLoop loop(OpenOffscreen(480, 160));
    DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
    AssetProvider assets(nullptr);
    LineTypeSettingsService lineTypes(&assets);
    lineTypes.Load();
    BrushHudService brushes(&assets);
    for (const BrushHudOptionSO* brush : brushes.GetStepDrawingOptions()) {
        WritePreview(brush->LineType(), lineTypes);
    }
}

}  // namespace quenrel
