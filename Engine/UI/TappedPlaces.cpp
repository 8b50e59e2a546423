#include "Engine/UI/TappedPlaces.h"

#include "Engine/Base/Time.h"
#include "Engine/UI/Canvas.h"

namespace quenrel {

namespace {

constexpr float kSlop = 40;           // canvas units
constexpr double kBetweenTaps = 0.6;  // seconds; who waits longer has seen what is there now

bool IsRecent(double time) { return Time::UnscaledNow() - time < kBetweenTaps; }

}  // namespace

bool TappedPlaces::IsSame(Vec2 pixel, Vec2 other) { return Distance(pixel, other) < kSlop * Canvas::PixelsPerUnit(); }

void TappedPlaces::Add(Vec2 pixel, const Ref<Node>& widget) {
    std::erase_if(_places, [&](const Place& place) {
        return !IsRecent(place.time) || (IsSame(place.pixel, pixel) && place.widget == widget);
    });
    _places.push_back({pixel, widget, Time::UnscaledNow()});
}

void TappedPlaces::TappedAgain(Vec2 pixel) {
    for (Place& place : _places) {
        if (IsSame(place.pixel, pixel) && IsRecent(place.time)) place.time = Time::UnscaledNow();
    }
}

void TappedPlaces::Forget(Vec2 pixel) {
    std::erase_if(_places, [&](const Place& place) { return IsSame(place.pixel, pixel); });
}

bool TappedPlaces::IsMeant(Vec2 pixel, const Node& widget) const {
    bool isForAnother = false;
    for (const Place& place : _places) {
        if (!IsSame(place.pixel, pixel) || !IsRecent(place.time)) continue;
        if (place.widget == &widget) return true;
        isForAnother = true;
    }
    return !isForAnother;
}

}  // namespace quenrel
