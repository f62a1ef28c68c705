#!/usr/bin/env bash
# Installs the Debian packages that the game is built from. May run again at any time.
set -euo pipefail
cd "$(dirname "$0")"

export LC_ALL=C  # one order for both lists
mapfile -t missing < <(comm -23 <(grep . packages.txt | sort) \
  <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
[ ${#missing[@]} -gt 0 ] || exit 0

echo "Installing: ${missing[*]}"
as_root=()
[ "$(id -u)" = 0 ] || as_root=(sudo)
"${as_root[@]}" apt-get update
# Some packages exclude others, such as those of curl: then apt-get names them and installs nothing.
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
  apt-get install -y --no-install-recommends --no-remove "${missing[@]}"
