# Matches that not everybody finishes. Who has finished keeps the picture, as far as it has come, and has a way on.
players A B:ar_SA C
A,C: resize 960x540
B: resize 720x540
all: tap GroupView_art_battle
all: tap FriendsButton
all: tap Players3Button
all: tap MultiplayerItem_IceCreamTower
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B,C: link $url
A: expect StatusText text "Press Start to ready" within 10
sleep 2
B,C: tap StartButton
sleep 0.5
A: tap StartButton
all: expect NextButton enabled within 15

# C never gets beyond the first step. A doesn't wait for that.
C: trace
A,B: draw 0.5
A,B: expect OpponentStats_0 visible
sleep 3
A,B: expect ResultText hidden
B: shot Unfinished-waiting.png
A: tap MenuButton
A: expect NotificationView text "Drawing saved" within 5
A: wait FriendsButton
A: saved 3 picture

# B does, until the server stops.
B: expect MenuButton enabled
server stop
B: wait FriendsButton 15
B: compare $picture
C: quit

# Nobody waits for one whose game has gone.
server start
A,B: tap FriendsButton
A,B: tap Players2Button
A,B: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
A: expect StatusText text "Press Start to ready" within 10
B: tap StartButton
sleep 0.5
A: tap StartButton
all: expect NextButton enabled within 15
B: trace
A: draw 0.5
A: expect PlayerStatsUI visible within 5
B: kill
A: expect NotificationView text "Drawing saved" within 15
A: saved 2
A: sleep 2
A: shot Unfinished-alone.png
A: tap MenuButton
A: wait FriendsButton
