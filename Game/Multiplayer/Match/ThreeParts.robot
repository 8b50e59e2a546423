# The very first match of a new player, against the recordings that ship, from the main menu to the sketchbook.
tap GroupView_art_battle
tap MultiplayerItem_IceCreamTower
expect StatusText text "Ready?" within 15
expect Opponent0 visible
expect Opponent1 visible
expect Opponent2 hidden
expect NextButton disabled
expect BrushPreviewButton disabled
sleep 0.4
shot ThreeParts-ready.png
expect StatusText text "Draw!" within 3
trace 1 0.03 600 1
tap NextButton
trace 1 0.03 600 1
shot ThreeParts-drawing.png
tap NextButton
draw
expect Opponent0 hidden
expect ResultText visible within 180
expect OpponentStats_1 visible
expect ExperienceText text "XP: 15" within 10
sleep 2
shot ThreeParts-result.png
tap MenuButton
tap BackButton
tap Saved
wait SavedDrawing_0
expect SavedDrawing_1 hidden
sleep 1
shot ThreeParts-sketchbook.png
