#!/usr/bin/env bash
# Builds a small project as ./play does, before and after its folder was moved. The argument is scripts/common.sh.
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

mkdir -p "$folder/here/scripts"
cp "$1" "$folder/here/scripts/common.sh"
cd "$folder/here"
touch packages.txt
echo 'cmake_minimum_required(VERSION 3.25)
project(moved LANGUAGES NONE)
add_custom_target(nothing)' >CMakeLists.txt
echo '{"version": 6, "configurePresets": [{"name": "dev", "generator": "Ninja", "binaryDir": "${sourceDir}/build/dev"}]}' \
  >CMakePresets.json

for place in here there; do
  [[ -d $folder/$place ]] || mv "$folder/here" "$folder/$place"
  (source "$folder/$place/scripts/common.sh" && build dev nothing)
done
