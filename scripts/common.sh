# Shared by ./play, ./test and ./bench.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

# install_missing_packages PRESET
install_missing_packages() {
  local package missing=() packages
  packages=$(<"$root/packages.txt")
  # A player's desktop is left as it is.
  [[ $1 == dev ]] || packages=${packages%%# A desktop for tests*}
  for package in $(sed 's/#.*//' <<<"$packages"); do
    [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
  done
  ((${#missing[@]})) || return 0

  echo "Installing ${missing[*]}" >&2
  # With 100, apt complains of some source that is gone. The others may have all that is missing.
  { run_apt update || (($? == 100)); } &&
    run_apt install -y --no-install-recommends "${missing[@]}" || {
    echo "As root, run: apt-get install --no-install-recommends ${missing[*]}" >&2
    return 1
  }
}

# Waits while another program uses apt, as a desktop does that looks for updates after its start.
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
  # An update calls it a success when there is no network.
  [[ -z $complaint ]] || echo "$complaint" >&2
}

# build PRESET [TARGET...]
build() {
  local preset=$1 folder=$root/build/$1
  shift
  install_missing_packages "$preset"
  # CMake refuses a folder from before the checkout was moved, and never looks at changed presets by itself.
  local cache=$folder/CMakeCache.txt
  [[ -f $folder/build.ninja && ! $root/CMakePresets.json -nt $cache ]] &&
    grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$cache" ||
    (cd "$root" && cmake --fresh --preset "$preset" --log-level=WARNING) >&2
  cmake --build "$folder" ${1:+--target "$@"} >&2
}
