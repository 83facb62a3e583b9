#!/usr/bin/env python3
"""Gives scripts/check_layers, named by the first argument, a small project with one include at a time."""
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


def is_accepted(file, include):
    with tempfile.TemporaryDirectory() as root:
        path = Path(root, "src", file)
        path.parent.mkdir(parents=True)
        path.write_text(f'#include "{include}"\n')
        return subprocess.run([sys.argv[1], root], stderr=subprocess.DEVNULL).returncode == 0


wrong = [f"{file} may include {include}" for file, include in FORBIDDEN if is_accepted(file, include)]
wrong += [f"{file} may not include {include}" for file, include in ALLOWED if not is_accepted(file, include)]
sys.exit("\n".join(wrong) or 0)
