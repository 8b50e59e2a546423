# With a pen in the other hand a finger must not turn the page by accident: Next wants to be held.
wait GroupView_Flowers
expect NextButton hidden
tap GroupView_Flowers
tap PreviewItem_Daisy
wait NextButton
sleep 1.5
pen 300,300 500,300
tap NextButton
sleep 1
expect ProgressBar value 0
shot pen.png

# Whoever looks at another window meanwhile finds everything as it was.
focus lost
sleep 1
focus gained
mouse 300,400 500,400
expect ProgressBar value 0
hold NextButton 1.2
sleep 1.2
expect ProgressBar value 0.2

# Ten seconds after the pen has gone a tap will do.
mouse 300,400 500,400
sleep 10
tap NextButton
expect ProgressBar value 0.4 within 2
