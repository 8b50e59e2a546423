#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// Base of the dialogs about friends. They only show and report; what follows is the caller's.
class FriendDialogView : public DialogView {
public:
    using Action = std::function<void()>;
    using TextAction = std::function<void(const std::string&)>;

protected:
    // A tap on the button closes the dialog and runs the action, if there is one. A closing dialog takes no more taps.
    void CloseWith(const Ref<Button>& button, Action action);
    std::string Text(const std::string& key, const std::string& fallback) const;
};

}  // namespace quenrel
