# Without the server there are no opponents, but the player draws, and keeps the drawing.
server stop
tap GroupView_art_battle
tap MultiplayerItem_IceCreamTower
expect NotificationView text "Opponents not loaded. You can still draw." within 15
expect NextButton enabled
expect Opponent0 hidden
expect ReportButton hidden
sleep 0.6
shot WithoutServer-start.png
draw
expect ExperienceText text "XP: 15" within 15
shot WithoutServer-result.png
tap MenuButton
tap BackButton
tap Saved
wait SavedDrawing_0
