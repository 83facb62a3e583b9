# Functions for ./play, ./test and ./bench.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

# Usage: install_missing_packages PRESET
install_missing_packages() {
  local package missing=() packages
  packages=$(<"$root/packages.txt")
  # Only ./test needs the packages below this heading. It uses the preset "dev".
  [[ $1 == dev ]] || packages=${packages%%# A desktop for tests*}
  for package in $(sed 's/#.*//' <<<"$packages"); do
    [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
  done
  ((${#missing[@]})) || return 0

  echo "Installing ${missing[*]}" >&2
  # `apt-get update` returns 100 if a package source can't be read. The other sources may have all missing packages, so the
  # installation is tried anyway.
  { run_apt update || (($? == 100)); } &&
    run_apt install -y --no-install-recommends "${missing[@]}" || {
    echo "As root, run: apt-get install --no-install-recommends ${missing[*]}" >&2
    return 1
  }
}

# Runs apt-get as root. Waits while another program uses apt, such as a desktop's search for updates.
run_apt() {
  local as_root=() said complaint status
  if ((EUID != 0)); then
    as_root=(sudo)
    [[ -t 0 ]] || as_root+=(--non-interactive)
  fi
  until { complaint=$("${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1 >&3); } 3>&2; do
    status=$?
    [[ $complaint == *"Could not get lock"* ]] || { tail -n 8 <<<"$complaint" >&2; return $status; }
    [[ $complaint == "${said:-}" ]] || echo "Waiting for another program to finish with apt. ${complaint%%$'\n'*}" >&2
    said=$complaint
    sleep 2
  done
  # Without a network, `apt-get update` succeeds and only prints why it could not read the package sources.
  [[ -z $complaint ]] || echo "$complaint" >&2
}

# Usage: build PRESET [TARGET...]
build() {
  local preset=$1 folder=$root/build/$1
  shift
  install_missing_packages "$preset"
  # Configures from scratch if the folder isn't configured yet, if the checkout was moved or if the presets have changed.
  # CMake itself would refuse the folder of a moved checkout, and wouldn't notice changed presets.
  local cache=$folder/CMakeCache.txt
  [[ -f $folder/build.ninja && ! $root/CMakePresets.json -nt $cache ]] &&
    grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$cache" ||
    (cd "$root" && cmake --fresh --preset "$preset" --log-level=WARNING) >&2
  cmake --build "$folder" ${1:+--target "$@"} >&2
}
