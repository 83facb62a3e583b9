#pragma once

#include "localserver/realm/objects.h"

namespace LocalServer {

struct Tile {
    int x;
    int y;

    bool operator==(const Tile&) const = default;
};

/// The "world" of `data/server/city.json`.
const Value& TheWorld();
/// Those that a straight way between two tiles may touch.
std::vector<int> SegmentsBetween(Tile from, Tile to);

/// Refuses the call when the player has found no plot in the city.
ValueDictionary HomeOf(const Player& player);
/// What is left of all those whom a hero meets at a rival's site.
int HealthOf(const ValueDictionary& site);
/// Puts another like it there after a while.
void UseUp(State& state, const ValueDictionary& site);

} // namespace LocalServer
