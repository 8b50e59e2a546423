# Everything that lies around a drawing: brushes, colours, the way back, and the question before leaving.
# also with uneven frames
wait GroupView_Flowers
tap GroupView_Flowers
tap PreviewItem_Daisy
wait NextButton
trace
stroke 300,300 500,300

# Who takes yellow gets yellow, though the ink was dark.
tap OpenColorPickerButton
wait ApplyButton
stroke 800,720 900,890
tap ApplyButton
sleep 0.8
stroke 300,350 500,350
expect 400,350 color FFFF00

tap OpenColorPickerButton
wait ApplyButton
tap RandomColorButton
sleep 0.5
shot random-colour.png
sleep 2
# Who draws on before the dialog has quite faded loses no stroke.
tap ApplyButton
stroke 300,400 500,400
sleep 0.8
expect 400,300 color 232B7A

# The eyedropper's tip is left and below of the finger. It takes the blue of the first stroke.
stroke 96,116 300,500 428,328
sleep 0.4
stroke 300,500 500,500
expect 400,500 color 232B7A
shot eyedropper.png

# In a narrow window too, ink and eyedropper are where the finger is: it takes the paper's white, and paints over a line.
resize 960x1050
sleep 1.2
stroke 300,900 500,900
sleep 0.4
expect 400,900 color 232B7A
stroke 64,407 300,600 419,979
sleep 0.4
stroke 400,860 400,940
expect 400,900 color FFFFFF
stroke 64,407 300,600 469,919
sleep 0.4
stroke 300,960 500,960
expect 400,960 color 232B7A
resize 1920x1080

tap BrushPreviewButton
sleep 0.4
shot brushes.png
tap Brush_crayon
sleep 0.3
stroke 1500,600 1700,650
sleep 0.3
shot crayon.png

tap NextButton
sleep 1.2
expect ProgressBar value 0.2
tap BackButton
expect ProgressBar value 0
sleep 1
shot back.png

tap MenuButton
wait StayButton
expect TitleText text "Leave drawing?"
sleep 0.4
shot leave.png
tap StayButton
sleep 0.6
expect NextButton visible
tap MenuButton
tap LeaveButton
wait PreviewItem_Daisy
