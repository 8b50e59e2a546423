# A match that breaks off for good. One gives up returning, the other finds that the room is gone: each keeps what was
# drawn, and keeps it once.
players A B
all: tap GroupView_art_battle
all: tap FriendsButton
all: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
all: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect NextButton enabled within 15
all: trace 1 0 3000
all: tap NextButton
all: trace 1 0 3000

sleep 1
server stop
all: expect StartButtonLabel text "Reconnect" within 12
A: tap LeaveButton
A: expect NotificationView text "Drawing saved" within 5
A: saved 2 picture

server start
B: tap StartButton
B: expect NotificationView text "Drawing saved" within 15
B: shot GivenUp-gone.png
B: compare $picture
B: tap LeaveButton
B: sleep 3
all: tap CancelButton
all: tap BackButton
all: tap Saved
all: wait SavedDrawing_0
all: expect SavedDrawing_1 hidden
B: shot GivenUp-sketchbook.png
