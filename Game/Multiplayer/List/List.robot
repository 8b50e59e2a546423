# The pictures for several players: all of them, and those for two, three and four friends.
# also in ar_SA at 1440x1080
tap GroupView_art_battle
wait MultiplayerItem_WaterAndFire
expect PublicRoomsButton hidden
expect Players2Button hidden
sleep 1
shot MatchList.png
tap FriendsButton
tap Players3Button
wait MultiplayerItem_IceCreamTower
expect MultiplayerItem_WaterAndFire hidden
sleep 1
shot MatchListFriends.png
tap BackButton
wait GroupView_art_battle
