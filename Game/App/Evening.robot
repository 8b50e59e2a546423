# One long evening for two new players: every way to play, then all is switched off and on, and nothing is lost.
players A B
clock 2027-01-15T18:00
all: resize 960x540

# Each draws alone.
A: tap GroupView_Flowers
A: tap PreviewItem_Daisy
B: tap GroupView_PixelArt
B: tap PreviewItem_PixelHeart
all: wait NextButton
all: draw 1 0 2000
all: wait ShareButton
sleep 3
all: shot Evening-01-alone.png
all: tap MenuButton
all: tap BackButton

# The sketchbook draws it again, and it is shared.
all: tap Saved
all: expect SavedDrawing_1 hidden
all: tap SavedDrawing_0
all: tap SkipButton
all: tap ShareButton
all: expect NotificationView contains "Your drawing is saved in the folder Pictures" within 6
sleep 0.5
A: shot Evening-02-shared.png
all: tap BackButton
all: wait SavedDrawing_0
all: tap BackButton

# A birthday, a name and a new look.
all: tap AchievementsButton
all: tap YearSlider
all: tap OkButton
all: tap RandomNameButton
A: remember a text NameText
B: remember b text NameText
all: tap AvatarButton
all: tap Category_HairStyle
A: tap Option_11
A: tap Swatch_7
B: tap Option_4
B: tap Swatch_2
all: tap SaveButton
sleep 4
all: shot Evening-03-avatar.png
all: tap BackButton

# They become friends.
all: tap FriendsTabButton
all: tap InviteByLinkButton
A: tap MyCodeButton
A: remember code clipboard
A: tap CloseButton
B: type InputField "$code"
B: tap AddButton
A: wait Row[$b]/AcceptButton 12
A: tap Row[$b]/AcceptButton
B: expect Row[$a]/OnlineMark visible within 12
sleep 2
all: shot Evening-04-friends.png
all: tap CloseButton

# A draws against a ghost while B wins a battle.
A: tap GroupView_art_battle
A: tap MultiplayerItem_WaterAndFire
A: expect Opponent0 visible within 15
A: draw
A: expect ResultText text "Victory" within 120
sleep 3
A: shot Evening-05-ghost.png
A: tap MenuButton
B: tap GroupView_dadi_zaze
B: tap BattleLevel_MageFigures
B: wait TimerText 15
B: fight 1 0.05 1500
B: expect ResultText text "Victory!" within 10
sleep 1
B: shot Evening-06-battle.png
B: tap QuitButton
B: wait GroupView_dadi_zaze

# A invites B, and they draw one picture.
A: tap FriendsButton
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap InviteFriendButton
A: tap Row[$b]/InviteButton
B: wait AcceptButton 15
B: expect FriendNameText contains "$a"
B: shot Evening-07-invited.png
B: tap AcceptButton
all: expect StatusText text "Press Start to ready" within 10
sleep 1
A: shot Evening-08-lobby.png
all: tap StartButton
all: expect NextButton enabled within 15
B: draw 1 0 2000
A: draw 0.7 0.05 2000
B: expect ResultText text "Victory" within 5
A: expect ResultText text "Defeat" within 5
sleep 2
all: shot Evening-09-live.png
all: tap MenuButton
all: tap BackButton
all: tap AchievementsButton
all: wait AvatarButton
A: remember xpOfA text XpText
B: remember xpOfB text XpText

# No goodbye for games or server.
all: kill
server stop
clock +14h
server start
all: start
all: resize 960x540
all: wait GroupView_Animals
sleep 1
all: shot Evening-10-morning.png
all: tap AchievementsButton
all: wait AvatarButton
all: expect AgeInputDialog hidden
A: expect NameText text "$a"
B: expect NameText text "$b"
A: expect XpText text "$xpOfA"
B: expect XpText text "$xpOfB"
A: expect CompletedDrawingsText text "Drawings - 3"
B: expect CompletedDrawingsText text "Drawings - 2"
all: expect StreakText text "Streak - 1 day"
all: expect Sticker_DrawingsCompleted_1 value 1
A: expect Sticker_ArtBattleWins_1 value 1
B: expect Sticker_ArtBattleWins_1 value 0
sleep 2
all: shot Evening-11-profile.png
all: tap FriendsTabButton
A: expect IdText contains "$code" within 5
A: expect Row[$b]/Eyes visible within 12
B: expect Row[$a]/Eyes visible within 12
sleep 2
all: shot Evening-12-friends.png

# Choosing last night's look again changes nothing.
all: tap AvatarButton
all: tap Category_HairStyle
A: tap Option_11
A: tap Swatch_7
B: tap Option_4
B: tap Swatch_2
all: expect SaveButton disabled
all: tap BackButton
all: wait AvatarButton
all: tap CloseButton
all: tap Saved
A: wait SavedDrawing_2
B: wait SavedDrawing_1
sleep 1
all: shot Evening-13-sketchbook.png
A: saved 2 picture
B: compare $picture
A: tap SavedDrawing_2
B: tap SavedDrawing_1
all: tap SkipButton
all: wait ReplayButton
all: shot Evening-14-replay.png
