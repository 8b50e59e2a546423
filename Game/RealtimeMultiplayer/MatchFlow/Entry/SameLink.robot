# A room's link works whenever it is tapped: after "Game full", after Leave, and for who is there already.
players A B C:de_DE
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: expect StatusText text "Waiting for players..." within 10
A: tap ShareButton
A: remember url link
B: link $url
B: expect StatusText text "Press Start to ready" within 10
C: link $url
C: expect StatusText contains "Der Raum ist voll" within 10

B: tap LeaveButton
B: wait CreateRoomButton
C: sleep 2
C: link $url
C: expect StatusText text "Tippe auf „Start“, wenn du bereit bist" within 10
C: tap LeaveButton
C: wait CreateRoomButton
C: sleep 2
C: link $url
C: expect StatusText text "Tippe auf „Start“, wenn du bereit bist" within 10

# Pasted in place of a room's name it works as well.
C: tap LeaveButton
C: wait CreateRoomButton
C: sleep 2
C: clipboard "Room_1234$url…komm!"
C: paste JoinRoomNameInput
C: tap JoinRoomButton
C: expect StatusText text "Tippe auf „Start“, wenn du bereit bist" within 10

A: tap StartButton
A: expect ReadyBadge visible
C: sleep 2
C: link $url
C: sleep 2
A: expect ReadyBadge visible
C: tap StartButton
A,C: wait NextButton 15
