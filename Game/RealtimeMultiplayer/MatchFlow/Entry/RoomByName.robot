# One child taps Join before the other has made the room, then has the password wrong, and then gets in.
# Both pick regions that the server doesn't have, and write the room's name in their own way.
players A B:ar_SA
all: tap GroupView_art_battle
all: tap FriendsButton
all: tap MultiplayerItem_WaterAndFire
B: resize 1440x1080
B: choose RegionDropdown "asia"
B: type JoinRoomNameInput "my tigers"
B: type JoinRoomPasswordInput "0815"
B: tap JoinRoomButton
B: expect ErrorMark visible within 8
B: sleep 0.5
B: shot RoomNotFound.png

A: choose RegionDropdown "us"
A: type CreateRoomNameInput "My Tigers!"
A: type CreateRoomPasswordInput "4711"
A: tap CreateRoomButton
A: expect RoomNameText text "My_Tigers" within 8

B: expect JoinRoomButton enabled
B: tap JoinRoomButton
B: expect ErrorMark visible within 5
B: type JoinRoomPasswordInput "4711"
B: tap JoinRoomButton
B: expect RoomNameText contains "My_Tigers" within 5
