#include "Game/DrawingLibrary/Sketchbook/DrawingDetailDialog.h"

#include "Engine/Base/Text.h"
#include "Engine/Tween/Tween.h"
#include "Game/DrawingLibrary/Sketchbook/DrawingMetaFmt.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace Keys = LocKeys::Sketchbook;

namespace {
constexpr float kSlowDoubleTap = 0.8f;  // seconds
}

void DrawingDetailDialog::OnCreated() {
    if (_closeButton) _closeButton->Clicked.Subscribe(this, [this] { CloseSelf(); });
    if (!_deleteButton) return;
    _deleteButton->Clicked.Subscribe(this, &DrawingDetailDialog::OnDeleteClicked);
    // It may come up under the very finger that opened the dialog, and what it removes is gone for good.
    Group& guard = _deleteButton->GetNode().GetOrAdd<Group>();
    guard.catchesPointer = false;
    MakeSequence().AppendInterval(kSlowDoubleTap).BoundTo(guard.GetNode()).OnComplete([&guard] {
        guard.catchesPointer = true;
    });
}

void DrawingDetailDialog::ApplyLocalization() { Set(_deleteButtonLabel.Get(), Keys::RemoveButton, "Remove"); }

void DrawingDetailDialog::Init(const DrawingMetadata& metadata, std::function<void()> onDelete) {
    _onDelete = std::move(onDelete);
    if (const std::string title = metadata.Title.value_or(""); IsBlank(title)) {
        Set(_dialogTitle.Get(), Keys::UntitledDrawing, "Untitled Drawing");
    } else {
        SetRaw(_dialogTitle.Get(), ResolveDisplayTitle(title));
    }
    SetDetail(_createdAtText.Get(), metadata.CreatedAt.local > 0, Keys::CreatedAt,
              "Created:", DrawingMetaFmt::DateYmd(metadata.CreatedAt));
    SetDetail(_durationText.Get(), metadata.DrawingDuration.ticks > 0, Keys::Duration,
              "Duration:", DrawingMetaFmt::MmSs(metadata.DrawingDuration));
    SetDetail(_accuracyText.Get(), metadata.Accuracy > 0, Keys::Accuracy,
              "Accuracy:", DrawingMetaFmt::Percent2(metadata.Accuracy));
}

// A saved title is a drawing's id, the key of its name, or anything else, which is shown as it is.
std::string DrawingDetailDialog::ResolveDisplayTitle(const std::string& rawTitle) const {
    namespace Content = LocKeys::Content;
    if (!_localizationService) return rawTitle;
    if (StartsWith(rawTitle, Content::DrwRoot) || StartsWith(rawTitle, Content::BatRoot)) {
        return _localizationService->TryGet(rawTitle).value_or(rawTitle);
    }
    if (const auto name = _localizationService->TryGet(Content::Drawing(rawTitle))) return *name;
    // A live match writes its time behind the id, "TeaParty_RT_20250131_140509"; the day has a line of its own here.
    const std::string drawingId = rawTitle.substr(0, rawTitle.rfind("_RT_"));
    return _localizationService->TryGet(Content::Battle(drawingId)).value_or(rawTitle);
}

void DrawingDetailDialog::SetDetail(Label* text, bool isKnown, const char* key, const char* fallback,
                                    const std::string& value) {
    if (text) text->GetNode().SetActive(isKnown);
    if (isKnown) SetLabelValue(text, key, fallback, value, true);
}

void DrawingDetailDialog::OnDeleteClicked() {
    if (const auto onDelete = std::exchange(_onDelete, nullptr)) onDelete();
    CloseSelf();
}

}  // namespace quenrel
