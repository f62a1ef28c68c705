#!/usr/bin/env bash
# Prepares a preset's build folder: cmake/configure.sh release
set -euo pipefail
cd "$(dirname "$0")/.."

# A build folder only works where it was made: begin anew if the game's folder was moved or renamed.
cache=build/$1/CMakeCache.txt
made_in=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache" 2> /dev/null) || true
[ "$made_in" -ef . ] || exec cmake --fresh --preset "$1"
[ "build/$1/build.ninja" -nt CMakePresets.json ] || exec cmake --preset "$1"
