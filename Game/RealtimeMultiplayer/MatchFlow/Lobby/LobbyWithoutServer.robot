# The server stops under a lobby: every button says what happened, and there is a way on.
tap GroupView_art_battle
tap FriendsButton
tap MultiplayerItem_WaterAndFire
tap CreateRoomButton
tap InviteFriendButton
expect EmptyText visible within 5
tap CloseButton

server stop
expect StartButtonLabel text "Reconnect" within 12
expect StatusText text "Connection was interrupted. Please try again."
tap InviteFriendButton
expect StatusText text "Something went wrong. Try again later." within 20
tap StartButton
expect BusyText text "Reconnecting…"
expect StartButton enabled within 13
expect StatusText text "Connection was interrupted. Please try again."

# Rooms don't outlast it.
server start
tap StartButton
expect BusyPanel hidden within 13
expect StatusText text "Room not found. Try using the invite link/code."
tap LeaveButton
tap CreateRoomButton
expect StartButtonLabel text "Waiting..." within 10
