# Takes the README's pictures; scripts/pictures plays it.
players A B
A: wait GroupView_Animals
sleep 1
A: shot menu.png

# Alone
A: tap GroupView_Animals
A: tap PreviewItem_Elephant
A: wait NextButton
A: trace
A: tap NextButton
A: trace
A: tap NextButton
A: trace 0.8
A: shot drawing.png
A: draw
A: wait ShareButton
sleep 6
A: shot result.png
A: tap MenuButton
A: tap BackButton
A: tap GroupView_Neon
A: tap PreviewItem_NeonGuitar
A: wait NextButton
A: draw
A: tap MenuButton
A: tap BackButton
A: tap GroupView_PixelArt
A: tap PreviewItem_PixelHeart
A: wait NextButton
A: draw
A: tap MenuButton
A: tap BackButton

# The battle
B: tap GroupView_dadi_zaze
B: tap BattleLevel_MageFigures
B: wait TimerText 15
B: cast 1 0.1 600
sleep 2
B: cast 1 0.1 600
sleep 3
B: cast 1 0.1 600
sleep 0.75
B: shot battle.png
B: fight 1 0.1 2000
B: tap QuitButton

# With ghosts
A: tap GroupView_art_battle
A: tap MultiplayerItem_IceCreamTower
A: expect Opponent0 visible within 15
A: trace
A: tap NextButton
sleep 15
A: trace
A: tap NextButton
sleep 15
A: trace 0.7
A: shot ghosts.png
A: draw
A: wait ResultText 120
A: tap MenuButton

# Live
A: tap FriendsButton
A: tap MultiplayerItem_WaterAndFire
A: type CreateRoomNameInput "Kitchen"
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
all: expect StatusText text "Press Start to ready" within 10
B: tap StartButton
sleep 5
A: shot room.png
A: tap StartButton
all: expect NextButton enabled within 15
all: draw
all: wait ResultText
sleep 8
A: shot live.png
A: tap MenuButton
A: tap BackButton

A: tap Saved
A: wait SavedDrawing_3
sleep 2
A: shot sketchbook.png
A: tap BackButton
A: tap AchievementsButton
A: tap CancelButton
sleep 5
A: shot profile.png
