wait GroupView_Animals
sleep 2
shot menu.png
tap GroupView_Animals
wait PreviewItem_Lion
sleep 2
shot group.png
