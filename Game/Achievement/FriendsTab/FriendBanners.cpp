/*
 * Turns outcomes of friend requests and name changes into banners for the app's notification
 * queue. Each method picks a key against repeats, a text key and an English fallback, then passes
 * them to Success or Error, which set the type and priority. Refusals arrive in three forms: a
 * FriendsError, a short reason word, or the text of a server message.
 */
#include "Game/Achievement/FriendsTab/FriendBanners.h"

#include "Engine/Base/Enums.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Friends;

// Gives the text key first and the English fallback second.
std::pair<const char*, const char*> GetAddFriendErrorMessage(FriendsError error) {
    switch (error) {
        case FriendsError::NotSignedIn:
            return {Keys::NotSignedIn, "Could not connect to your profile"};
        case FriendsError::InvalidCode:
            return {Keys::InvalidCode, "Invalid friend code"};
        case FriendsError::CodeNotFound:
            return {Keys::CodeNotFound, "Friend code not found"};
        case FriendsError::CannotAddSelf:
            return {Keys::CannotAddSelf, "You cannot add yourself"};
        case FriendsError::AlreadyFriends:
            return {Keys::AlreadyFriends, "You are already friends"};
        case FriendsError::RequestAlreadySent:
            return {Keys::RequestAlreadySent, "Friend request already sent"};
        case FriendsError::Blocked:
            return {Keys::Blocked, "This player cannot be added"};
        case FriendsError::RateLimited:
            return {Keys::RateLimited, "Too many attempts. Please try again later"};
        case FriendsError::NetworkError:
            return {Keys::NetworkError, "Network error. Please try again"};
        // Also takes in any FriendsError added later, so a new value shows the general text until
        // it gets a case of its own.
        default:
            return {Keys::Error, "Something went wrong"};
    }
}

}  // namespace

void FriendBanners::Success(const std::string& dedupKey, const char* titleKey, const char* fallback) const {
    // Designated initializers have to follow the order in which the struct declares its members.
    _banners->Enqueue({.DedupKey = dedupKey,
                       .Type = AppNotificationType::Info,
                       .Priority = AppNotificationPriority::Normal,
                       .TitleKey = titleKey,
                       .TitleFallback = fallback});
}

void FriendBanners::Error(const std::string& dedupKey, const char* titleKey, const char* fallback) const {
    _banners->Enqueue({.DedupKey = dedupKey,
                       .Type = AppNotificationType::Error,
                       .Priority = AppNotificationPriority::High,
                       .TitleKey = titleKey,
                       .TitleFallback = fallback});
}

void FriendBanners::AddFriendRefused(FriendsError error) const {
    const auto [key, fallback] = GetAddFriendErrorMessage(error);
    // The error's name is part of the key, so different refusals get different keys: RateLimited
    // gives "friends_add_failed_RateLimited".
    Error("friends_add_failed_" + std::string(EnumName(error)), key, fallback);
}

void FriendBanners::NameInvalid(const std::string& error) const {
    // Each row holds the reason, the key against repeats and the fallback. The text key is the
    // same for all of them.
    static constexpr std::array<const char*, 3> kReasons[] = {
        {"empty", "display_name_empty", "Enter a display name."},
        {"too_short", "display_name_short", "Display name is too short."},
        {"too_long", "display_name_long", "Display name is too long."},
        {"invalid_chars", "display_name_chars", "Only letters, numbers, spaces, _ and - are allowed."},
        {"spam_chars", "display_name_spam", "Display name looks invalid."},
    };
    for (const auto& [reason, dedupKey, fallback] : kReasons) {
        // The whole word must match: "too_short" gives "display_name_short", and a reason not in
        // the table goes on to the general banner below.
        if (error == reason) return Error(dedupKey, Keys::InvalidName, fallback);
    }
    Error("display_name_invalid", Keys::InvalidName, "Invalid display name.");
}

void FriendBanners::NameRefused(const std::string& serverMessage) const {
    // The code may stand anywhere in the message, as in "failed-precondition: wait". If both codes
    // occur, this one wins because it is tried first.
    if (serverMessage.find("failed-precondition") != std::string::npos) {
        Error("display_name_cooldown", Keys::Error, "You can change your name again later.");
    } else if (serverMessage.find("invalid-argument") != std::string::npos) {
        // Uses the same key as the general case of NameInvalid, so the two count as one banner.
        Error("display_name_invalid", Keys::InvalidName, "This name is not allowed.");
    } else {
        // Any other message ends here, an empty one included.
        Error("display_name_failed", Keys::Error, "Could not update display name.");
    }
}

}  // namespace quenrel
