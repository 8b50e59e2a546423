// Another player's stroke while it is drawn: the points that have arrived become a smooth line that grows from frame to
// frame. Only its new end costs anything, and all its memory serves the next stroke again.
#pragma once

#include <memory>

#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PointPlayout.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteStrokeBudget.h"

namespace quenrel {

class Mesh;

class RemoteLiveStroke {
public:
    // It stops growing at any of these, which are far beyond a hand, and within what a saved drawing may hold.
    static constexpr float kMostPoints = 45'000;  // of the smooth line
    static constexpr float kLongest = 4000;       // world units
    static constexpr float kMostInk = 3000;       // square units

    // `line` is empty and looks like `look`, which has no points.
    void Begin(std::unique_ptr<IReplayLineRenderer> line, LineDataForSave look, Vec3 start,
               const RemoteStrokeBudget& budget);
    bool IsUnderWay() const { return _line != nullptr; }

    void Append(std::span<const float> xs, std::span<const float> ys);  // as many x as y; shown by Update
    void Update();                                                      // once a frame
    bool HasCaughtUp() const { return _waiting.IsEmpty(); }
    Vec3 Tip() const { return _raw.empty() ? Vec3{} : Vec3(_raw.back(), _z); }

    // A short stroke takes on the very points that its author has. A longer one stays as it is.
    void CorrectIfShort(std::span<const float> xs, std::span<const float> ys);

    // Both take the line off the page. The record has all that has arrived, which may be too little for a line.
    LineDataForSave Finish();
    void Abandon();

private:
    void Restart(Vec2 start);
    bool Admit(Vec2 point);
    void Show();

    std::unique_ptr<IReplayLineRenderer> _line;
    std::shared_ptr<Mesh> _mesh;
    LineDataForSave _look;
    float _z = 0;
    RemoteStrokeBudget _budget;

    std::vector<Vec2> _batch;
    Vec2 _lastAdmitted;
    float _length = 0, _expectedPoints = 0;  // of all that was admitted
    PointPlayout _waiting;
    std::vector<Vec2> _raw;  // the points whose time has come
    StrokeCenterLine _center;

    size_t _rawShown = 0;
    double _nextRebuild = 0, _lastMoved = 0;  // unscaled time
};

}  // namespace quenrel
