# Through the profile into the editor: other hair, a colour, Save, and back to the menu.
# also in ar_SA at 1440x1080
# also in de_DE at 1440x1080
# also in en_US at 960x1050
tap AchievementsButton
wait CancelButton
sleep 1
shot Editor-birthday.png
tap CancelButton
tap AvatarButton
wait Option_0
sleep 1
shot Editor.png
tap Category_Accessories
tap Option_0
sleep 1
shot Editor-jackets.png
tap Category_HairStyle
tap Option_1
tap Option_11
tap Swatch_0
tap Swatch_7
sleep 2
shot Editor-hair.png
tap SaveButton
expect NotificationView visible
sleep 1
shot Editor-saved.png
tap BackButton
wait AvatarButton
sleep 4
shot Editor-profile.png
tap CloseButton
wait AchievementsButton
sleep 1
shot Editor-menu.png
