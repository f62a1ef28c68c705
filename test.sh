#!/usr/bin/env bash
# Builds both presets and runs every test in both; --bench runs the benchmarks instead.
set -euo pipefail
cd "$(dirname "$0")"
./setup.sh

if [ "${1:-}" = --bench ]; then
  cmake/configure.sh release
  cmake --build --preset release --target benchmarks
  for benchmark in build/release/benchmarks/*; do
    echo "== $(basename "$benchmark")"
    "$benchmark"
  done
  exit 0
fi

for preset in release sanitize; do
  echo "== $preset"
  cmake/configure.sh "$preset"
  cmake --build --preset "$preset"
  ctest --preset "$preset" -j "$(nproc)" --progress
done
