# Whoever comes back before the server has missed the old line is one player all the same: for a friend who joins at that
# moment, and in a full room.
players A B C
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players3Button
A: tap MultiplayerItem_IceCreamTower
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B,C: wait GroupView_Animals
B: link $url
A,B: expect StatusText text "Press Start to ready" within 10
B: network lost
B: expect StartButtonLabel text "Reconnect" within 5
B: network on
B: tap StartButton
B: expect StatusText text "Press Start to ready" within 5
C: link $url
C: expect StatusText text "Press Start to ready" within 10
all: shot BackBeforeMissed-lobby.png
all: tap StartButton
B: expect StatusText text "Match in progress" within 5
B: tap StartButton
all: expect NextButton enabled within 15
all: trace 1 0 3000
all: tap NextButton

C: network lost
C: expect StartButtonLabel text "Reconnect" within 5
C: network on
C: tap StartButton
C: expect BackButton enabled within 5
sleep 12
all: draw 1 0 3000
all: expect ResultText visible within 10
all: expect NotificationView text "Drawing saved" within 15
C: sleep 1
C: shot BackBeforeMissed-result.png
C: saved 3 picture
A,B: compare $picture
