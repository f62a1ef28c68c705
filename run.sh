#!/usr/bin/env bash
# Builds the game and starts it; arguments are passed on (see README.md).
set -euo pipefail
cd "$(dirname "$0")"
./setup.sh
# A build folder only works where it was made: begin anew if the game's folder was moved or renamed.
cache=build/release/CMakeCache.txt
made_in=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' $cache 2> /dev/null) || true
[ "$made_in" -ef . ] || cmake --fresh --preset release
[ build/release/build.ninja -nt CMakePresets.json ] || cmake --preset release
cmake --build --preset release --target keyfield
exec build/release/keyfield "$@"
