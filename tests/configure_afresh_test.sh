#!/usr/bin/env bash
# Builds a small project in the same way as ./play: first normally, then after its folder was moved, and then after its
# presets have changed. The argument is the path of scripts/common.sh.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

write_presets() {
  echo '{"version": 6, "configurePresets": [{"name": "dev", "generator": "Ninja", "binaryDir": "${sourceDir}/build/dev",
         "cacheVariables": {"GREETING": "'"$1"'"}}]}' >CMakePresets.json
}

build_in() {
  (source "$folder/$1/scripts/common.sh" && build dev greet)
  grep -qx "$2" "$folder/$1/build/dev/greeting"
}

mkdir -p "$folder/here/scripts"
cp "$1" "$folder/here/scripts/common.sh"
cd "$folder/here"
touch packages.txt
echo 'cmake_minimum_required(VERSION 3.25)
project(greeter LANGUAGES NONE)
add_custom_target(greet COMMAND echo ${GREETING} >greeting)' >CMakeLists.txt
write_presets hello
build_in here hello

mv "$folder/here" "$folder/there"
build_in there hello

write_presets goodbye
build_in there goodbye
