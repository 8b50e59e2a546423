# The server stops in the middle of a match: both are told, and both have a way on.
players A B
all: wait GroupView_Animals
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
all: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect BackButton enabled within 15
A: trace 1 0 3000
B: tap EmojiButton

server stop
all: expect NotificationView contains "Connection lost" within 12
all: expect StartButtonLabel text "Reconnect"
B: expect EmojiDialog hidden
A: shot MatchWithoutServer.png
A: tap StartButton
A: expect BusyPanel visible
A: expect StartButton enabled within 13

# The room is gone with it. A new one knows nothing of the old match.
server start
all: tap LeaveButton
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
all: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
A: expect StatusText text "Ready?" within 5
all: expect BackButton enabled within 15
all: expect Opponent0 value 0
