# Without a server that answers, the menu comes and a child draws as ever.
network silent
wait GroupView_Animals 3
tap GroupView_Animals
tap PreviewItem_Elephant
trace
network off
tap NextButton
trace
kill
server stop
start
wait GroupView_Animals 3
