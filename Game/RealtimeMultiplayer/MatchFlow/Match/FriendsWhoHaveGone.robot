# Friends who finish and go while a player is away. First nobody is left who knows their part: what was seen of it stays.
players A B C
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players2Button
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B,C: wait GroupView_Animals
B: link $url
A,B: expect StatusText text "Press Start to ready" within 10
A,B: tap StartButton
A,B: expect NextButton enabled within 15
A,B: trace 1 0 3000
A,B: tap NextButton
A,B: trace 1 0 3000
A,B: tap NextButton
B: trace 1 0 3000
A: expect Opponent0 value 0.33

A: network off
A: expect StartButtonLabel text "Reconnect" within 12
B: draw 1 0 3000
B: expect NotificationView text "Drawing saved" within 15
B: tap MenuButton
B: wait FriendsButton 15
A: network on
A: tap StartButton
A: expect BackButton enabled within 10
sleep 1
A: shot FriendsWhoHaveGone-seen.png
A: expect Opponent0 value 0.33
A: draw 1 0 3000
A: expect NotificationView text "Drawing saved" within 15
A: saved 2
sleep 2
A: shot FriendsWhoHaveGone-alone.png
A: tap MenuButton
A: wait FriendsButton 15

# Then C is still there, and tells what B has drawn since, and how it comes alive.
A: tap FriendsButton
A: tap Players3Button
A: tap MultiplayerItem_IceCreamTower
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
B: wait StartButton
C: link $url
C: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect NextButton enabled within 15
all: trace 1 0 3000
A: network off
A: expect StartButtonLabel text "Reconnect" within 12
B: draw 1 0 3000
B: expect PlayerStatsUI visible within 5
B: tap MenuButton
B: wait FriendsButton 15
A: network on
A: tap StartButton
A: expect BackButton enabled within 10
A,C: draw 1 0 3000
A,C: expect NotificationView text "Drawing saved" within 15
sleep 1
A,C: shot FriendsWhoHaveGone-1.png
sleep 0.7
A,C: shot FriendsWhoHaveGone-2.png
A: saved 3 picture
C: compare $picture
