# Pixels, from menu to menu.
# also in ar_SA at 1440x1080
# also in ar_SA at 960x1050
# also in en_US at 2400x1080
# also with uneven frames
wait GroupView_PixelArt
tap GroupView_PixelArt
tap PreviewItem_PixelHeart
wait NextButton
expect BrushPreviewButton hidden
trace
expect CoverageFill value 1
shot PixelHeart-step1.png
tap NextButton
trace
tap NextButton
trace
tap NextButton
trace
shot PixelHeart-step4.png
tap NextButton
wait ShareButton
sleep 2
shot PixelHeart-result.png
sleep 4
shot PixelHeart-alive.png
tap MenuButton
tap BackButton
wait GroupView_PixelArt
sleep 1
shot PixelHeart-menu.png
