# Two monkeys, for a short while. scripts/monkey lets them play for hours.
players A B:ar_SA
resize 640x360
monkey 1 90
