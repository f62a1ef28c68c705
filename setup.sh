#!/usr/bin/env bash
# Installs the Debian packages that the game is built from. May run again at any time.
set -euo pipefail
cd "$(dirname "$0")"

mapfile -t missing < <(export LC_ALL=C  # one order for both lists
  comm -23 <(grep . packages.txt | sort) \
    <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
[ ${#missing[@]} -gt 0 ] || exit 0

echo "Installing: ${missing[*]}"
as_root=()
if [ "$(id -u)" != 0 ]; then
  as_root=(sudo)
  if ! command -v sudo > /dev/null || ! sudo true; then
    script=$(printf %q "$PWD/setup.sh")
    cat << END

If you may not use sudo, copy this line and enter the password of root, the administrator. Then
start again.

    su - -c ${script@Q}

END
    exit 1
  fi
fi

# Waits while another program uses apt, as desktops do when they look for updates.
apt_get() {
  local errors
  until errors=$("${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive \
    apt-get "$@" 2>&1 >&3); do
    if [[ $errors != *"Could not get lock"* ]]; then
      echo "$errors" >&2
      return 1
    fi
    echo "Waiting for another program that installs packages or looks for updates"
    sleep 5
  done 3>&1
}

apt_get update || echo "Not all lists of packages could be updated; going on with the old ones."
# Some packages exclude others, such as those of curl: then apt-get names them and installs nothing.
apt_get install -y --no-install-recommends --no-remove "${missing[@]}"
