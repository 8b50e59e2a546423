# Two friends keep each other when the server has other data for a while, and when its address changes.
players A B
all: tap ProfileButton
all: tap CancelButton
A: remember a text NameText
B: remember b text NameText
# The code from the profile brings the name along, though B has never seen the friends tab.
B: tap IdCopyButton
B: remember code clipboard
A: tap FriendsTabButton
A: tap InviteByLinkButton
A: type InputField "$code"
A: key enter
A: wait Row[$b]/CancelButton 6
B: tap FriendsTabButton
B: wait Row[$a]/AcceptButton 12
B: tap Row[$a]/AcceptButton
B: wait Row[$a]/MoreButton
all: kill

# It has been started on the wrong folder, and both play there.
server stop
server start wrong
all: start
all: tap ProfileButton
all: tap FriendsTabButton
sleep 1
all: expect StateText text "You have not added any friends yet."

# On the right one again, the game that still runs finds its friend as one that has just started does.
server stop
server start
B: kill
B: start
B: tap ProfileButton
B: tap FriendsTabButton
B: wait Row[$a]/MoreButton 5
A: wait Row[$b]/MoreButton 12

# At a new address A says at once that it is the same server, B only after having played there as a stranger.
all: kill
A: address http://new.test moved
B: address http://new.test
all: start
all: tap ProfileButton
all: tap FriendsTabButton
sleep 1
A: expect Row[$b]/MoreButton enabled
B: expect StateText text "You have not added any friends yet."
B: kill
B: address http://new.test moved
B: start
B: tap ProfileButton
B: tap FriendsTabButton
B: wait Row[$a]/MoreButton 5

# From then on nobody needs to say it.
all: kill
all: start
all: tap ProfileButton
all: tap FriendsTabButton
A: wait Row[$b]/MoreButton 5
B: wait Row[$a]/MoreButton 5
sleep 1
all: shot KeepingFriends.png
