#include "Game/DrawScripts/Meshes/MeshStampGeometryBuffer.h"

#include <bit>

#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

constexpr float kEps = 1e-6f;
constexpr float kSmallest = 1e-4f;  // of widths and steps
constexpr float kSmallestWidthMul = 0.001f;
constexpr float kEndStampDistance = 0.35f;  // in steps: closer to the end no further stamp is needed

// A value in 0..1 that a stamp keeps for ever. Exact 32-bit arithmetic, so that it is the same on every device.
float Hash01(uint32_t index, uint32_t seed) {
    uint32_t x = index ^ (seed + 0x9E3779B9u + (index << 6) + (index >> 2));
    x *= 0x85EBCA6Bu;
    x ^= x >> 13;
    x *= 0xC2B2AE35u;
    return static_cast<float>((x >> 16) ^ (x & 0xFFFFFFu)) / 16777215.0f;
}

// Not-a-number counts as the fallback.
float Within(float value, float low, float high, float fallback) {
    return std::isnan(value) ? fallback : std::clamp(value, low, high);
}

BrushStampSettings Normalized(BrushStampSettings s, const StampAdaptiveQualityProfile& profile) {
    s.spacingWidthMul = std::max(s.spacingWidthMul > 0 ? s.spacingWidthMul : 0.28f, profile.minSpacingWidthMul);
    s.jitterWidthMul = Within(s.jitterWidthMul, 0, profile.jitterWidthMulCap, 0);
    s.sizeJitter = Within(s.sizeJitter, 0, profile.sizeJitterCap, 0);
    s.rotationJitterDeg = Within(s.rotationJitterDeg, 0, profile.rotationJitterDegCap, 0);
    s.alphaMax = Within(s.alphaMax, 0, 1, 1);
    if (s.alphaMax <= 0) s.alphaMax = 1;
    s.alphaMin = std::min(Within(s.alphaMin, 0, 1, 1), s.alphaMax);
    if (s.randomSeed == 0) s.randomSeed = 12345;
    return s;
}

}  // namespace

StampDeviceTier MeshStampGeometryBuffer::GetCurrentDeviceTier() {
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return StampDeviceTier::Low;
        case PerformanceLevel::Medium:
            return StampDeviceTier::Mid;
        default:
            return StampDeviceTier::High;
    }
}

StampMeshBuildQuality MeshStampGeometryBuffer::ResolveLiveQualityForCurrentDevice() {
    switch (GetCurrentDeviceTier()) {
        case StampDeviceTier::Low:
            return StampMeshBuildQuality::LiveLow;
        case StampDeviceTier::Mid:
            return StampMeshBuildQuality::LiveMid;
        default:
            return StampMeshBuildQuality::LiveHigh;
    }
}

StampMeshBuildQuality MeshStampGeometryBuffer::ResolveFinalQualityForCurrentDevice() {
    switch (GetCurrentDeviceTier()) {
        case StampDeviceTier::Low:
            return StampMeshBuildQuality::DeviceFinalLow;
        case StampDeviceTier::Mid:
            return StampMeshBuildQuality::DeviceFinalMid;
        default:
            return StampMeshBuildQuality::DeviceFinalHigh;
    }
}

void MeshStampGeometryBuffer::Upload(MeshStroke* stroke, std::span<const Vec2> center, const Look& look,
                                     const BrushStampSettings& settings, std::span<const float> widthMul,
                                     size_t unchanged) {
    const auto& profile = StampAdaptiveQualityProfile::Resolve(look.lineType, look.quality);
    const Layer layer{Normalized(settings, profile), std::max(look.width, kSmallest), look.color, profile.maxStamps};
    Build(stroke, center, {&layer, 1}, look.z, look.width, widthMul, unchanged);
}

void MeshStampGeometryBuffer::UploadLayers(MeshStroke* stroke, std::span<const Vec2> center, const Look& look,
                                           std::span<const BrushStampLayerSettings> layers,
                                           std::span<const float> widthMul, size_t unchanged) {
    const auto& profile = StampAdaptiveQualityProfile::Resolve(look.lineType, look.quality);
    std::array<Layer, kMaxLayers> taken;
    size_t count = 0;
    for (const BrushStampLayerSettings& layer : layers) {
        if (!layer.enabled) continue;
        Layer& l = taken[count++];
        l.settings = Normalized(layer.stampSettings, profile);
        l.settings.randomSeed = static_cast<int32_t>(static_cast<uint32_t>(l.settings.randomSeed) +
                                                     static_cast<uint32_t>(layer.randomSeedOffset));
        l.width = std::max(look.width, kSmallest) * std::min(std::max(layer.widthMul, 0.01f), profile.layerWidthMulCap);
        l.color = look.color.WithAlpha(look.color.a * (layer.alphaMul > 0 ? std::min(layer.alphaMul, 2.0f) : 1));
        l.budget = profile.maxStampsPerLayer;
        if (count == static_cast<size_t>(profile.maxLayeredStampLayers)) break;
    }
    Build(stroke, center, {taken.data(), count}, look.z, 1.5f * look.width, widthMul, unchanged);
}

bool MeshStampGeometryBuffer::CanGoOn(const MeshStroke& stroke) const {
    return _built == &stroke && _builtVersion == stroke.Mesh()->Version();
}

void MeshStampGeometryBuffer::Build(MeshStroke* stroke, std::span<const Vec2> center, std::span<const Layer> layers,
                                    float z, float widestStamp, std::span<const float> widthMul, size_t unchanged) {
    if (!stroke) return;
    stroke->EnsureMesh();
    if (center.empty() || layers.empty()) return stroke->Clear();
    Mesh& mesh = *stroke->Mesh();

    const bool goesOn = CanGoOn(*stroke) && z == _z && widthMul.empty() && std::ranges::equal(layers, _layers);
    size_t first = goesOn && unchanged > 1 ? std::min(unchanged, _progress.size()) - 1 : 0;
    _z = z;
    _layers.assign(layers.begin(), layers.end());
    _widthMul = widthMul.size() < center.size() ? std::span<const float>{} : widthMul;

    float length = first > 0 ? _progress[first].walked : 0;
    for (size_t i = first; i + 1 < center.size(); ++i) length += Distance(center[i], center[i + 1]);
    const bool isSpread = ChooseSteps(length);
    if (isSpread) first = 0;

    _now = first > 0 ? _progress[first] : Progress{.min = center[0], .max = center[0]};
    const Progress from = _now;
    _progress.resize(center.size());
    for (size_t i = first; i < center.size(); ++i) AddSegment(center, i);
    AddEnd(center);

    mesh.SetVertices({_vertices.data() + from.vertices, _now.vertices - from.vertices}, from.vertices);
    for (size_t i = 0; i < _layers.size(); ++i) {
        const size_t fromIndex = 6 * from.layers[i].stamps, count = 6 * _now.layers[i].stamps - fromIndex;
        mesh.SetIndices({_indices[i].data() + fromIndex, count}, static_cast<int>(i), fromIndex);
    }
    const BrushStampSettings& settings = _layers[0].settings;
    const Vec2 reach = Vec2{1, 1} * (widestStamp * (1.25f + settings.jitterWidthMul + settings.sizeJitter));
    mesh.SetBounds({Vec3(_now.min - reach, z - 0.005f), Vec3(_now.max + reach, z + 0.005f)});
    _built = isSpread || !_widthMul.empty() ? nullptr : stroke;
    _builtVersion = mesh.Version();
}

// True when a layer would run out of stamps before the end: they are spread over the whole length instead.
bool MeshStampGeometryBuffer::ChooseSteps(float length) {
    bool isSpread = false;
    for (size_t i = 0; i < _layers.size(); ++i) {
        const Layer& layer = _layers[i];
        _steps[i] = std::max(layer.width * layer.settings.spacingWidthMul, kSmallest);
        if (std::ceil(length / _steps[i]) + 2 <= static_cast<float>(layer.budget)) continue;
        _steps[i] = length / static_cast<float>(std::max(layer.budget, 2) - 1);
        isSpread = true;
    }
    return isSpread;
}

void MeshStampGeometryBuffer::AddSegment(std::span<const Vec2> center, size_t index) {
    _progress[index] = _now;
    const Vec2 p = center[index];
    if (IsFinite(p)) {
        _now.min = {std::min(_now.min.x, p.x), std::min(_now.min.y, p.y)};
        _now.max = {std::max(_now.max.x, p.x), std::max(_now.max.y, p.y)};
    }
    if (index + 1 == center.size()) return;
    const Vec2 way = center[index + 1] - p;
    const float length = way.Length();
    if (!(length > kEps)) return;
    const float end = _now.walked + length;
    for (size_t i = 0; i < _layers.size(); ++i) {
        auto& layer = _now.layers[i];
        for (; layer.next <= end + kEps && layer.stamps < static_cast<uint32_t>(_layers[i].budget);
             layer.next += _steps[i]) {
            const float t = Clamp01((layer.next - _now.walked) / length);
            AddStamp(i, p + way * t, way / length, WidthMulAt(index, t));
        }
    }
    _now.walked = end;
}

// The line ends with a stamp, unless there is one close by. A dot is one stamp.
void MeshStampGeometryBuffer::AddEnd(std::span<const Vec2> center) {
    const Vec2 end = center.back(), way = center.size() > 1 ? end - center[center.size() - 2] : Vec2{};
    const Vec2 direction = way.Length() > kEps ? way / way.Length() : Vec2{1, 0};
    for (size_t i = 0; i < _layers.size(); ++i) {
        const auto& layer = _now.layers[i];
        const bool isClose = layer.stamps > 0 && Distance(layer.last, end) <= kEndStampDistance * _steps[i];
        if (isClose || layer.stamps >= static_cast<uint32_t>(_layers[i].budget)) continue;
        AddStamp(i, end, direction, WidthMulAt(center.size() - 1, 1));
    }
}

void MeshStampGeometryBuffer::AddStamp(size_t layerIndex, Vec2 p, Vec2 direction, float widthMul) {
    const Layer& layer = _layers[layerIndex];
    const BrushStampSettings& s = layer.settings;
    const uint32_t number = _now.layers[layerIndex].stamps++;
    _now.layers[layerIndex].last = p;
    const auto chance = [&](uint32_t salt) { return Hash01(number, static_cast<uint32_t>(s.randomSeed) + salt); };
    const auto aroundZero = [&](uint32_t salt) { return 2 * chance(salt) - 1; };

    const float width = std::max(layer.width * widthMul, kSmallest);
    const float half = width * std::max(1 + aroundZero(11) * s.sizeJitter, 0.01f) * 0.5f;
    const Vec2 center = p + direction.Perpendicular() * (width * aroundZero(23) * s.jitterWidthMul);
    const float turn = aroundZero(37) * s.rotationJitterDeg * kDegToRad;
    const float alpha = Lerp(s.alphaMin, s.alphaMax, chance(53));
    const Vec2 straight = s.alignToStroke ? direction : Vec2{1, 0};
    const Vec2 a = (straight * std::cos(turn) + straight.Perpendicular() * std::sin(turn)) * half,
               b = a.Perpendicular();

    const uint32_t first = _now.vertices;
    if (_vertices.size() < first + 4) _vertices.resize(std::bit_ceil(first + 4));
    const Rgba8 color = Rgba8::From(layer.color.WithAlpha(layer.color.a * alpha));
    _vertices[first] = {Vec3(center - a - b, _z), {0, 0}, color, {}};
    _vertices[first + 1] = {Vec3(center - a + b, _z), {0, 1}, color, {}};
    _vertices[first + 2] = {Vec3(center + a + b, _z), {1, 1}, color, {}};
    _vertices[first + 3] = {Vec3(center + a - b, _z), {1, 0}, color, {}};
    _now.vertices += 4;

    std::vector<uint32_t>& indices = _indices[layerIndex];
    if (indices.size() < 6 * (number + 1)) indices.resize(std::bit_ceil(6 * (number + 1)));
    uint32_t* index = indices.data() + 6 * number;
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) *index++ = first + corner;
}

float MeshStampGeometryBuffer::WidthMulAt(size_t segment, float t) const {
    if (_widthMul.empty()) return 1;
    const auto at = [this](size_t i) {
        return std::max(kSmallestWidthMul, _widthMul[std::min(i, _widthMul.size() - 1)]);
    };
    return Lerp(at(segment), at(segment + 1), t);
}

}  // namespace quenrel
