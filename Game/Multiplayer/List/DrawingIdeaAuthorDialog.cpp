/*
 * Fills a dialog with a thank-you text that names an author, and closes it on a tap. A new author
 * and a change of language both go through ApplyLocalization, which builds the message from the
 * stored name.
 */
#include "Game/Multiplayer/List/DrawingIdeaAuthorDialog.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void DrawingIdeaAuthorDialog::SetAuthor(const std::string& author) {
    _author = author;
    ApplyLocalization();
}

void DrawingIdeaAuthorDialog::OnStarted() {
    if (_closeButton) _closeButton->Clicked.Subscribe(this, [this] { CloseSelf(); });
}

void DrawingIdeaAuthorDialog::ApplyLocalization() {
    // Without an applier the name is still stored, and the text is left as it is.
    if (!_localizedTextApplier) return;
    _localizedTextApplier->SetFormatAuthor(_messageText.Get(), LocKeys::Dialogs::DrawingIdeaAuthor::MessageTemplate,
                                           "This awesome drawing idea was shared by {author}!\n\n"
                                           "Got a cool idea of your own? Tell us on our social channels!",
                                           _author);
}

}  // namespace quenrel
