# A drawing of lines and colours, from menu to menu.
# also in ar_SA at 1440x1080
# also in en_US at 2400x1080
# also with uneven frames
wait GroupView_Flowers
tap GroupView_Flowers
tap PreviewItem_Daisy
wait NextButton
trace
shot Daisy-step1.png
tap NextButton
trace
tap NextButton
trace
tap NextButton
trace
tap NextButton
trace
tap NextButton
trace
shot Daisy-step6.png
tap NextButton
wait ShareButton
sleep 2
shot Daisy-result.png
sleep 4
expect ExperienceText text "XP: 15"
shot Daisy-alive.png
tap MenuButton
tap BackButton
wait GroupView_Flowers
expect ExperienceText text "XP: 15"
expect StreakDayCount text "1"
sleep 1
expect ToastView visible
shot Daisy-menu.png
