#!/usr/bin/env bash
# Plays the real game off screen by a script: ./robot SCRIPT [--data DIR] [--lang de_DE] [--size 1920x1080]
#   [--level High] [--frames FILE] [--shots DIR]
set -euo pipefail
here=$(dirname "$0")
"$here/scripts/build" quenrel-robot
exec "$here/build/quenrel-robot" "$@"
