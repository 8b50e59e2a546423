# Every change of a friendship says so when the server can't be reached, and works once it can be again.
players A B C
A: introduce ant "Ant"
B: introduce bee "Bee"
C: introduce cat "Cat"
A: befriend $bee
C: befriend $ant
A: tap ProfileButton
A: tap CancelButton
A: tap FriendsTabButton
A: wait Row[Cat]/AcceptButton

A: network off
A: tap Row[Cat]/AcceptButton
A: expect NotificationView text "Could not accept request."
A: tap Row[Cat]/DeclineButton
A: expect NotificationView text "Could not decline request." within 6
A: tap Row[Bee]/CancelButton
A: expect NotificationView text "Could not cancel request." within 6
A: network on
A: tap Row[Cat]/AcceptButton
A: wait Row[Cat]/MoreButton

A: network off
A: tap Row[Cat]/MoreButton
A: tap RemoveButton
A: expect NotificationView text "Could not remove friend." within 6
A: tap Row[Cat]/MoreButton
A: tap BlockButton
A: expect NotificationView text "Could not block player." within 6
A: sleep 1
A: shot FriendsUnreachable.png
A: network on
A: tap Row[Cat]/MoreButton
A: tap BlockButton
A: wait BlockedUsersButton

A: network off
A: tap BlockedUsersButton
A: tap UnblockButton
A: expect NotificationView text "Could not unblock player." within 6
A: sleep 1
A: shot FriendsUnreachable-blocked.png
A: network on
A: tap UnblockButton
A: expect EmptyText text "No blocked users"
