# A part that was drawn and approved may come back as the opponent of a second match.
match WaterAndFire 0
draw
sleep 3
shot OwnGhost-first-result.png
tap MenuButton
tap BackButton
approve
match WaterAndFire 1
expect StatusText text "Ready?" within 20
expect Opponent0 visible
sleep 0.4
shot OwnGhost-ready.png
trace
tap NextButton
trace
shot OwnGhost-drawing.png
draw
expect ResultText visible within 120
sleep 3
shot OwnGhost-result.png
