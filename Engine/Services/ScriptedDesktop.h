// What a game without a window has in place of the desktop and the machine: each does as a test tells it, and keeps
// what it was asked for.
#pragma once

#include "Engine/Platform/Memory.h"
#include "Engine/Platform/System.h"
#include "Engine/Services/Notifications.h"
#include "Engine/Services/ShareSheet.h"
#include "Engine/Services/Vibrator.h"

namespace quenrel {

struct ScriptedShareSheet : IShareSheet {
    std::vector<ShareRequest> requests;

    Task<Path> Show(ShareRequest request) override {
        requests.push_back(request);
        if (!request.file.empty()) return FromResult(Path("Pictures/Quenrel"));
        Clipboard::SetText(request.text);
        return FromResult(Path());
    }
};

struct ScriptedNotifications : ILocalNotifications {
    bool isPermitted = true;
    int permissionRequests = 0;
    std::vector<NotificationChannel> channels;
    std::vector<LocalNotification> scheduled;

    void RegisterChannel(const NotificationChannel& channel) override { channels.push_back(channel); }
    bool IsPermitted() const override { return isPermitted; }
    void RequestPermission() override { ++permissionRequests; }
    void Replace(std::vector<LocalNotification> notifications) override { scheduled = std::move(notifications); }
};

struct ScriptedMemory : IMemory {
    std::optional<MemoryState> state;
    int releases = 0;

    std::optional<MemoryState> Read() const override { return state; }
    void ReleaseUnused() override { ++releases; }
};

struct ScriptedVibrator : IVibrator {
    bool playsPulses = true;
    std::vector<std::vector<Pulse>> played;  // the default one has no pulses

    bool Play(std::vector<Pulse> pulses) override {
        if (playsPulses) played.push_back(std::move(pulses));
        return playsPulses;
    }
    void PlayDefault() override { played.emplace_back(); }
};

}  // namespace quenrel
