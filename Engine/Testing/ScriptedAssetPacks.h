#pragma once

#include <map>

#include "Engine/Services/AssetPackStore.h"

namespace quenrel {

// For tests: plays a delivery by a script. Whoever asks after a pack gets its next state; the last one stays. Packs
// without a script are there.
class ScriptedAssetPacks : public InstalledAssetPacks {
public:
    std::map<std::string, std::vector<AssetPackStatus>> scripts;
    bool allowsMobileData = true;
    int downloads = 0, cancels = 0;  // how often somebody asked for them

    Task<std::vector<AssetPackState>> GetStates(const std::string& pack) override {
        const auto script = scripts.find(pack);
        if (script == scripts.end()) return InstalledAssetPacks::GetStates(pack);
        std::vector<AssetPackStatus>& states = script->second;
        std::vector<AssetPackState> answer;
        if (!states.empty()) answer.push_back({pack, states.front()});
        if (states.size() > 1) states.erase(states.begin());
        return FromResult(std::move(answer));
    }
    Task<> Download(const std::string&) override {
        ++downloads;
        return CompletedTask();
    }
    void CancelDownload(const std::string&) override { ++cancels; }
    Task<bool> AskForMobileData() override { return FromResult(bool(allowsMobileData)); }
};

}  // namespace quenrel
