#!/usr/bin/env python3
"""Runs scripts/check_layers on many small projects, each with a single line of code.

The argument is the path of check_layers.
"""
import subprocess
import sys
import tempfile
from pathlib import Path

FORBIDDEN = [
    ("ui/views/view.cpp", "game/home/model/city_store.h"),
    ("game/home/home.cpp", "../engine/scene/component.h"),
    ("game/home/ui/home_hud.cpp", "game/boot/game_registration.h"),
    ("game/home/ui/home_populator.h", "game/boot/pellory_application.h"),
    ("game/home/ui/home_populator.cpp", "game/hud/ui/top_hud.h"),
    ("game/home/actors/cat.cpp", "game/home/model/city_store.h"),
    ("game/core/user_store.cpp", "game/home/model/city_store.h"),
    ("game/core/user_store.cpp", "game/common/timers/timer_store.h"),
    ("game/home/records/land.h", "game/home/model/city_store.h"),
    ("game/home/records/land.h", "game/boot/pellory_application.h"),
    ("game/common/timers/timer_store.h", "game/home/model/city_store.h"),
    ("game/home/model/city_store.h", "game/home/ui/home_hud.h"),
    ("game/home/model/city_store.h", "game/realm/scene/map.h"),
]
ALLOWED = [
    ("game/home/home.cpp", "engine/scene/component.h"),
    ("game/boot/start.cpp", "game/boot/game_registration.h"),
    ("game/boot/start.cpp", "game/hud/ui/top_hud.h"),
    ("game/core/user_store.cpp", "game/boot/pellory_application.h"),
    ("game/core/user_store.h", "game/home/records/land.h"),
    ("game/home/records/land.h", "game/core/user_store.h"),
    ("game/home/records/land.cpp", "game/home/model/city_store.h"),
    ("game/common/timers/timer_store.h", "game/home/records/land.h"),
    ("game/common/timers/timer_store.cpp", "game/home/model/city_store.h"),
    ("game/home/model/city_store.cpp", "game/home/ui/home_hud.h"),
    ("game/home/ui/home_hud.h", "game/realm/scene/map.h"),
]


def is_accepted(file, line):
    with tempfile.TemporaryDirectory() as root:
        path = Path(root, "src", file)
        path.parent.mkdir(parents=True)
        path.write_text(line + "\n")
        return subprocess.run([sys.argv[1], root], stderr=subprocess.DEVNULL).returncode == 0


def may_include(file, include):
    return is_accepted(file, f'#include "{include}"')


wrong = [f"{file} may include {include}" for file, include in FORBIDDEN if may_include(file, include)]
wrong += [f"{file} may not include {include}" for file, include in ALLOWED if not may_include(file, include)]
registration = "const Registration view([](TypeRegistry& types) { types.Add<View>(); });"
if is_accepted("ui/views/view.cpp", registration) or not is_accepted("game/home/ui/view.cpp", registration):
    wrong.append("Only the game's classes may add themselves")
sys.exit("\n".join(wrong) or 0)
