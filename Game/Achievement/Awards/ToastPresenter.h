#pragma once

#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Awards/IAchievementToastService.h"
#include "Game/Infrastructure/Banners/PopupPresenter.h"

namespace quenrel {

class IUIFactory;

// Shows new rewards one after the other, at the top of the main menu.
class ToastPresenter : public PopupPresenter {
public:
    void Construct(IAchievementToastService* service, IUIFactory* factory, IAchievementStickerProvider* stickerProvider,
                   int warmUp);
    void Play(const AchievementData& data);

    void OnDestroyed() override;

protected:
    Node* CreateView() override;

private:
    IAchievementToastService* _service = nullptr;
    IUIFactory* _factory = nullptr;
    IAchievementStickerProvider* _stickerProvider = nullptr;
};

}  // namespace quenrel
