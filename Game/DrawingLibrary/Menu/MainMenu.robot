# Through the menu: to a group that isn't ready, into a group at the list's end and back, and to a long group's end.
unfinished Sea
wait GroupView_Animals
expect ExperienceText text "XP: 0"
sleep 2
shot Menu.png
stroke 1000,200 1000,900
tap GroupView_Sea
expect NotificationView visible
sleep 1
shot Menu-banner.png
sleep 3
tap GroupView_Easter
wait PreviewItem_EggBasket
sleep 1
shot Menu-group.png
tap BackButton
sleep 1
shot Menu-again.png
tap GroupView_PixelArt
wait PreviewItem_PixelDragon
sleep 1
shot Menu-long-group.png
tap PreviewItem_PixelDragon
wait NextButton
