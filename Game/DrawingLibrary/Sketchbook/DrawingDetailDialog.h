/*
 * Shows what is known of one drawing and offers to remove it. The caller opens the dialog and then
 * calls Init with the metadata and a callback, so that the removal itself stays with the caller.
 */
#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// What is known of a saved drawing, and the button that removes it.
class DrawingDetailDialog : public DialogView {
public:
    FIELDS(_closeButton, _deleteButton, _dialogTitle, _createdAtText, _durationText, _accuracyText, _deleteButtonLabel)

    void Init(const DrawingMetadata& metadata, std::function<void()> onDelete);
    void OnCreated() override;

protected:
    void ApplyLocalization() override;

private:
    std::string ResolveDisplayTitle(const std::string& rawTitle) const;
    // isKnown decides whether the line shows: a drawing saved without a duration or an accuracy
    // gets no line for it.
    void SetDetail(Label* text, bool isKnown, const char* key, const char* fallback, const std::string& value);
    void OnDeleteClicked();

    Ref<Button> _closeButton, _deleteButton;
    Ref<Label> _dialogTitle, _createdAtText, _durationText, _accuracyText, _deleteButtonLabel;
    std::function<void()> _onDelete;
};

}  // namespace quenrel
