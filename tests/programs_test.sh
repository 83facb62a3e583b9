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

member() { sed -n "s/.*\"$1\": \"\([^\"]*\)\".*/\1/p" "$2"; }

# A terminal that closes says so more than once, and whoever ran in it must end cleanly.
close_terminal_of() { kill -HUP $1 && kill -HUP $1 && wait $1; }

# Plays on the separate server until a file holds a pattern, and logs no error.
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

# Once installed, it finds its own data, though another folder named "data" lies nearer.
mkdir -p install/bin/data
cmake --install "$(dirname "$game")" --prefix "$folder/install" >/dev/null
install/bin/pellory --headless --seconds 0 --data-dir installed
rm -r install

exec {announcements}< <(exec "$server")
serverId=$!
trap 'kill $serverId; rm -rf "$folder"' EXIT
read -r -u "$announcements" address

# A first launch is given a login. Nobody is here to tap Play, so we create its player; the next launch goes home.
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
