# A quick zigzag keeps its corners and its score, however many frames the machine manages.
# also with 30 frames
# also with 144 frames
# also with uneven frames
tap GroupView_Cats
tap PreviewItem_GingerCat
wait NextButton
sleep 1.5
stroke 700,300 760,700 820,320 880,700 940,320 1000,700 1060,320 1120,700 1180,300
sleep 0.6
expect CoverageFill value 0.24
expect ErrorFill value 0.905
