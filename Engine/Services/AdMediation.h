// Whoever delivers adverts, and whoever knows what the player agreed to. Events come on the main thread.
#pragma once

#include <string>

#include "Engine/Base/Event.h"

namespace quenrel {

// Adverts over the whole screen, one at a time. Every call may throw.
class IAdMediation {
public:
    virtual ~IAdMediation() = default;
    Event<> Initialized;  // never, where there are no adverts
    Event<> Shown, ShowFailed, Closed, Expired;

    virtual void Initialize(const std::string& appKey) = 0;  // from then on it keeps one loaded by itself
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;
    virtual void Dismiss() = 0;  // takes away the one that shows, if any, without an event
};

class IConsentPlatform {
public:
    enum class Status { Unknown, Required, NotRequired, Obtained };

    virtual ~IConsentPlatform() = default;
    Event<> Updated;
    Event<const std::string&> UpdateFailed;  // with the cause's name, which may be empty

    virtual void RequestUpdate() = 0;
    virtual Status GetStatus() const = 0;
};

// An answer that was given outside the game. Only a yes is consent.
class GivenConsent : public IConsentPlatform {
public:
    explicit GivenConsent(bool saidYes) : _saidYes(saidYes) {}
    void RequestUpdate() override { Updated.Raise(); }
    Status GetStatus() const override { return _saidYes ? Status::Obtained : Status::Required; }

private:
    bool _saidYes;
};

}  // namespace quenrel
