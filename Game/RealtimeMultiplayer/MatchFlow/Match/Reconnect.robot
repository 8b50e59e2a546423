# Two draw one picture. First the guest's network is cut, then the master's, and nothing is lost.
players A B
A: tap GroupView_art_battle
A: tap FriendsButton
A: tap MultiplayerItem_WaterAndFire
A: tap CreateRoomButton
A: tap ShareButton
A: remember url link
B: wait GroupView_Animals
B: link $url
all: expect StatusText text "Press Start to ready" within 10
all: tap StartButton
all: expect BackButton enabled within 15

all: trace 1 0 3000
all: tap NextButton
A: sleep 1
A: stroke 700,300 900,420 1100,300
A: tap EmojiButton
A: tap EmojiHeart
all: expect EmojiPrefab visible
sleep 0.5
B: shot Reconnect-slip.png
A: tap BackButton
all: trace 1 0 3000
all: tap NextButton
all: trace 1 0 3000
all: tap NextButton
all: trace 1 0 3000
all: tap NextButton
all: expect Opponent0 value 0.67
B: shot Reconnect-before.png

B: network off
A: expect NotificationView contains "left the match" within 12
B: expect StartButtonLabel text "Reconnect"
A: trace 1 0 3000
all: shot Reconnect-away.png
B: network on
B: tap StartButton
B: expect BackButton enabled within 5
all: expect LocalProgressBar value 0.67
all: expect Opponent0 value 0.67
sleep 1.5
B: shot Reconnect-back.png

# The master's line goes dead without a word, and it draws on into it.
A: tap NextButton
A: network silent
A: trace 1 0 3000
A: expect StartButtonLabel text "Reconnect" within 20
A: network on
A: tap StartButton
A: expect BackButton enabled within 10
A: expect LocalProgressBar value 0.83
A: expect Opponent0 value 0.67
A: tap NextButton

all: draw 1 0 3000
all: expect ResultText visible within 5
all: expect NotificationView text "Drawing saved" within 15
sleep 3
B: shot Reconnect-result.png
A: saved 2 picture
B: compare $picture
