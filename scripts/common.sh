# Shared by ./play, ./test and ./bench.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

install_missing_packages() {
  local package missing=()
  for package in $(sed 's/#.*//' "$root/packages.txt"); do
    # Any of "a|b" will do; the last is installed.
    grep -qx installed <<<"$(dpkg-query -W -f='${db:Status-Status}\n' ${package//|/ } 2>/dev/null)" ||
      missing+=("${package##*|}")
  done
  ((${#missing[@]})) || return 0

  local as_root=()
  if ((EUID != 0)); then
    as_root=(sudo)
    [[ -t 0 ]] || as_root+=(--non-interactive)
  fi
  echo "Installing ${missing[*]}" >&2
  "${as_root[@]}" apt-get update -qq >&2
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
    apt-get install -y -qq --no-install-recommends "${missing[@]}" >&2
}

# build PRESET [TARGET...]
build() {
  local preset=$1 folder=$root/build/$1
  shift
  install_missing_packages
  # CMake refuses a folder from before the checkout was moved, and never looks at changed presets by itself.
  local cache=$folder/CMakeCache.txt
  [[ -f $folder/build.ninja && ! $root/CMakePresets.json -nt $cache ]] &&
    grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$cache" ||
    (cd "$root" && cmake --fresh --preset "$preset" --log-level=WARNING) >&2
  cmake --build "$folder" ${1:+--target "$@"} >&2
}
