# A drawing of lines and colours, from menu to menu.
wait GroupView_Symbols
tap GroupView_Symbols
tap PreviewItem_HappyHeart
wait NextButton
trace 0.97
shot HappyHeart-step1.png
tap NextButton
trace 0.97
tap NextButton
trace 0.97
tap NextButton
trace 0.97
tap NextButton
trace 0.97
tap NextButton
trace 0.97
shot HappyHeart-step6.png
tap NextButton
wait ShareButton
sleep 2
shot HappyHeart-result.png
sleep 4
expect ExperienceText text "XP: 15"
shot HappyHeart-alive.png
tap MenuButton
tap BackButton
wait GroupView_Symbols
expect ExperienceText text "XP: 15"
sleep 1
shot HappyHeart-menu.png
