#!/usr/bin/env bash
# Builds the game and starts it; arguments are passed on (see README.md).
set -euo pipefail
cd "$(dirname "$0")"
./setup.sh
cmake/configure.sh release
cmake --build --preset release --target keyfield
exec build/release/keyfield "$@"
