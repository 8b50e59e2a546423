# Four children, one picture: from the invitation to the four sketchbooks, which must hold the same.
# also with uneven frames
players A B C D
all: resize 1280x720
all: wait GroupView_Animals
A: introduce fox "TinyFox17"
B: introduce owl "BraveOwl"
B: befriend $fox
A: befriend $owl
# A has become a friend behind B's back; B hears of it by push, for which a new game registers after 6.5 s.
sleep 6

A: tap GroupView_art_battle
A: tap FriendsButton
A: tap Players4Button
A: tap MultiplayerItem_DragonFamily
A: type CreateRoomNameInput "Dragons"
A: type CreateRoomPasswordInput "4711"
A: tap CreateRoomButton

# B is a friend in the main menu, C has the link, D knows name and password.
A: tap InviteFriendButton
A: tap Row[BraveOwl]/InviteButton
B: wait AcceptButton 15
B: tap AcceptButton
B: expect RoomNameText text "Dragons" within 10
A: tap ShareButton
A: remember url link
C: link $url
C: expect RoomNameText text "Dragons" within 10
D: tap GroupView_art_battle
D: tap FriendsButton
D: tap MultiplayerItem_WaterAndFire
D: type JoinRoomNameInput "Dragons"
D: type JoinRoomPasswordInput "4711"
D: tap JoinRoomButton
all: expect StatusText text "Press Start to ready" within 10
all: expect AvatarPreviewView visible
all: expect DrawingTitleText text "Dragon Family"
B,C,D: tap StartButton
sleep 0.5
A: shot FourFriends-lobby.png
A: tap StartButton
all: expect NextButton enabled within 15

# All see a stroke come, and go again, wherever each is looking.
A: stroke 470,560 600,560
B,C,D: expect RestoredLineMeshRenderer visible
A: tap BackButton
B,C,D: expect RestoredLineMeshRenderer hidden
B: tap EmojiButton
B: tap EmojiHeart
all: expect EmojiPrefab visible
all: trace
D: shot FourFriends-drawing.png
all: tap NextButton

# Who has finished watches the others, and the word waits for the last.
A: draw
C: draw 0.8
A: expect OpponentStats_1 visible
A: expect OpponentStats_0 hidden
A: expect ResultText hidden
A: shot FourFriends-waiting.png
B,D: draw 0.6 0.05
all: expect NotificationView text "Drawing saved" within 5
A: expect ResultText text "Victory"
B,D: expect ResultText text "Defeat"
sleep 2
A,D: shot FourFriends-result.png

A: saved 4 picture
B,C,D: saved 4
B,C,D: compare $picture

all: tap MenuButton
all: tap BackButton
all: tap Saved
B: wait SavedDrawing_0
B: sleep 0.5
B: shot FourFriends-sketchbook.png
all: tap SavedDrawing_0
all: wait SkipButton
sleep 3
C: shot FourFriends-replaying.png
all: tap SkipButton
all: wait ReplayButton
C: shot FourFriends-replayed.png
