# The empty sketchbook, a pixel and a neon drawing in it, their replays, and empty again.
tap Saved
expect NoDrawingsMessage visible
sleep 0.3
shot Sketchbook-empty.png
tap BackButton

tap GroupView_PixelArt
tap PreviewItem_PixelHeart
wait NextButton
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

tap GroupView_Neon
tap PreviewItem_NeonGuitar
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

tap Saved
wait SavedDrawing_1
sleep 0.6
shot Sketchbook.png
tap SavedDrawing_0
wait SkipButton
sleep 1
expect 720,20 color 000000
shot Replay-neon-halfway.png
tap SkipButton
shot Replay-neon.png
tap BackButton
tap SavedDrawing_1
wait SkipButton
expect 720,20 color FFFFFF
sleep 6
shot Replay-pixels.png
tap BackButton

tap OptionsButton_0
wait DeleteButton
sleep 0.3
shot Sketchbook-details.png
tap DeleteButton
expect SavedDrawing_1 hidden
tap OptionsButton_0
tap DeleteButton
expect NoDrawingsMessage visible
tap BackButton
wait GroupView_Animals
