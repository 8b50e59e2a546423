# Four players draw a family, and the result waits for the last of them.
# also in ar_SA at 1440x1080
tap GroupView_art_battle
tap MultiplayerItem_DragonFamily
expect Opponent2 visible within 15
sleep 0.9
shot FourParts-ready.png
sleep 20
trace
shot FourParts-drawing.png
tap NextButton
draw
sleep 2
shot FourParts-waiting.png
expect ResultText visible within 180
expect OpponentStats_2 visible
sleep 2
shot FourParts-result.png
tap MenuButton
wait MultiplayerItem_DragonFamily
