# While the family's server is off, ghosts and battle opponents are those that ship.
players A B
all: wait GroupView_art_battle
server stop
A: tap GroupView_art_battle
A: tap MultiplayerItem_IceCreamTower
A: expect NextButton enabled within 15
A: expect Opponent1 visible
A: sleep 8
A: shot WithoutServer-ghosts.png
A: draw
A: expect ResultText visible within 120
A: tap MenuButton
A: tap BackButton
A: tap Saved
A: wait SavedDrawing_0

B: tap GroupView_dadi_zaze
B: tap BattleLevel_MageFigures
B: wait TimerText 15
B: fight 1 0.1 2000
B: wait ResultText 3
