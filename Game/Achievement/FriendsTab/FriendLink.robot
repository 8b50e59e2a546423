# A friend's link starts the game; then the server goes away and comes back.
players A B
all: tap ProfileButton
all: tap CancelButton
A: remember a text NameText
B: remember b text NameText
A: tap FriendsTabButton
A: tap InviteByLinkButton
A: tap MyCodeButton
A: remember code clipboard
A: tap ShareButton
A: expect clipboard contains "My code: $code"
A: tap CloseButton

B: kill
B: start quenrel://join/?friendCode=$code
B: wait AcceptButton
B: expect Message text "$a wants to add you as a friend"
sleep 1
B: shot Friends-link.png
B: tap AcceptButton
B: expect NotificationView text "Friend request sent."
A: tap FriendsTabButton
A: tap Row[$b]/AcceptButton
A: wait Row[$b]/MoreButton

# The last lists stay, and every button answers.
A: network silent
A: tap AchievementsTabButton
A: tap FriendsTabButton
A: tap Row[$b]/MoreButton
A: tap CancelButton
A: tap InviteByLinkButton
A: expect MyCodeText text "$code"
A: tap CloseButton
A: expect AddFriendDialog hidden
A: tap CloseButton
A: wait ProfileButton
A: quit

# Who starts the game without a server isn't told that there are no friends.
B: kill
server stop
B: start
B: tap ProfileButton
B: expect IdText contains "Support ID: JQ-" within 2
B: tap FriendsTabButton
B: expect StateText text "Network error. Please try again"
server start
B: network silent
B: tap FriendsTabButton
B: expect StateText text "Loading friends..."
B: expect StateText text "Network error. Please try again" within 11
B: network on
B: tap FriendsTabButton
B: wait Row[$a]/MoreButton 2
