#include "Game/Social/Dialogs/ReportOpponentDialog.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace Keys = LocKeys::Dialogs::ReportOpponent;

void ReportOpponentItemView::Init(const std::string& drawingId, const std::string& playerName) {
    if (_playerNameText) _playerNameText->SetText(playerName);
    if (_reportButton) _reportButton->Clicked.Subscribe(this, [this, drawingId] { ReportClicked.Raise(drawingId); });
}

void ReportOpponentItemView::SetReportButtonLabel(const std::string& text) {
    if (_reportButtonLabel) _reportButtonLabel->SetText(text);
}

void ReportOpponentDialog::OnCreated() {
    if (_closeButton) _closeButton->Clicked.Subscribe(this, &ReportOpponentDialog::Close);
}

void ReportOpponentDialog::ApplyLocalization() {
    Set(_title.Get(), Keys::Title, "Players");
    for (const auto& row : _opponentItems) {
        if (row) row->SetReportButtonLabel(_localizationService->Get(Keys::ReportButton, "Report"));
    }
}

void ReportOpponentDialog::SetOpponents(const std::vector<std::string>& drawingIds,
                                        const std::vector<std::string>& playerNames) {
    for (size_t i = 0; i < _opponentItems.size(); ++i) {
        ReportOpponentItemView* row = _opponentItems[i].Get();
        if (!row) continue;
        row->GetNode().SetActive(i < drawingIds.size());
        row->ReportClicked.UnsubscribeAll(this);
        if (i >= drawingIds.size()) continue;
        const bool hasName = i < playerNames.size() && !playerNames[i].empty();
        row->Init(drawingIds[i], hasName ? playerNames[i]
                                         : _localizationService->Format(Keys::DefaultPlayerFormat, "Player {num}",
                                                                        {{"num", std::to_string(i + 1)}}));
        row->ReportClicked.Subscribe(this, &ReportOpponentDialog::OnReportClicked);
    }
}

void ReportOpponentDialog::OnReportClicked(const std::string& drawingId) {
    DrawingReportSubmitted.Raise(drawingId);
    Set(_title.Get(), Keys::Thanks, "Thank you!");
    Close();
}

void ReportOpponentDialog::Close() {
    for (const auto& row : _opponentItems) {
        if (row) row->ReportClicked.UnsubscribeAll(this);
    }
    CloseSelf();
}

}  // namespace quenrel
