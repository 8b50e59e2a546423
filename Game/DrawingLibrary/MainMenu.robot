# Through the menu: into a group at the list's end and back, to tiles that aren't ready, and into a drawing.
wait GroupView_Animals
expect ExperienceText text "XP: 0"
sleep 1
shot Menu.png
tap GroupView_Easter
wait PreviewItem_EggBasket
sleep 1
shot Menu-group.png
tap BackButton
wait GroupView_Easter 2
tap GroupView_Sea
tap GroupView_art_battle
sleep 2
shot Menu-banner.png
tap Saved
tap GroupView_PixelArt
tap PreviewItem_PixelPotion
wait NextButton
