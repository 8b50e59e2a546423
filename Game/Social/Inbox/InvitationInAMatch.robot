# An invitation fetches a child out of a match against ghosts, but waits while she is in a room.
players A B
all: resize 960x540
all: wait GroupView_Animals
A: introduce fox "TinyFox17"
B: introduce owl "BraveOwl"
B: befriend $fox
A: befriend $owl
sleep 6
all: tap GroupView_art_battle
B: tap MultiplayerItem_DragonFamily
B: expect NextButton enabled within 15
A: tap FriendsButton
A: tap Players2Button
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap InviteFriendButton
A: tap InviteButton
B: wait AcceptButton 12
B: tap AcceptButton
A: expect StatusText text "Press Start to ready" within 10

A: invite $owl DragonFamily "Later"
sleep 10
B: expect IncomingGameInviteDialog hidden
B: tap LeaveButton
B: tap CancelButton
B: expect RoomNameText text "Room: Later" within 5
