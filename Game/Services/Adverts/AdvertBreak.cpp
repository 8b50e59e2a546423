#include "Game/Services/Adverts/AdvertBreak.h"

#include "Engine/Base/Log.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"

namespace quenrel {

Task<> AdvertBreak::WaitForPlayerAsync(CancelToken left) {
    while (!left.IsCancelled() && !_lifecycle->IsPlayerWithUs()) co_await NextFrame{};
    left.ThrowIfCancelled();
}

Task<bool> AdvertBreak::ShowAsync(InterstitialSlot slot, CancelToken left, std::optional<double> timeLimit) {
    left.ThrowIfCancelled();
    if (!_lifecycle->IsPlayerWithUs()) co_return true;
    const CancelSource attempt;
    if (timeLimit) attempt.CancelAfter(*timeLimit);
    const CancelRegistration ends = left.OnCancel([&attempt] { attempt.Cancel(); });
    bool serviceWorks = true;
    try {
        co_await _adService->ShowInterstitialAsync(attempt.Token(), slot);
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        LogWarning(std::string("[AdvertBreak] ShowInterstitialAsync failed: ") + error.what());
        serviceWorks = false;
    }
    left.ThrowIfCancelled();
    co_return serviceWorks;
}

}  // namespace quenrel
