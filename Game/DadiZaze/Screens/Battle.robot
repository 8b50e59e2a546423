# A new player's first battle: three perfect figures, a miss, on to the victory and back to the menu.
# also with uneven frames
# also with 30 frames
tap GroupView_dadi_zaze
tap BattleLevel_MageFigures
expect StatusText text "Ready?" within 8
wait TimerText
expect EnemyHpText text "1000"
cast 1 0.1 1000
cast 1 0.1 1000
cast 1 0.1 1000
sleep 0.15
shot Battle-stroke-flies.png
expect EnemyHpText text "790" within 2
stroke 200,600 400,800 500,600
sleep 0.25
shot Battle-miss.png
fight 1 0.1 2000
wait ResultText
expect ResultText text "Victory!"
sleep 1
shot Battle-victory.png
tap QuitButton
wait GroupView_dadi_zaze
