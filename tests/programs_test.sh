#!/usr/bin/env bash
# Starts the game and the separate server as a user would. The arguments are the paths of these two programs.
set -euo pipefail
game=$1 server=$2
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
# Keeps both programs away from the user's saved files and keyring.
export XDG_DATA_HOME=$folder DBUS_SESSION_BUS_ADDRESS=disabled:

play() { "$game" --headless --seconds 0 "$@"; }

member() { sed -n "s/.*\"$1\": \"\([^\"]*\)\".*/\1/p" "$2"; }

# A terminal that closes sends SIGHUP more than once to the programs in it. They must still end without an error.
close_terminal_of() { kill -HUP $1 && kill -HUP $1 && wait $1; }

# play_until FILE PATTERN plays on the separate server until the file contains the pattern. It fails if the game logs an
# error or doesn't end cleanly.
play_until() {
    "$game" --headless --seconds 60 --data-dir elsewhere --config pellory-server/client.json >game.log 2>&1 &
    local gameId=$!
    until grep -qs "$2" "$1" || ! kill -0 $gameId 2>/dev/null; do sleep 0.1; done
    if ! close_terminal_of $gameId || grep -qE '^(error|exception):' game.log; then
        echo "Expected a clean run that leaves '$2' in $1, but the game said:"
        cat game.log
        exit 1
    fi
}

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
expect_refusal "seconds" "$game" --headless --seconds nan
expect_refusal "in use" flock pellory/.lock "$game" --headless --seconds 0
expect_refusal nowhere/last.png play --screenshot nowhere/last.png
expect_refusal --headless env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER "$game" --seconds 0

# The installed game must find its own data, although another folder named "data" is right beside the program.
mkdir -p install/bin/data
cmake --install "$(dirname "$game")" --prefix "$folder/install" >/dev/null
install/bin/pellory --headless --seconds 0 --data-dir installed
rm -r install

exec {announcements}< <(exec "$server")
serverId=$!
trap 'kill $serverId; rm -rf "$folder"' EXIT
read -r -u "$announcements" address

# The first launch only logs in, because the game creates the player when somebody taps "Play". So this test creates the
# player with a call of its own. The second launch then shows the home.
play_until elsewhere/secrets.json _refresh_token
test ! -e elsewhere/server
curl --silent --show-error --fail --noproxy '*' --output /dev/null --cacert pellory-server/certificate.pem \
    --data "client_secret=$(member clientSecret pellory-server/client.json)" \
    --data "refresh_token=$(member "[^\"]*_refresh_token" elsewhere/secrets.json)" \
    "https://127.0.0.1:${address##*:}/game/auth/create_user/"
play_until pellory-server/save.db-wal '"first_download_finished": *true'

expect_refusal "in use" "$server"
expect_refusal "Cannot listen on port" "$server" --data-dir second --port "${address##*:}"
close_terminal_of $serverId
trap 'rm -rf "$folder"' EXIT

echo '{"appServerSecurePort": "high"}' >wrong.json
echo '{"appServerDomain": ' >cut.json
expect_refusal missing.json play --config missing.json
expect_refusal cut.json play --config cut.json
expect_refusal "wrong.json: appServerSecurePort" play --config wrong.json
