// Keys of the game's texts, some of which it doesn't show yet. The tables in Resources/Localization have them in this
// order.
#pragma once

#include <string>

namespace quenrel::LocKeys {

namespace Common {
inline constexpr const char* Loading = "ui.common.loading";
inline constexpr const char* AchievementsToastUnlocked = "ui.common.achievements_toast_unlocked";
inline constexpr const char* Continue = "ui.common.continue";
inline constexpr const char* Cancel = "ui.common.cancel";
inline constexpr const char* CategoryDownloadFailed = "ui.common.category_download_failed";
inline constexpr const char* SaveFailed = "ui.common.save_failed";
inline constexpr const char* Saved = "ui.common.saved";
inline constexpr const char* Accept = "ui.common.accept";
inline constexpr const char* Decline = "ui.common.decline";
inline constexpr const char* Close = "ui.common.close";
inline constexpr const char* Online = "ui.common.online";
inline constexpr const char* Offline = "ui.common.offline";
}  // namespace Common

namespace Share {
inline constexpr const char* SubjectDrawing = "ui.share.subject_drawing";
inline constexpr const char* TextDrawing = "ui.share.text_drawing";
inline constexpr const char* InviteSubject = "ui.share.invite_subject";
inline constexpr const char* InviteBodyNoLink = "ui.share.invite_body_no_link";
inline constexpr const char* InviteBodyWithLink = "ui.share.invite_body_with_link";
inline constexpr const char* PasswordLineTemplate = "ui.share.password_line_template";
inline constexpr const char* FriendInviteSubject = "ui.share.friend_invite_subject";
inline constexpr const char* FriendInviteText = "ui.share.friend_invite_text";
inline constexpr const char* PictureKept = "ui.share.picture_kept";
inline constexpr const char* TextCopied = "ui.share.text_copied";
inline constexpr const char* Failed = "ui.share.failed";
inline constexpr const char* OwnServer = "ui.share.own_server";
}  // namespace Share

namespace Notifications {
inline constexpr const char* TitleCreative = "ui.notif.title_creative";
inline constexpr const char* TextCreative = "ui.notif.text_creative";
inline constexpr const char* TitleStillWaiting = "ui.notif.title_still_waiting";
inline constexpr const char* TextStillWaiting = "ui.notif.text_still_waiting";
}  // namespace Notifications

namespace AdsConsentEntry {
inline constexpr const char* Title = "ui.ace.title";
inline constexpr const char* Message = "ui.ace.message";
inline constexpr const char* ContinueButton = "ui.ace.continue_button";
}  // namespace AdsConsentEntry

namespace MainMenu {
inline constexpr const char* FollowUs = "ui.mm.follow_us";
inline constexpr const char* NewDrawingsEveryWeek = "ui.mm.new_drawings_every_week";
inline constexpr const char* Profile = "ui.mm.profile";
inline constexpr const char* Sketchbook = "ui.mm.sketchbook";
inline constexpr const char* Soon = "ui.mm.soon";
inline constexpr const char* XpShort = "ui.mm.xp_short";
inline constexpr const char* ArtBattle = "ui.mm.art_battle";
inline constexpr const char* DrawingsInDevelopment = "ui.mm.drawings_in_development";
}  // namespace MainMenu

namespace Sketchbook {
inline constexpr const char* Title = "ui.sb.title";
inline constexpr const char* EmptyState = "ui.sb.empty_state";
inline constexpr const char* DrawingInfoTitle = "ui.sb.drawing_info_title";
inline constexpr const char* CreatedAt = "ui.sb.created_at";
inline constexpr const char* Duration = "ui.sb.duration";
inline constexpr const char* Accuracy = "ui.sb.accuracy";
inline constexpr const char* RemoveButton = "ui.sb.remove_button";
inline constexpr const char* UntitledDrawing = "ui.sb.untitled_drawing";
}  // namespace Sketchbook

namespace Avatar {
inline constexpr const char* EditAvatar = "ui.av.edit_avatar";
inline constexpr const char* Save = "ui.av.save";
inline constexpr const char* Random = "ui.av.random";
inline constexpr const char* SaveFailed = "ui.av.save_failed";
inline constexpr const char* Saved = "ui.av.saved";
inline constexpr const char* CategoryBody = "ui.av.category_body";
inline constexpr const char* CategoryFace = "ui.av.category_face";
inline constexpr const char* CategoryHair = "ui.av.category_hair";
inline constexpr const char* CategoryClothes = "ui.av.category_clothes";
inline constexpr const char* CategoryAccessories = "ui.av.category_accessories";
inline constexpr const char* Color = "ui.av.color";
inline constexpr const char* OptionNone = "ui.av.option_none";
inline constexpr const char* CategoryEyes = "ui.av.category_eyes";
inline constexpr const char* CategoryMouth = "ui.av.category_mouth";
inline constexpr const char* Hairstyle = "ui.av.hairstyle";
}  // namespace Avatar

namespace MultiplayerRoom {
inline constexpr const char* Title = "ui.mpr.title";
inline constexpr const char* CreateTitle = "ui.mpr.create_title";
inline constexpr const char* JoinTitle = "ui.mpr.join_title";
inline constexpr const char* CreateButton = "ui.mpr.create_button";
inline constexpr const char* JoinButton = "ui.mpr.join_button";
inline constexpr const char* CreatePasswordPlaceholder = "ui.mpr.create_password_placeholder";
inline constexpr const char* JoinPasswordPlaceholder = "ui.mpr.join_password_placeholder";
inline constexpr const char* OverlayConnecting = "ui.mpr.overlay_connecting";
inline constexpr const char* OverlayCreating = "ui.mpr.overlay_creating";
inline constexpr const char* OverlayJoining = "ui.mpr.overlay_joining";
inline constexpr const char* OverlaySwitchingRegion = "ui.mpr.overlay_switching_region";
inline constexpr const char* OverlayLeaving = "ui.mpr.overlay_leaving";
inline constexpr const char* OverlayFindingRoom = "ui.mpr.overlay_finding_room";
inline constexpr const char* OverlayFindingRoomRegion = "ui.mpr.overlay_finding_room_region";
inline constexpr const char* OverlayJoiningByInvite = "ui.mpr.overlay_joining_by_invite";
inline constexpr const char* StatusWaitingPlayers = "ui.mpr.status_waiting_players";
inline constexpr const char* StatusReadyToStart = "ui.mpr.status_ready_to_start";
inline constexpr const char* StatusWaitingOpponentReady = "ui.mpr.status_waiting_opponent_ready";
inline constexpr const char* StatusPressStartToReady = "ui.mpr.status_press_start_to_ready";
inline constexpr const char* StatusStarting = "ui.mpr.status_starting";
inline constexpr const char* StatusMatchStarted = "ui.mpr.status_match_started";
inline constexpr const char* StatusOpponentLeftWaiting = "ui.mpr.status_opponent_left_waiting";
inline constexpr const char* StartBtnWaiting = "ui.mpr.start_btn_waiting";
inline constexpr const char* StartBtnReady = "ui.mpr.start_btn_ready";
inline constexpr const char* StartBtnStart = "ui.mpr.start_btn_start";
inline constexpr const char* StartBtnStarting = "ui.mpr.start_btn_starting";
inline constexpr const char* StatusJoiningRoomTemplate = "ui.mpr.status_joining_room";
inline constexpr const char* StatusCreatingRoomTemplate = "ui.mpr.status_creating_room_players";
inline constexpr const char* StatusCancelled = "ui.mpr.status_cancelled";
inline constexpr const char* StatusCreatingRoomShort = "ui.mpr.status_creating_room_short";
inline constexpr const char* StatusCreatingRoomForPlayers = "ui.mpr.status_creating_room_for_players";
inline constexpr const char* StatusJoiningRoomShort = "ui.mpr.status_joining_room_short";
inline constexpr const char* StatusJoiningByInvite = "ui.mpr.status_joining_by_invite";
inline constexpr const char* StatusKickRequested = "ui.mpr.status_kick_requested";
inline constexpr const char* ErrorEnterRoomName = "ui.mpr.error_enter_room_name";
inline constexpr const char* ErrorEnterRoomCode = "ui.mpr.error_enter_room_code";
inline constexpr const char* ErrorNeed2Players = "ui.mpr.error_need_2_players";
inline constexpr const char* ErrorWrongPassword = "ui.mpr.error_wrong_password";
inline constexpr const char* ErrorRoomAlreadyStarted = "ui.mpr.error_room_already_started";
inline constexpr const char* ErrorRoomNameTaken = "ui.mpr.error_room_name_taken";
inline constexpr const char* ErrorRoomFull = "ui.mpr.error_room_full";
inline constexpr const char* ErrorRoomNotFoundJoin = "ui.mpr.error_room_not_found_join";
inline constexpr const char* ErrorRoomNotFoundTryInvite = "ui.mpr.error_room_not_found_try_invite";
inline constexpr const char* ErrorRoomNameEmpty = "ui.mpr.error_room_name_empty";
inline constexpr const char* ErrorJoinFailedTemplate = "ui.mpr.error_join_failed_template";
inline constexpr const char* ErrorCreateFailedTemplate = "ui.mpr.error_create_failed_template";
inline constexpr const char* ErrorDisconnectedTemplate = "ui.mpr.error_disconnected_template";
inline constexpr const char* ErrorAuth = "ui.mpr.error_auth";
inline constexpr const char* ErrorUnknown = "ui.mpr.error_unknown";
inline constexpr const char* ErrorRegionSwitchFailedTemplate = "ui.mpr.error_region_switch_failed_template";
inline constexpr const char* LabelRoomName = "ui.mpr.label_room_name";
inline constexpr const char* LabelPassword = "ui.mpr.label_password";
inline constexpr const char* LabelRegion = "ui.mpr.label_region";
inline constexpr const char* BtnShareLink = "ui.mpr.btn_share_link";
inline constexpr const char* BtnLeave = "ui.mpr.btn_leave";
inline constexpr const char* StatusReconnecting = "ui.mpr.status_reconnecting";
inline constexpr const char* PublicConsentBody = "ui.mpr.public_consent_body";
inline constexpr const char* PublicConsentTitle = "ui.mpr.public_consent_title";
inline constexpr const char* LabelPublic = "ui.mpr.label_public";
inline constexpr const char* StatusErrorConnectionIssue = "ui.mpr.error_connection_issue";
inline constexpr const char* StatusJoiningInvite = "ui.mpr.status_joining_invite";
inline constexpr const char* StatusSwitchingRegion = "ui.mpr.status_switching_region";
inline constexpr const char* StatusConnecting = "ui.mpr.status_connecting";
inline constexpr const char* StatusGettingRegions = "ui.mpr.getting_regions";
inline constexpr const char* StatusFindingBestRegion = "ui.mpr.finding_best_region";
inline constexpr const char* StatusCreatingRoom = "ui.mpr.status_creating_room";
inline constexpr const char* StatusConnectingRegion = "ui.mpr.status_connecting_region";
inline constexpr const char* InviteFriend = "ui.mpr.invite_friend";
inline constexpr const char* InviteNotReady = "ui.mpr.invite_not_ready";
inline constexpr const char* InviteSent = "ui.mpr.invite_sent";
inline constexpr const char* Invite = "ui.mpr.invite";
inline constexpr const char* SendingInvite = "ui.mpr.sending_invite";
inline constexpr const char* ErrorRoomBroken = "ui.mpr.error_room_broken";
inline constexpr const char* SyncDrawing = "ui.mpr.same_drawing";
inline constexpr const char* ReconnectButton = "ui.mpr.reconnect";
inline constexpr const char* StatusConnectionIssue = "ui.mpr.status_connection_issue";
inline constexpr const char* StatusMatchInProgress = "ui.mpr.status_match_in_progress";
inline constexpr const char* RegionAuto = "ui.mpr.region_auto";
inline constexpr const char* StatusConnectionInterruptedReconnect = "ui.mpr.status_connection_interrupted_reconnect";
inline constexpr const char* InviteSendFailed = "ui.mpr.invite_send_failed";
inline constexpr const char* RoomFallback = "ui.mpr.room_fallback";
}  // namespace MultiplayerRoom

namespace Multiplayer {
inline constexpr const char* CountdownReady = "ui.mp.countdown_ready";
inline constexpr const char* CountdownDraw = "ui.mp.countdown_draw";
inline constexpr const char* ConnectionLost = "ui.mp.connection_lost";
inline constexpr const char* ResultVictory = "ui.mp.result_victory";
inline constexpr const char* ResultDefeat = "ui.mp.result_defeat";
inline constexpr const char* ResultDraw = "ui.mp.result_draw";
inline constexpr const char* StatsTime = "ui.mp.stats_time";
inline constexpr const char* StatsLines = "ui.mp.stats_lines";
inline constexpr const char* StatsAccuracy = "ui.mp.stats_accuracy";
inline constexpr const char* Loading = "ui.mp.loading";
inline constexpr const char* LoadFailed = "ui.mp.load_failed";
inline constexpr const char* PlaceTemplate = "ui.mp.place_template";
inline constexpr const char* PlayerFormat = "ui.mp.player_format";
inline constexpr const char* OpponentLeft = "ui.mp.opponent_left";
inline constexpr const char* LeavingRoom = "ui.mp.leaving_room";
inline constexpr const char* ErrorStartMatch = "ui.mp.error_start_match";
inline constexpr const char* ErrorConnectionIssue = "ui.mp.error_connection_issue";
inline constexpr const char* ErrorLoadDrawing = "ui.mp.error_load_drawing";
inline constexpr const char* ErrorSomethingWentWrong = "ui.mp.error_something_went_wrong";
inline constexpr const char* ConnectionLostWithCause = "ui.mp.connection_lost_with_cause";
inline constexpr const char* EmojiLimitReached = "ui.mp.emoji_limit_reached";
inline constexpr const char* OpponentsNotLoaded = "ui.mp.opponents_not_loaded";
inline constexpr const char* SaveFailed = "ui.mp.save_failed";
}  // namespace Multiplayer

namespace ConfirmLeaveDrawing {
inline constexpr const char* Title = "ui.cld.title";
inline constexpr const char* Message = "ui.cld.message";
inline constexpr const char* LeaveButton = "ui.cld.leave_button";
inline constexpr const char* StayButton = "ui.cld.stay_button";
}  // namespace ConfirmLeaveDrawing

namespace ColorPicker {
inline constexpr const char* CancelButton = "ui.cp.cancel_button";
inline constexpr const char* ApplyButton = "ui.cp.apply_button";
}  // namespace ColorPicker

namespace Profile {
inline constexpr const char* Title = "ui.pr.title";
inline constexpr const char* LevelLabel = "ui.pr.level_label";
inline constexpr const char* DrawingsCounterLabel = "ui.pr.drawings_counter_label";
inline constexpr const char* StreakCounterLabel = "ui.pr.streak_counter_label";
inline constexpr const char* StreakCounterLabelPlural = "ui.pr.streak_counter_label_plural";
inline constexpr const char* AchievementsCounterLabel = "ui.pr.achievements_counter_label";
inline constexpr const char* AgeButtonLabel = "ui.pr.age_button_label";
inline constexpr const char* AchievementsTab = "ui.pr.achievements_tab";
inline constexpr const char* FriendsTab = "ui.pr.friends_tab";
}  // namespace Profile

namespace ArtBattleFilters {
inline constexpr const char* Title = "ui.abf.title";
inline constexpr const char* Tab2Players = "ui.abf.tab_2_players";
inline constexpr const char* Tab3Players = "ui.abf.tab_3_players";
inline constexpr const char* Tab4Players = "ui.abf.tab_4_players";
inline constexpr const char* PublicRoomsLoading = "ui.abf.public_rooms_loading";
inline constexpr const char* RandomMode = "ui.abf.random_mode";
inline constexpr const char* FriendsMode = "ui.abf.friends_mode";
inline constexpr const char* PublicRoomsMode = "ui.abf.public_rooms_mode";
}  // namespace ArtBattleFilters

namespace DadiZaze {
inline constexpr const char* ModesTitle = "ui.dr.modes_title";
inline constexpr const char* LevelBattleOfMages = "ui.dr.level_battle_of_mages";
inline constexpr const char* LevelBattleOfMagesPro = "ui.dr.level_battle_of_mages_pro";
inline constexpr const char* Loading = "ui.dr.loading";
inline constexpr const char* FailedToLoad = "ui.dr.failed_to_load";
inline constexpr const char* CountdownReady = "ui.dr.countdown_ready";
inline constexpr const char* CountdownDraw = "ui.dr.countdown_draw";
inline constexpr const char* ResultDraw = "ui.dr.result_draw";
inline constexpr const char* ResultVictory = "ui.dr.result_victory";
inline constexpr const char* ResultDefeat = "ui.dr.result_defeat";
}  // namespace DadiZaze

namespace Dialogs::FriendActions {
inline constexpr const char* FriendFallback = "ui.dlg.friend_actions.friend_fallback";
}  // namespace Dialogs::FriendActions

namespace Dialogs::GameInvite {
inline constexpr const char* Title = "ui.dlg.game_invite.title";
inline constexpr const char* InviteMessage = "ui.dlg.game_invite.invite_message";
inline constexpr const char* RoomLabel = "ui.dlg.game_invite.room_label";
inline constexpr const char* JoinButton = "ui.dlg.game_invite.join_button";
inline constexpr const char* DeclineButton = "ui.dlg.game_invite.decline_button";
inline constexpr const char* FriendFallback = "ui.dlg.game_invite.friend_fallback";
inline constexpr const char* DrawingFallback = "ui.dlg.game_invite.drawing_fallback";
inline constexpr const char* Error = "ui.dlg.game_invite.error";
}  // namespace Dialogs::GameInvite

namespace Dialogs::AgeInput {
inline constexpr const char* Title = "ui.dlg.age.title";
inline constexpr const char* YearLabel = "ui.dlg.age.year_label";
inline constexpr const char* MonthLabel = "ui.dlg.age.month_label";
inline constexpr const char* DayLabel = "ui.dlg.age.day_label";
inline constexpr const char* Apply = "ui.dlg.age.apply";
inline constexpr const char* ErrInvalidDate = "ui.dlg.age.err_invalid_date";
inline constexpr const char* ErrFutureDate = "ui.dlg.age.err_future_date";
inline constexpr const char* ErrUnrealistic = "ui.dlg.age.err_unrealistic";
}  // namespace Dialogs::AgeInput

namespace Dialogs::DrawingIdeaAuthor {
inline constexpr const char* MessageTemplate = "ui.dlg.drawing_idea_author.message_template";
}  // namespace Dialogs::DrawingIdeaAuthor

namespace Dialogs::ReportOpponent {
inline constexpr const char* Title = "ui.dlg.report_opponent.title";
inline constexpr const char* DefaultPlayerFormat = "ui.dlg.report_opponent.default_player_format";
inline constexpr const char* Thanks = "ui.dlg.report_opponent.thanks";
inline constexpr const char* ReportButton = "ui.dlg.report_opponent.report_button";
}  // namespace Dialogs::ReportOpponent

namespace Dialogs::FriendInvite {
inline constexpr const char* Title = "ui.dlg.friend_invite.title";
inline constexpr const char* MessageTemplate = "ui.dlg.friend_invite.message_template";
inline constexpr const char* PlayerFallback = "ui.dlg.friend_invite.player_fallback";
}  // namespace Dialogs::FriendInvite

namespace Friends {
inline constexpr const char* Incoming = "ui.fr.incoming";
inline constexpr const char* Outgoing = "ui.fr.outgoing";
inline constexpr const char* FriendsList = "ui.fr.friends";
inline constexpr const char* IncomingWithCount = "ui.fr.incoming_with_count";
inline constexpr const char* OutgoingWithCount = "ui.fr.outgoing_with_count";
inline constexpr const char* FriendsWithCount = "ui.fr.friends_with_count";
inline constexpr const char* Accept = "ui.fr.accept";
inline constexpr const char* Decline = "ui.fr.decline";
inline constexpr const char* Cancel = "ui.fr.cancel";
inline constexpr const char* Remove = "ui.fr.remove";
inline constexpr const char* Block = "ui.fr.block";
inline constexpr const char* FriendActionsTitle = "ui.fr.friend_actions_title";
inline constexpr const char* FriendActionsMessage = "ui.fr.friend_actions_message";
inline constexpr const char* More = "ui.fr.more";
inline constexpr const char* InviteFriend = "ui.fr.invite_by_link";
inline constexpr const char* AddByCode = "ui.fr.add_by_code";
inline constexpr const char* BlockedUsers = "ui.fr.blocked_users";
inline constexpr const char* Loading = "ui.fr.loading";
inline constexpr const char* Empty = "ui.fr.empty";
inline constexpr const char* Error = "ui.fr.error";
inline constexpr const char* AddFriendTitle = "ui.fr.add_friend_title";
inline constexpr const char* AddFriendPlaceholder = "ui.fr.add_friend_placeholder";
inline constexpr const char* AddFriendButton = "ui.fr.add_friend_button";
inline constexpr const char* AddFriendSuccess = "ui.fr.add_friend_success";
inline constexpr const char* AddFriendFailed = "ui.fr.add_friend_failed";
inline constexpr const char* RemoveFriendSuccess = "ui.fr.remove_friend_success";
inline constexpr const char* RemoveFriendFailed = "ui.fr.remove_friend_failed";
inline constexpr const char* BlockFriendSuccess = "ui.fr.block_friend_success";
inline constexpr const char* BlockFriendFailed = "ui.fr.block_friend_failed";
inline constexpr const char* TooManyBlocked = "ui.fr.too_many_blocked";
inline constexpr const char* UnblockFriendSuccess = "ui.fr.unblock_friend_success";
inline constexpr const char* UnblockFriendFailed = "ui.fr.unblock_friend_failed";
inline constexpr const char* AcceptRequestSuccess = "ui.fr.accept_request_success";
inline constexpr const char* AcceptRequestFailed = "ui.fr.accept_request_failed";
inline constexpr const char* DeclineRequestSuccess = "ui.fr.decline_request_success";
inline constexpr const char* DeclineRequestFailed = "ui.fr.decline_request_failed";
inline constexpr const char* CancelRequestSuccess = "ui.fr.cancel_request_success";
inline constexpr const char* CancelRequestFailed = "ui.fr.cancel_request_failed";
inline constexpr const char* InvalidCode = "ui.fr.invalid_code";
inline constexpr const char* CodeNotFound = "ui.fr.code_not_found";
inline constexpr const char* CannotAddSelf = "ui.fr.cannot_add_self";
inline constexpr const char* AlreadyFriends = "ui.fr.already_friends";
inline constexpr const char* RequestAlreadySent = "ui.fr.request_already_sent";
inline constexpr const char* RequestNotFound = "ui.fr.request_not_found";
inline constexpr const char* Blocked = "ui.fr.blocked";
inline constexpr const char* RateLimited = "ui.fr.rate_limited";
inline constexpr const char* NetworkError = "ui.fr.network_error";
inline constexpr const char* NotSignedIn = "ui.fr.not_signed_in";
inline constexpr const char* FriendCodeCopied = "ui.fr.friend_code_copied";
inline constexpr const char* InvalidName = "ui.fr.invalid_name";
inline constexpr const char* NicknameUpdateSuccess = "ui.fr.nickname_update_success";
inline constexpr const char* AvatarUpdateSuccess = "ui.fr.avatar_update_success";
inline constexpr const char* UnknownPlayer = "ui.fr.unknown_player";
}  // namespace Friends

// What is made of ids: names of groups, drawings, brushes and rewards.
namespace Content {
inline constexpr const char* CatRoot = "cat.";
inline constexpr const char* DrwRoot = "drw.";
inline constexpr const char* BatRoot = "bat.";
inline constexpr const char* BrushRoot = "brh.";
inline constexpr const char* AchRoot = "ach.";
inline std::string Category(const std::string& categoryId) { return CatRoot + categoryId; }
inline std::string Drawing(const std::string& drawingId) { return DrwRoot + drawingId; }
inline std::string Battle(const std::string& battleId) { return BatRoot + battleId; }
inline std::string Brush(const std::string& brushId) { return BrushRoot + brushId; }
inline std::string Achievement(const std::string& achievementKey) { return AchRoot + achievementKey; }
}  // namespace Content

}  // namespace quenrel::LocKeys
