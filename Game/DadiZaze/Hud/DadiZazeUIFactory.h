#pragma once

#include "Game/DadiZaze/Battle/IDadiZazeServices.h"

namespace quenrel {

class IAssetProvider;

// A screen whose template is missing is none, with a log line.
class DadiZazeUIFactory : public IDadiZazeUIFactory {
public:
    explicit DadiZazeUIFactory(IAssetProvider* assets) : _assets(assets) {}

    DadiZazeHUD* CreateDadiZazeHUD() override;
    DadiZazeCompleteHUD* CreateDadiZazeCompleteHUD() override;
    DadiZazeLoadingUI* CreateDadiZazeLoading() override;
    DadiZazeModeListMediator* CreateDadiZazeModeListMediator() override;

private:
    template <class T>
    T* Make(const std::string& what, const std::string& path);

    IAssetProvider* _assets;
};

}  // namespace quenrel
