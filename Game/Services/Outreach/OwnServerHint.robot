# A fresh game, which nobody else can reach, says so wherever it leads to friends.
# also in ar_SA at 1440x1080
# also in de_DE at 1440x1080
# also in de_DE at 2400x1080
wait GroupView_art_battle
sleep 3
tap GroupView_art_battle
tap FriendsButton
tap MultiplayerItem_WaterAndFire
type JoinRoomNameInput "Tigers"
type JoinRoomPasswordInput "4711"
tap JoinRoomButton
expect NotificationView visible
expect ErrorMark visible within 8
sleep 0.6
shot OwnServerHint-join.png
expect NotificationView hidden within 10
tap CreateRoomButton
expect NotificationView visible
wait ShareButton
sleep 0.6
shot OwnServerHint-create.png
expect NotificationView hidden within 10
tap ShareButton
sleep 1
shot OwnServerHint-copied.png
sleep 4
shot OwnServerHint-share.png
expect NotificationView hidden within 10
tap LeaveButton
tap CancelButton
tap BackButton
tap ProfileButton
tap CancelButton
tap FriendsTabButton
tap InviteByLinkButton
tap MyCodeButton
sleep 5
shot OwnServerHint-code.png
expect NotificationView hidden within 10
type InputField "JQ-AB12CD"
tap AddButton
sleep 5
shot OwnServerHint-add.png
