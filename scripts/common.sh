# Shared by ./play, ./test and ./bench.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_missing_packages() {
  local package missing=()
  for package in $(sed 's/#.*//' "$root/packages.txt"); do
    [[ $(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null) == installed ]] || missing+=("$package")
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
  local preset=$1
  shift
  install_missing_packages
  # Whoever builds only once is done sooner with whole folders.
  [[ -f $root/build/$preset/build.ninja ]] ||
    (cd "$root" && cmake --preset "$preset" ${CI:+-DPELLORY_JOIN_FOLDERS=ON} --log-level=WARNING) >&2
  cmake --build "$root/build/$preset" ${1:+--target "$@"} >&2
}
