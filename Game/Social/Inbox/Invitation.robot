# A friend's invitation finds a child in the main menu.
players A B C:ar_SA
all: wait GroupView_Animals
A: introduce fox "TinyFox17"
B: introduce owl "<b>BraveOwl</b> WWWWWWWWWWWWWWWW"
C: introduce bee "LuckyBee93"

# B and C ask first, so they haven't heard yet that they have a friend.
B,C: befriend $fox
A: befriend $owl
A: befriend $bee
sleep 6
A: invite $owl WaterAndFire "Room_4821"
A: invite $bee IceCreamTower "Room_4821"
B,C: wait DeclineButton 4
B: expect FriendNameText text "TinyFox17 invited you to draw together"
B: expect DrawingTitleText text "Water and Fire"
B: expect DrawingPreviewImage visible
B: expect RoomNameText text "Room: Room_4821"
B,C: shot Invitation.png
C: quit

# A declined one never returns, not after a new start either.
B: tap DeclineButton
B: expect IncomingGameInviteDialog hidden
B: kill
B: start
sleep 12
B: expect IncomingGameInviteDialog hidden

# Another player's words are only shown, and only looked up.
B: invite $fox Unknown "<color=red>A room</color>\nwith a name that goes on and on and on"
A: wait AcceptButton
A: expect FriendNameText contains "<b>BraveOwl</b>"
A: expect DrawingTitleText text "Drawing"
A: expect DrawingPreviewImage hidden
A: resize 960x1050
A: wait AcceptButton
A: shot InvitationOdd.png
A: tap AcceptButton
A: expect NotificationView text "Invite error"
A: expect IncomingGameInviteDialog hidden

# With the server silent the dialog goes all the same, and for good, though the server never heard the answer.
A: invite $owl DragonFamily ""
B: wait CloseButton
B: expect RoomNameText hidden
B: network silent
B: tap CloseButton
B: expect AcceptButton disabled
B: expect IncomingGameInviteDialog hidden within 20
B: kill
B: start
B: network on
B: wait GroupView_Animals
sleep 12
B: expect IncomingGameInviteDialog hidden
A: invite $owl DragonFamily "Again"
B: expect RoomNameText text "Room: Again" within 12
