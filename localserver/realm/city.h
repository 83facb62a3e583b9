#pragma once

#include "localserver/realm/objects.h"

namespace LocalServer {

struct Tile {
    int x;
    int y;

    bool operator==(const Tile&) const = default;
};

/// The "world" of `data/server/city.json`, where new players live unless it is full. The "further_worlds" use the same
/// map.
const Value& TheWorld();
std::vector<ValueDictionary> AllWorlds();
ValueDictionary WorldOf(const Player& player);
/// The id of `TheWorld` for a player without a home.
int WorldIdOf(const Player& player);
/// All the sites of the player's world.
std::vector<ValueDictionary> SitesAround(const Player& player);
/// The segments of the map that a straight line between two tiles may cross.
std::vector<int> SegmentsBetween(Tile from, Tile to);

/// Refuses the call when the player has no home, because every plot was taken.
ValueDictionary HomeOf(const Player& player);
/// Moves the player's home. Their marches that are on the way home go to the new place, and crewmates who are there to
/// defend the old one leave.
void MoveHome(const Player& player, int worldId, Tile plot);
/// Removes the home of a player whose account was deleted, unless one of their marches is still out.
void MoveOut(const Player& player);
/// The plots where a new home can stand, from the centre of the city outwards.
std::vector<Tile> FreePlots(State& state, int worldId);
/// Whether the site is still where it was when the march set out.
bool IsInPlace(const ValueDictionary& site, const ValueDictionary& march);
/// Must be called when something that others see of the player's home has changed, such as its owner's name.
void UpdateHome(const Player& player);
/// Adds a site. The description must have its type, its world, its coordinates, and as "level" the id of its
/// definition.
ValueDictionary AddSite(State& state, const Value& description);

/// From this floor on, each site is visible to a single player.
constexpr int firstInstancedFloor = 1'000'000;
inline bool IsInstanced(const ValueDictionary& site) {
    return site.At("z").As<int>() >= firstInstancedFloor;
}

/// The health of all opponents that are left at a rival's site.
int HealthOf(const ValueDictionary& site);
/// Removes a site. Unless it was instanced, one like it takes its place after a while, or immediately when its building
/// would otherwise have only one site left.
void UseUp(State& state, const ValueDictionary& site);

} // namespace LocalServer
