# Two players: an emoji, a second thought about leaving, a report, and the result without the reported ghost.
# also with uneven frames
tap GroupView_art_battle
tap MultiplayerItem_WaterAndFire
expect Opponent0 visible within 15
expect Opponent1 hidden
trace
tap EmojiButton
sleep 0.6
shot TwoParts-emoji.png
tap EmojiHeart
expect EmojiRemainingLabel text "2"
sleep 0.8
shot TwoParts-rain.png
tap MenuButton
tap StayButton
sleep 5
tap ReportButton
sleep 0.6
shot TwoParts-report.png
tap ReportButton
expect ReportDialog hidden
shot TwoParts-reported.png
tap NextButton
draw
expect ResultText visible within 5
sleep 2
shot TwoParts-result.png
tap MenuButton
wait MultiplayerItem_WaterAndFire
