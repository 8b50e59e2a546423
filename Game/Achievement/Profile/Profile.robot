# The first visit to the profile, a drawing, and the sticker that it earns.
tap ProfileButton
wait CancelButton
expect LevelText text "1"
expect XpText text "0/100 XP"
tap YearSlider
tap MonthSlider
tap DaySlider
shot Profile-birthday.png
tap OkButton
expect AgeInputDialog hidden
shot Profile-new.png
tap CloseButton
tap GroupView_Flowers
tap PreviewItem_Daisy
wait NextButton
trace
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
tap NextButton
tap MenuButton
tap BackButton
tap AchievementsButton
wait AvatarButton
expect AgeInputDialog hidden
expect XpSlider value 15
expect CompletedDrawingsText text "Drawings - 1"
expect Sticker_DrawingsCompleted_5 value 0.2
sleep 1
shot Profile.png
