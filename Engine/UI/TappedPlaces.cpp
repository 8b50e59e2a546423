/*
 * Remembers which widget took a tap at which place and decides from that whether a later tap there
 * may count for another. Add notes a tap that was taken, TappedAgain prolongs the wait, and
 * IsMeant only asks. All times are unscaled.
 */
#include "Engine/UI/TappedPlaces.h"

#include "Engine/Base/Time.h"
#include "Engine/UI/Canvas.h"

namespace quenrel {

namespace {

constexpr float kSlop = 40;  // canvas units
// Seconds: to see what is there now, and between the taps of a child who drums.
constexpr double kToSee = 0.6, kDrumming = 0.35;

bool IsWithin(double seconds, double time) { return Time::UnscaledNow() - time < seconds; }

}  // namespace

bool TappedPlaces::IsSame(Vec2 pixel, Vec2 other) { return Distance(pixel, other) < kSlop * Canvas::PixelsPerUnit(); }

void TappedPlaces::Add(Vec2 pixel, const Ref<Node>& widget) {
    // Drops what is out of date, and this widget's older entry here, so that its two times start
    // afresh.
    std::erase_if(_places, [&](const Place& place) {
        return !IsWithin(kToSee, place.last) || (IsSame(place.pixel, pixel) && place.widget == widget);
    });
    const double now = Time::UnscaledNow();
    _places.push_back({pixel, widget, now, now});
}

void TappedPlaces::TappedAgain(Vec2 pixel) {
    for (Place& place : _places) {
        // `taken` stays, so a steady hand gets through once 0.6 s have passed since the widget's
        // own tap.
        if (IsSame(place.pixel, pixel) && IsWithin(kToSee, place.last)) place.last = Time::UnscaledNow();
    }
}

void TappedPlaces::Forget(Vec2 pixel) {
    std::erase_if(_places, [&](const Place& place) { return IsSame(place.pixel, pixel); });
}

bool TappedPlaces::IsMeant(Vec2 pixel, const Node& widget) const {
    const double pause = widget.GetAbove<Deliberate>() ? kToSee : kDrumming;
    bool isForAnother = false;
    for (const Place& place : _places) {
        if (!IsSame(place.pixel, pixel) || !(IsWithin(kToSee, place.taken) || IsWithin(pause, place.last))) continue;
        // Its own entry wins over any other at the place. A widget that has gone matches none, so
        // its entry still holds others off.
        if (place.widget == &widget) return true;
        isForAnother = true;
    }
    return !isForAnother;
}

}  // namespace quenrel
