# A finished drawing is shared, and a banner says where it is.
tap GroupView_PixelArt
tap PreviewItem_PixelHeart
wait NextButton
trace 0.2
tap NextButton
trace 0.2
tap NextButton
trace 0.2
tap NextButton
trace 0.2
tap NextButton
tap ShareButton
sleep 1
expect NotificationView text "Your drawing is saved in the folder Pictures/Quenrel."
shot Share.png
