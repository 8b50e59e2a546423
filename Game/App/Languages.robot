# A tour of every screen and dialog, on which A proofreads all texts at 4:3 and 20:9. scripts/languages shows it.
# also in ar_SA at 1440x1080
# also in cs_CZ at 1440x1080
# also in de_DE at 1440x1080
# also in es_ES at 1440x1080
# also in fr_FR at 1440x1080
# also in id_ID at 1440x1080
# also in it_IT at 1440x1080
# also in nl_NL at 1440x1080
# also in pl_PL at 1440x1080
# also in pt_BR at 1440x1080
# also in ro_RO at 1440x1080
# also in ru_RU at 1440x1080
# also in tr_TR at 1440x1080
# also in uk_UA at 1440x1080
# also in vi_VN at 1440x1080
players A B
A: unfinished Sea
all: blind
# What has no key, and is the same in every language.
A: foreign Support Auto eu Zuz

# The menu, and a drawing alone.
all: wait GroupView_Animals
sleep 2
A: read menu
A: try GroupView_Animals cat.*
A: tap GroupView_Sea
A: sleep 0.8
A: read banner
A: try NotificationView ui.common.*failed ui.common.saved ui.share.picture_kept ui.share.text_copied ui.share.failed ui.share.own_server ui.av.save* ui.mp.* ui.mpr.error_* ui.mpr.status_connection_* ui.fr.* ui.dlg.*.error ui.dlg.*.thanks
A: expect NotificationView hidden within 6
A: tap Saved
A: sleep 1
A: read empty-sketchbook
A: tap BackButton
A: tap GroupView_Flowers
A: wait PreviewItem_Daisy
A: sleep 1
A: read group
A: try PreviewItem_Daisy drw.*
A: tap PreviewItem_Daisy
A: trace 0.2 0 5000
A: tap BrushPreviewButton
A: sleep 0.5
A: read brushes
A: tap Brush_watercolor
A: tap OpenColorPickerButton
A: sleep 0.6
A: read colours
A: tap CancelButton
A: tap MenuButton
A: sleep 0.6
A: read leave
A: tap StayButton
A: draw 0.2 0 5000
A: wait ShareButton
A: sleep 6
A: read result
A: tap MenuButton
A: tap BackButton
A: expect ToastView visible within 10
A: sleep 0.8
A: read toast
A: tap Saved
A: tap OptionsButton_0
A: sleep 0.6
A: read details
A: try DialogTitle drw.* bat.* ui.sb.untitled_drawing
A: tap CloseButton
A: tap BackButton

# The profile. The middle of the years makes a grown-up, who may make public rooms.
A: tap ProfileButton
A: tap YearSlider
A: read birthday
A: try ErrorText ui.dlg.age.err_*
A: tap OkButton
A: sleep 1
A: read profile
A: try StreakText ui.pr.streak_*
A: tap AvatarButton
A: tap Category_HairStyle
A: sleep 1.5
A: read avatar
A: try OptionsTitleText ui.av.category_*
A: tap BackButton
A: tap FriendsTabButton
A: sleep 1
A: read no-friends
A: try StateText ui.fr.loading ui.fr.network_error
A: tap InviteByLinkButton
A: sleep 0.6
A: read add-friend
A: tap CloseButton
A: introduce fox "TinyFox17"
B: introduce owl "CuriousPanda47"
A: link quenrel://join/?friendCode=$owl
A: wait DeclineButton
A: sleep 0.6
A: read friend-link
A: tap AcceptButton
A: tap FriendsTabButton
A: wait Row[CuriousPanda47]/CancelButton
A: sleep 0.6
A: read outgoing
A: tap Row[CuriousPanda47]/CancelButton
A: sleep 1
B: befriend $fox
A: tap FriendsTabButton
A: wait Row[CuriousPanda47]/AcceptButton 12
A: read incoming
A: tap Row[CuriousPanda47]/AcceptButton
A: tap Row[CuriousPanda47]/MoreButton
A: sleep 0.6
A: read friend
A: tap CancelButton
A: tap CloseButton
A: wait GroupView_Animals
B: invite $fox IceCreamTower "Room_4821"
A: wait DeclineButton 15
A: sleep 0.6
A: read invitation
A: try DrawingTitleText bat.*
A: tap DeclineButton

# Rooms, and a live match.
A: tap GroupView_art_battle
A: sleep 1
A: read pictures
A: try MultiplayerItem_WaterAndFire bat.*
A: tap FriendsButton
A: sleep 1
A: read friends-pictures
A: tap MultiplayerItem_WaterAndFire
A: wait CreateRoomButton
A: sleep 0.6
A: read forms
A: try DrawingTitleText bat.*
A: type JoinRoomNameInput "4711"
A: type JoinRoomPasswordInput "4711"
A: tap JoinRoomButton
A: expect ErrorMark visible within 10
A: sleep 0.6
A: read room-error
A: try StatusText ui.mpr.error_* ui.mpr.status_connection_*
A: tap PrivateRoomToggle
A: sleep 0.6
A: read consent
A: tap OkButton
A: sleep 0.6
A: read public-form
A: network silent
A: tap CreateRoomButton
A: sleep 0.6
A: read busy
A: try BusyText ui.mpr.overlay_* ui.mpr.status_*ing* ui.mpr.*ing_*region*
A: network on
A: tap InviteFriendButton
A: wait InviteButton
A: sleep 0.6
A: read invite-friend
A: tap CloseButton
A: tap ShareButton
A: remember url link
B: link $url
B: tap StartButton
A: sleep 1
A: read lobby
A: try StatusText ui.mpr.status_* ui.mpr.*invite*
A: try StartButtonLabel ui.mpr.start_btn_* ui.mpr.reconnect
A: tap StartButton
A: expect BackButton enabled within 15
B: quit
A: tap MenuButton
A: tap LeaveButton
A: wait FriendsButton
A: tap BackButton
A: tap ProfileButton
A: tap FriendsTabButton
A: tap Row[CuriousPanda47]/MoreButton
A: tap BlockButton
A: tap BlockedUsersButton
A: sleep 0.6
A: read blocked
A: tap UnblockButton
A: sleep 1
A: read none-blocked
A: tap CloseButton
A: sleep 0.6
A: tap CloseButton

# A match against recorded players.
A: match IceCreamTower 0
A: expect Opponent1 visible within 15
A: sleep 0.5
A: read match
A: try StatusText ui.mp.countdown_*
A: expect NextButton enabled within 10
A: tap EmojiButton
A: sleep 0.6
A: read emoji
A: tap CloseButton
A: tap ReportButton
A: sleep 0.6
A: read report
A: tap CloseButton
A: draw 0.2 0 5000
A: expect ResultText visible within 180
A: sleep 2
A: read match-result
A: try ResultText ui.mp.result_* ui.mp.place_template
A: tap MenuButton
A: tap BackButton

# A battle.
A: tap GroupView_dadi_zaze
A: sleep 1
A: read levels
A: tap BattleLevel_MageFigures
A: expect StatusText visible within 8
A: sleep 0.5
A: read countdown
A: try StatusText ui.dr.loading ui.dr.failed_to_load ui.dr.countdown_*
A: wait TimerText
A: cast 1 0 5000
A: expect AccuracyText visible
A: read battle
A: fight 1 0 5000
A: wait ResultText
A: sleep 1
A: read battle-result
A: try ResultText ui.dr.result_*

# No player gets to the list of public rooms or a battle's figures, no picture names who thought of it, and no desktop
# asks the question about adverts.
A: verdict UI/Kit UI/Dialogs/AdsConsentEntryDialog UI/Dialogs/DrawingIdeaAuthorDialog UI/RealtimeMultiplayer/PublicRoomItemView UI/DadiZaze/DadiZazePlayerStatsUI
