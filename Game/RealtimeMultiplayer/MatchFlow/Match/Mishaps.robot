# One of three is reported, and another's game is killed. The rest finish all the same.
players A B:ar_SA C
all: wait GroupView_Animals
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players3Button
A: tap MultiplayerItem_IceCreamTower
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: link $url
B: wait StartButton
C: link $url
C: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect BackButton enabled within 15
all: trace 1 0 3000
all: tap NextButton

C: tap EmojiButton
C: tap EmojiHeart
all: expect EmojiPrefab visible
A: remember second text Opponent0
A: tap ReportButton
A: sleep 0.6
A: shot Mishaps-report.png
A: tap Row[$second]/ReportButton
A: expect Opponent0 value 0
C: kill
A: expect NotificationView contains "left the match" within 12
A,B: sleep 0.5
A,B: shot Mishaps-killed.png

# A waits neither for the one who is gone nor for the one who was reported.
A: draw 1 0 3000
A: expect NotificationView text "Drawing saved" within 10
A: saved 2
B: draw 1 0 3000
B: expect ResultText visible within 5
