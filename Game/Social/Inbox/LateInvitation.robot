# Invitations reach a child who has only just got a friend, whose game was there before the server, whose clock is fast.
players A B
all: wait GroupView_Animals
A: introduce fox "TinyFox17"
B: introduce owl "BraveOwl"

# The first request is accepted while she draws.
B: befriend $fox
B: tap GroupView_Animals
B: tap PreviewItem_Hedgehog
B: wait NextButton
sleep 6
A: befriend $owl
A: invite $owl WaterAndFire "Room_1"
B: wait DeclineButton 12
B: tap DeclineButton

B: kill
server stop
B: start
sleep 30
server start
A: invite $owl WaterAndFire "Room_2"
B: expect RoomNameText text "Room: Room_2" within 60
B: tap DeclineButton
B: clock +1h
A: invite $owl WaterAndFire "Room_3"
B: expect RoomNameText text "Room: Room_3" within 12
B: tap DeclineButton

# Who waits in a room for long is still online.
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players2Button
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: wait InviteFriendButton 10
sleep 150
B: tap ProfileButton
B: tap CancelButton
B: tap FriendsTabButton
B: expect Row[TinyFox17]/OnlineMark visible within 5
