# Takes the README's pictures: ./robot docs/pictures.robot --size 960x540 --shots docs
wait GroupView_Animals
sleep 1
shot menu.png
tap GroupView_Animals
tap PreviewItem_Elephant
wait NextButton
trace
tap NextButton
trace
tap NextButton
trace 0.8
shot drawing.png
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
wait ShareButton
sleep 6
shot result.png
