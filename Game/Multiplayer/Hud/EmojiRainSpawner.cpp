#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/UI/Motion.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

float SecondsBetweenWaves() {
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return 0.9f;
        case PerformanceLevel::Medium:
            return 0.55f;
        default:
            return 0.3f;
    }
}

}  // namespace

void EmojiRainSpawner::OnCreated() {
    if (!_area) _area = Rectangle::Of(GetNode());
    if (!_area || !_emojiPrefab) return;
    for (int i = 0; i < std::max(_prewarmCount, 1); ++i) Return(*Make());
}

void EmojiRainSpawner::Play(int emojiId) {
    if (!_area || !_emojiPrefab) return LogWarning("[EmojiRainSpawner] Missing prefab or area!");
    if (emojiId < 0 || emojiId >= EmojiCount() || !_emojiSprites[emojiId]) {
        return LogWarning("[EmojiRainSpawner] No sprite for emojiId=" + std::to_string(emojiId));
    }
    if (Time::UnscaledNow() - _lastPlayTime < SecondsBetweenWaves()) return;
    _lastPlayTime = Time::UnscaledNow();
    StopRoutine(_routine);
    _routine = StartRoutine(Wave(_emojiSprites[emojiId]));
}

int EmojiRainSpawner::WaveSize() const {
    const auto thinned = [this](float share, int least) {
        return std::max(RoundHalfEven(share * static_cast<float>(_count)), least);
    };
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return thinned(0.45f, 6);
        case PerformanceLevel::Medium:
            return thinned(0.7f, 10);
        default:
            return _count;
    }
}

Routine EmojiRainSpawner::Wave(std::shared_ptr<Sprite> sprite) {
    for (int left = WaveSize(); left > 0; --left) {
        Spawn(sprite);
        co_await Seconds{_spawnInterval};  // a frame at least
    }
}

void EmojiRainSpawner::Spawn(const std::shared_ptr<Sprite>& sprite) {
    Image& image = *Take();
    Node& node = image.GetNode();
    Rectangle& place = *Rectangle::Of(node);
    const Vec2 half = _area->Size() * 0.5f;  // the images hang on the area's middle
    const float rise = Random::Range(_riseMin, _riseMax);
    // Its size is a scale, so that the emoji is rasterised once for a wave, and not once for each of its copies.
    const float scale = Random::Range(_sizeMin, _sizeMax) / _sizeMax;

    image.SetSprite(sprite);
    image.SetColor(kWhite.WithAlpha(0));
    place.SetSize({_sizeMax, _sizeMax});
    place.SetAnchoredPosition({Random::Range(_xPadding - half.x, half.x - _xPadding), _startOffsetY - half.y});
    node.SetLocalRotation(Quat::AboutZ(Random::Range(_rotMin, _rotMax)));
    node.SetLocalScale(Vec3{scale, scale, scale} * 0.9f);

    MakeSequence()
        .Append(ScaleTo(node, scale * _popScale, 0.12f).Ease(Easing::OutBack))
        .Append(ScaleTo(node, scale, 0.1f).Ease(Easing::InOutSine))
        .Insert(0, MoveYTo(place, half.y + _endOffsetY, rise))
        .Insert(0, FadeTo(image, 1, _fadeIn))
        .Insert(std::max(rise - _fadeOut, 0.0f), FadeTo(image, 0, _fadeOut))
        .BoundTo(node, false)
        .OnComplete([this, &image] { Return(image); });
}

// --- the pool -----------------------------------------------------------------------------------------------------

Image* EmojiRainSpawner::Make() { return &_emojiPrefab->Instantiate(&_area->GetNode()).GetOrAdd<Image>(); }

Image* EmojiRainSpawner::Take() {
    Image* image = nullptr;
    for (; !image && !_pool.empty(); _pool.pop_front()) image = _pool.front().Get();
    if (!image) image = Make();
    image->GetNode().SetActive(true);
    return image;
}

void EmojiRainSpawner::Return(Image& image) {
    image.SetSprite(nullptr);
    image.GetNode().SetActive(false);
    _pool.emplace_back(&image);
}

}  // namespace quenrel
