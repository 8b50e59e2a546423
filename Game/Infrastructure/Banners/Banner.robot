# An impatient child taps twice on a group that is not ready: its banner comes once, and goes.
unfinished Sea
wait GroupView_Sea
tap GroupView_Sea
tap GroupView_Sea
sleep 2
expect NotificationView text "Drawings are in development and will be available soon."
shot Banner.png
sleep 3
expect NotificationView hidden
