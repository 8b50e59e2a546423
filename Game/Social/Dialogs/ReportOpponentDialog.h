#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

class ReportOpponentItemView : public Component {
public:
    Event<const std::string&> ReportClicked;

    void Init(const std::string& drawingId, const std::string& playerName);
    void SetReportButtonLabel(const std::string& text);

    FIELDS(_reportButton, _playerNameText, _reportButtonLabel)

private:
    Ref<Button> _reportButton;
    Ref<Label> _playerNameText;
    Ref<Label> _reportButtonLabel;
};

// The opponents of a match, of whom one can be reported. What their ids mean is known to whoever opens it.
class ReportOpponentDialog : public DialogView {
public:
    Event<const std::string&> DrawingReportSubmitted;  // once at most

    // Matched by position. Those for whom the template has no row are left out.
    void SetOpponents(const std::vector<std::string>& drawingIds, const std::vector<std::string>& playerNames);

    FIELDS(_title, _closeButton, _opponentItems)
    void OnCreated() override;

private:
    void ApplyLocalization() override;
    void OnReportClicked(const std::string& drawingId);
    void Close();

    Ref<Label> _title;
    Ref<Button> _closeButton;
    std::vector<Ref<ReportOpponentItemView>> _opponentItems;
};

}  // namespace quenrel
