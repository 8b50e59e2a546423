/*
 * Turns a picture, an invitation or a text into one ShareRequest and gives it to the share sheet.
 * An invitation is first composed from templates and then goes the way of a plain text. The sheet
 * is awaited in Share, which reports success or failure with a banner; a missing picture or link
 * is reported before the sheet is reached.
 */
#include "Game/Services/Outreach/ShareService.h"

#include "Engine/Base/Text.h"
#include "Engine/Services/Desktop.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"

namespace quenrel {

void ShareService::ShareGeneratedImage(const std::string& filePath) {
    if (!Files::Exists(filePath)) {
        LogError("[ShareService] Invalid image path: '" + filePath + "'");
        return TellFailure();
    }
    const ShareRequest request{
        _localization->GetRaw(LocKeys::Share::SubjectDrawing, "Check out my drawing!"),
        _localization->GetRaw(LocKeys::Share::TextDrawing, "I created this cool drawing using Quenrel App!"), filePath};
    RunSafe(Share(request, "ShareGeneratedImage"), "[ShareService]");
}

void ShareService::ShareRoomInvite(const std::string& deepLink, const std::string& roomName,
                                   const std::string& password, const std::string& drawingTitleOrId) {
    if (deepLink.empty()) {
        LogError("[ShareService] ShareRoomInvite failed: deepLink is empty");
        return TellFailure();
    }
    const auto format = [this](const char* key, const char* fallback, const TextArgs& args) {
        return TextFormatter::FormatTemplate(_localization->GetRaw(key, fallback), args);
    };
    // The optional parts bring their own space, brackets or line break, so an empty one leaves no
    // gap in the sentence.
    const std::string titlePart = drawingTitleOrId.empty() ? "" : " (" + drawingTitleOrId + ")";
    const std::string pwdPart = password.empty() ? ""
                                                 : format(LocKeys::Share::PasswordLineTemplate,
                                                          "Password: {password}\n", {{"password", password}});
    // In English, "Den" without title or password gives "Join my Quenrel room! Room: Den link";
    // with the password "pw" the link moves to a line of its own.
    const std::string text = format(
        LocKeys::Share::InviteBodyWithLink, "Join my Quenrel room{titlePart}! Room: {roomName} {pwdPart}{deepLink}",
        {{"titlePart", titlePart}, {"roomName", roomName}, {"pwdPart", pwdPart}, {"deepLink", deepLink}});
    // The link is already part of the text; passing it as the url too would show it twice.
    ShareText(_localization->GetRaw(LocKeys::Share::InviteSubject, "Quenrel Invite"), std::string(Trim(text)), "", "");
}

void ShareService::ShareText(const std::string& subject, const std::string& text, const std::string& url,
                             const std::string& filePath) {
    // A file that does not exist is dropped without a failure, because the text is worth sharing
    // alone.
    const ShareRequest request{subject, url.empty() ? text : text + "\n" + url,
                               Files::Exists(filePath) ? filePath : ""};
    RunSafe(Share(request, "ShareText"), "[ShareService]");
}

// Both parameters are taken by value: the coroutine may still be waiting when the caller's request
// is gone. A cancelled share ends without a banner, as it is neither a success nor a failure.
Task<> ShareService::Share(ShareRequest request, std::string operation) {
    try {
        const Path folder = co_await _sheet->Show(std::move(request));
        // An empty folder means that no picture was kept, so the player is told about the copied
        // text instead.
        if (folder.empty()) {
            Tell(AppNotificationType::Success, LocKeys::Share::TextCopied, "Copied! Now paste it into a message.");
        } else {
            Tell(AppNotificationType::Success, LocKeys::Share::PictureKept,
                 "Your drawing is saved in the folder {folder}.", {{"folder", Desktop::NameOf(folder)}});
        }
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        LogWarning("[ShareService] " + operation + " failed: " + error.what());
        TellFailure();
    }
}

void ShareService::TellFailure() {
    Tell(AppNotificationType::Error, LocKeys::Share::Failed, "Sharing didn’t work this time.");
}

void ShareService::Tell(AppNotificationType type, const char* key, const char* fallback, const TextArgs& args) {
    // The text key is also the DedupKey, so banners with the same message count as one, whatever
    // their arguments.
    _banners->Enqueue({.DedupKey = key,
                       .Type = type,
                       .Priority = AppNotificationPriority::Normal,
                       .TitleKey = key,
                       .TitleFallback = fallback,
                       .Args = args});
}

}  // namespace quenrel
