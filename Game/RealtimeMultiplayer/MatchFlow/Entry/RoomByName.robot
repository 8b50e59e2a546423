# One child makes a room from the list; the other gets the name wrong, then the password, and then gets in.
players A B:ar_SA
all: tap GroupView_art_battle
all: tap FriendsButton
all: tap MultiplayerItem_WaterAndFire
A: type CreateRoomNameInput "Tigers"
A: type CreateRoomPasswordInput "4711"
A: tap CreateRoomButton
A: expect RoomNameText contains "Tigers" within 5

B: resize 1440x1080
B: type JoinRoomNameInput "Lions"
B: type JoinRoomPasswordInput "0815"
B: tap JoinRoomButton
B: expect ErrorMark visible within 5
B: sleep 0.5
B: shot RoomNotFound.png
B: type JoinRoomNameInput "Tigers"
B: tap JoinRoomButton
B: expect ErrorMark visible within 5
B: type JoinRoomPasswordInput "4711"
B: tap JoinRoomButton
B: expect RoomNameText contains "Tigers" within 5
