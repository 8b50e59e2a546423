#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "Engine/Scene/Template.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

// Lets an emoji rise over the screen as a wave of copies, which no touch notices. Weaker devices get smaller waves,
// and fewer of them.
class EmojiRainSpawner : public Component {
public:
    // Seconds, canvas units and degrees.
    int _count = 24;
    float _spawnInterval = 0.03f;
    int _prewarmCount = 32;
    float _startOffsetY = -120, _endOffsetY = 160;  // from the area's lower and upper edge
    float _riseMin = 1, _riseMax = 1.8f;
    float _xPadding = 40;
    float _sizeMin = 40, _sizeMax = 90;
    float _fadeIn = 0.12f, _fadeOut = 0.25f;
    float _popScale = 1.15f;
    float _rotMin = -20, _rotMax = 20;
    FIELDS(_area, _emojiPrefab, _emojiSprites, _count, _spawnInterval, _prewarmCount, _startOffsetY, _endOffsetY,
           _riseMin, _riseMax, _xPadding, _sizeMin, _sizeMax, _fadeIn, _fadeOut, _popScale, _rotMin, _rotMax)

    int EmojiCount() const { return static_cast<int>(_emojiSprites.size()); }
    void Play(int emojiId);  // dropped when it comes too soon after the last one; an unknown id is a warning

    void OnCreated() override;

private:
    int WaveSize() const;
    Routine Wave(std::shared_ptr<Sprite> sprite);
    void Spawn(const std::shared_ptr<Sprite>& sprite);
    Image* Make();
    Image* Take();
    void Return(Image& image);

    Ref<Rectangle> _area;
    TemplateRef _emojiPrefab;
    std::vector<std::shared_ptr<Sprite>> _emojiSprites;  // by id, which other players' games know too
    std::deque<Ref<Image>> _pool;
    RoutineHandle _routine;
    double _lastPlayTime = -999;
};

}  // namespace quenrel
