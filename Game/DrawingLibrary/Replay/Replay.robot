# An elephant with another brush in each step, and one stroke undone. The two pictures should look alike.
tap GroupView_Animals
tap PreviewItem_Elephant
wait NextButton
stroke 500,900 560,900
expect 530,900 color 232B7A
tap BackButton
tap BrushPreviewButton
tap Brush_pencil
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_charcoal
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_watercolor
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_crayon
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_spray
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_highlighter
sleep 0.3
trace
tap NextButton
tap BrushPreviewButton
tap Brush_soft
sleep 0.3
trace
tap NextButton
wait ShareButton
shot Brushes-drawn.png
tap MenuButton
tap BackButton

tap Saved
tap SavedDrawing_0
wait SkipButton
sleep 1
tap SkipButton
tap ShareButton
shot Brushes-replayed.png
expect 530,900 color FFFFFF
tap ReplayButton
tap BackButton
wait SavedDrawing_0
