# A makes a room for three. B is invited as a friend, C comes by the link. B drops out and comes back, and they start.
players A B C:ar_SA
all: wait GroupView_Animals
A: introduce fox "TinyFox17"
B: introduce owl "<b>BraveOwl</b>"
A: befriend $owl
B: befriend $fox
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players3Button
A: tap MultiplayerItem_IceCreamTower
A: type CreateRoomNameInput "Tigers"
A: tap CreateRoomButton
A: expect StartButtonLabel text "Waiting..." within 10
A: expect StartButton disabled

A: tap InviteFriendButton
A: wait InviteButton
A: sleep 0.5
A: shot LobbyFriends.png
A: tap Row[<b>BraveOwl</b>]/InviteButton
A: expect StatusText text "Invite sent"
B: wait AcceptButton 15
# It took some seconds, so A has asked once more, and B answers the first one.
A: tap InviteFriendButton
A: tap Row[<b>BraveOwl</b>]/InviteButton
sleep 1
B: tap AcceptButton
A,B: expect StatusText text "Press Start to ready" within 10
B: expect RoomNameText text "Tigers"

# Who was ready for two is asked again when a third comes.
B: tap StartButton
A: expect ReadyBadge visible
A: tap ShareButton
A: remember url link
C: link $url
B: expect StatusText text "Press Start to ready" within 10
A: expect ReadyBadge hidden
C: tap StartButton
A: expect ReadyBadge visible
sleep 0.5
A,C: shot Lobby.png

# Who has been away joins the match by choice.
B: network off
B: expect StartButtonLabel text "Reconnect"
A: expect StatusText text "Opponent left. Waiting for players..." within 12
B: sleep 0.5
B: shot LobbyLost.png
B: network on
B: tap StartButton
A,B: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
B: expect StatusText text "Match in progress"
B: tap StartButton
all: wait NextButton 15
