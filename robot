#!/usr/bin/env bash
# Plays the real game off screen by a script: ./robot SCRIPT. ./robot --help lists all options and words.
set -euo pipefail
here=$(dirname "$0")
"$here/scripts/build" quenrel-robot
exec "$here/build/quenrel-robot" "$@"
