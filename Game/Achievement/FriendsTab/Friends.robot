# From "what is your code?" to being friends, and what may be typed instead.
players A B
all: tap ProfileButton
all: tap CancelButton
A: remember a text NameText
B: remember b text NameText
all: tap FriendsTabButton
all: expect StateText text "You have not added any friends yet."
sleep 1
A: shot Friends-none.png

A: tap InviteByLinkButton
A: tap MyCodeButton
A: remember code clipboard
A: expect IdText text "Support ID: $code"
A: expect NotificationView text "Friend code copied"
A: expect AddButton disabled
A: paste InputField
A: tap AddButton
A: expect NotificationView text "You cannot add yourself" within 6

B: tap InviteByLinkButton
B: type InputField "000000"
B: key enter
B: expect NotificationView text "Friend code not found" within 6
B: tap InviteByLinkButton
B: clipboard " $code\n"
B: paste InputField
B: expect InputField text "$code"
B: shot Friends-add.png
B: tap AddButton
B: expect NotificationView text "Friend request sent." within 6
B: wait Row[$a]/CancelButton
B: shot Friends-sent.png

A: wait Row[$b]/AcceptButton 11
A: shot Friends-request.png
A: tap Row[$b]/AcceptButton
A: expect Row[$b]/OnlineMark visible
A: expect Row[$b]/Eyes visible
B: expect Row[$a]/OnlineMark visible within 11
B: expect Row[$a]/Eyes visible
B: expect OutgoingSectionRoot hidden
all: shot Friends.png

B: tap InviteByLinkButton
B: type InputField "$code"
B: key enter
B: expect NotificationView text "You are already friends" within 6

# Blocked, A is gone and can't ask again.
B: tap IdCopyButton
B: remember other clipboard
B: tap Row[$a]/MoreButton
B: wait BlockButton
B: shot Friends-actions.png
B: tap BlockButton
B: expect FriendsSectionRoot hidden
A: tap InviteByLinkButton
A: type InputField "$other"
A: key enter
A: expect NotificationView text "This player cannot be added" within 6
B: tap BlockedUsersButton
B: expect Row[$a]/UnblockText text "Unblock"
B: wait UnblockButton
B: shot Friends-blocked.png
B: tap UnblockButton
B: expect EmptyText text "No blocked users"
B: tap CloseButton
B: expect BlockedUsersButton hidden
A: tap InviteByLinkButton
A: type InputField "$other"
A: key enter
B: tap FriendsTabButton
B: tap Row[$a]/DeclineButton
B: expect IncomingSectionRoot hidden
