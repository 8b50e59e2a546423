# Neon lines on black paper, from menu to menu.
# also in en_US at 1440x1080
# also in ar_SA at 2400x1080
wait GroupView_Neon
tap GroupView_Neon
tap PreviewItem_NeonGuitar
wait NextButton
expect BrushPreviewButton hidden
trace
shot NeonGuitar-step1.png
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
shot NeonGuitar-step6.png
tap NextButton
wait ShareButton
sleep 2
shot NeonGuitar-result.png
sleep 4
expect ExperienceText text "XP: 15"
shot NeonGuitar-alive.png
tap MenuButton
tap BackButton
wait GroupView_Neon
expect ExperienceText text "XP: 15"
sleep 1
shot NeonGuitar-menu.png
