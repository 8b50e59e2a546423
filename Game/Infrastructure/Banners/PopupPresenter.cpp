/*
 * Runs the life of a popup view: taken from the pool or created, flown in, held, flown out and put
 * back. WarmUp fills the pool ahead of time with hidden views. Subclasses supply CreateView and
 * learn through onGone when a flight is over.
 */
#include "Game/Infrastructure/Banners/PopupPresenter.h"

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

void PopupPresenter::WarmUp(int views) {
    for (int i = 0; i < views; ++i) {
        Node* view = CreateView();
        if (!view) return;
        view->Get<Group>()->alpha = 0;
        view->SetActive(false);
        _pool.push_back(view);
    }
}

Node* PopupPresenter::TakeView() {
    while (!_pool.empty()) {
        // A view may have been destroyed while it lay here; its Ref is then empty and is skipped.
        const Ref<Node> view = _pool.back();
        _pool.pop_back();
        if (view) return view.Get();
    }
    return CreateView();
}

void PopupPresenter::Fly(Node& view, float from, float showTime, std::function<void()> onGone) {
    Rectangle& place = *view.Get<Rectangle>();
    Group& group = *view.Get<Group>();
    const float home = place.AnchoredPosition().y;
    // With from = -1 and the default distance this is 220 below home.
    const float away = home + from * _flyDistance;
    const auto moveTo = [&place](float y, float seconds) {
        return Animate(
            seconds, [&place] { return place.AnchoredPosition().y; },
            [&place](float value) { place.SetAnchoredPosition({place.AnchoredPosition().x, value}); }, y);
    };
    const auto fadeTo = [&group](float alpha, float seconds) {
        return Animate(
            seconds, [&group] { return group.alpha; }, [&group](float value) { group.alpha = value; }, alpha);
    };

    place.SetAnchoredPosition({place.AnchoredPosition().x, away});
    group.alpha = 0;
    view.SetActive(true);
    // With from = -1 the view rises 30 past home and settles back. The sequence is bound to the
    // presenter's node because its callbacks use `this`.
    MakeSequence()
        .Append(moveTo(home - from * _overshoot, 0.45f).Ease(Easing::OutBack))
        .Join(fadeTo(1, 0.25f))
        .Append(moveTo(home, 0.18f))
        .AppendInterval(showTime)
        .Append(moveTo(away, 0.4f).Ease(Easing::InQuad))
        .Join(fadeTo(0, 0.35f))
        .BoundTo(GetNode())
        .OnComplete([this, &view, &place, home, onGone = std::move(onGone)] {
            // Fly reads home from the present position, so a view left away would start its next
            // flight displaced.
            place.SetAnchoredPosition({place.AnchoredPosition().x, home});
            view.SetActive(false);
            // Back in the pool before onGone, which may start the next popup at once and can then
            // use this view.
            _pool.push_back(view);
            onGone();
        });
}

}  // namespace quenrel
