/*
 * Declares a dialog that keeps its author's name, so that the message can be built again whenever
 * the texts are localized.
 */
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// Says whose idea a picture was.
class DrawingIdeaAuthorDialog : public DialogView {
public:
    void SetAuthor(const std::string& author);

    void OnStarted() override;

    FIELDS(_closeButton, _messageText)

protected:
    void ApplyLocalization() override;

private:
    Ref<Button> _closeButton;
    Ref<Label> _messageText;
    std::string _author;
};

}  // namespace quenrel
