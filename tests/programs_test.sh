#!/usr/bin/env bash
# Starts the two programs as a user would. Arguments: the game, the server.
set -euo pipefail
game=$1 server=$2
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
# Keeps both programs away from the real home folder and keyring.
export XDG_DATA_HOME=$folder DBUS_SESSION_BUS_ADDRESS=disabled:

play() { "$game" --headless --seconds 0 "$@"; }

expect_refusal() {
    local expected=$1 output
    shift
    if output=$("$@" 2>&1) || [[ $output != *"$expected"* ]]; then
        echo "Expected '$*' to fail with '$expected', but it said: $output"
        exit 1
    fi
}

play --screenshot last.png
test -s pellory/server/certificate.pem
test -s last.png
expect_refusal nowhere/last.png play --screenshot nowhere/last.png
expect_refusal --headless env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER "$game" --seconds 0

exec {announcements}< <(exec "$server")
serverId=$!
trap 'kill $serverId; rm -rf "$folder"' EXIT
read -r -u "$announcements" address
play --data-dir elsewhere --config pellory-server/client.json
test ! -e elsewhere/server
expect_refusal "Cannot listen on port" "$server" --data-dir second --port "${address##*:}"

echo '{"appServerSecurePort": "high"}' >wrong.json
echo '{"appServerDomain": ' >cut.json
expect_refusal missing.json play --config missing.json
expect_refusal cut.json play --config cut.json
expect_refusal "wrong.json: appServerSecurePort" play --config wrong.json
