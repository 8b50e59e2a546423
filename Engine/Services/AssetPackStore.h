// Content that an app store delivers after the installation, in packs known by name.
#pragma once

#include <string>
#include <vector>

#include "Engine/Async/Task.h"

namespace quenrel {

enum class AssetPackStatus {
    Unknown,
    Pending,
    Downloading,
    Transferring,
    Completed,
    Failed,
    Canceled,
    WaitingForWifi,
    NotInstalled,
    RequiresUserConfirmation,
};
const char* NameOf(AssetPackStatus status);

struct AssetPackState {
    std::string name;
    AssetPackStatus status = AssetPackStatus::Unknown;
    std::string error = "NoError";
};

// Main thread only. Every task may fail.
class IAssetPackStore {
public:
    virtual ~IAssetPackStore() = default;
    virtual Task<std::vector<AssetPackState>> GetStates(const std::string& pack) = 0;
    virtual Task<> Download(const std::string& pack) = 0;  // done when the download has ended in some way
    virtual void CancelDownload(const std::string& pack) = 0;
    virtual Task<bool> AskForMobileData() = 0;  // whether the player agrees to pay for it
};

// On the desktop everything comes with the game: every pack is there.
class InstalledAssetPacks : public IAssetPackStore {
public:
    Task<std::vector<AssetPackState>> GetStates(const std::string& pack) override {
        return FromResult(std::vector{AssetPackState{pack, AssetPackStatus::Completed}});
    }
    Task<> Download(const std::string&) override { return CompletedTask(); }
    void CancelDownload(const std::string&) override {}
    Task<bool> AskForMobileData() override { return FromResult(true); }
};

}  // namespace quenrel
