# What the bars say while a child with a shaky hand traces, goes on and comes back.
tap GroupView_Cats
tap PreviewItem_GingerCat
wait NextButton
tap NextButton
expect ProgressBar value 0

# Roughly along the line is good enough, and a scribble elsewhere takes nothing away.
trace 1 0.15
expect CoverageFill value 1
expect ErrorFill value 0
stroke 300,200 450,800 300,800 450,200
sleep 0.6
expect CoverageFill value 1
shot shaky-line-and-scribble.png
tap BackButton
expect ErrorFill value 0

tap NextButton
expect CoverageFill value 0
tap BackButton
expect CoverageFill value 1
expect ProgressBar value 0
