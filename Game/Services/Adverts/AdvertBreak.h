// How a screen makes room for one advert. Whether one is due, and how long it may take, the screen says itself.
//
//   co_await _advertBreak->WaitForPlayerAsync(left);
//   co_await _advertBreak->ShowAsync(InterstitialSlot::Complete, left, 45);
//
// Both end as cancelled when the screen is left meanwhile.
#pragma once

#include <optional>

#include "Game/Services/Adverts/IAdService.h"

namespace quenrel {

class IAppLifecycleState;

class AdvertBreak {
public:
    AdvertBreak(IAdService* adService, IAppLifecycleState* lifecycle) : _adService(adService), _lifecycle(lifecycle) {}

    // False where there are no adverts: then the screen has nothing to wait for.
    bool MayShow() const { return _adService->IsReady(); }
    // Until the player is with us, however long that takes.
    Task<> WaitForPlayerAsync(CancelToken left);
    // Until the advert is closed or the limit, in real seconds, is over; at once when there is none to show or the
    // player is away. False only when the service broke down, which is logged: asking again is of no use.
    Task<bool> ShowAsync(InterstitialSlot slot, CancelToken left, std::optional<double> timeLimit = {});

private:
    IAdService* _adService;
    IAppLifecycleState* _lifecycle;
};

}  // namespace quenrel
