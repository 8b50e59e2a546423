# Children call every room "Tigers". One after the other they are still different rooms.
players A B
all: tap GroupView_art_battle
all: tap FriendsButton
all: tap MultiplayerItem_WaterAndFire
A: type CreateRoomNameInput "Tigers"
A: type CreateRoomPasswordInput "4711"
A: tap CreateRoomButton
A: expect StartButtonLabel text "Waiting..." within 10
A: tap LeaveButton
B: type CreateRoomNameInput "tigers"
B: type CreateRoomPasswordInput "4711"
B: tap CreateRoomButton
B: expect StartButtonLabel text "Waiting..." within 10
A: type JoinRoomNameInput "Tigers"
A: type JoinRoomPasswordInput "4711"
A: tap JoinRoomButton
all: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect NextButton enabled within 15
all: trace 1 0 3000
all: tap NextButton
sleep 0.5
all: expect Opponent0 value 0.17

# A's line breaks in the middle of the match, and B has made another room meanwhile, for another picture.
A: network lost
A: expect StartButtonLabel text "Reconnect" within 12
B: tap MenuButton
B: tap LeaveButton
B: tap FriendsButton 15
B: tap Players3Button
B: tap MultiplayerItem_IceCreamTower
B: type CreateRoomNameInput "Tigers"
B: type CreateRoomPasswordInput "4711"
sleep 11
B: tap CreateRoomButton
B: expect StartButtonLabel text "Waiting..." within 10
A: network on
A: tap StartButton
A: expect NotificationView text "Drawing saved" within 5
A: expect StatusText text "Room not found. Try using the invite link/code."
A: saved 2
A: sleep 0.7
A: shot RoomsOfOneName-gone.png

# The new one is open, and knows nothing of the old match.
A: tap LeaveButton
A: type JoinRoomNameInput "Tigers"
A: type JoinRoomPasswordInput "4711"
A: tap JoinRoomButton
all: expect StatusText text "Press Start to ready" within 10
all: expect DrawingTitleText text "Ice Cream Tower"
all: tap StartButton
all: expect NextButton enabled within 15
all: expect Opponent0 value 0
A: shot RoomsOfOneName-new.png
all: draw 1 0 3000
all: expect ResultText visible within 5
all: expect NotificationView text "Drawing saved" within 15
A: saved 2 picture
B: compare $picture
