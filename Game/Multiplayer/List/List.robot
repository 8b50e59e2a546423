# The pictures for several players: all of them, who thought of one, and those for two, three and four friends.
# also in ar_SA at 1440x1080
tap GroupView_art_battle
wait MultiplayerItem_WaterAndFire
expect PublicRoomsButton hidden
expect Players2Button hidden
sleep 1
shot MatchList.png
tap InfoButton
expect MessageText contains "Zuz"
sleep 1
shot MatchListAuthor.png
tap CloseButton
tap FriendsButton
tap Players3Button
wait MultiplayerItem_IceCreamTower
expect MultiplayerItem_WaterAndFire hidden
sleep 1
shot MatchListFriends.png
tap BackButton
wait GroupView_art_battle
