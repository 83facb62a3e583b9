#pragma once

#include "localserver/realm/objects.h"

namespace LocalServer {

struct Tile {
    int x;
    int y;

    bool operator==(const Tile&) const = default;
};

/// The "world" of `data/server/city.json`, where everybody moves in. The "further_worlds" are on the same map.
const Value& TheWorld();
std::vector<ValueDictionary> AllWorlds();
ValueDictionary WorldOf(const Player& player);
/// TheWorld's for a player without a home.
int WorldIdOf(const Player& player);
/// All the sites of the player's world.
std::vector<ValueDictionary> SitesAround(const Player& player);
/// Those that a straight way between two tiles may touch.
std::vector<int> SegmentsBetween(Tile from, Tile to);

/// Refuses the call when the player has found no plot in the city.
ValueDictionary HomeOf(const Player& player);
/// Whoever is on the way home goes to the new place, and those who came to defend the old one leave.
void MoveHome(const Player& player, int worldId, Tile plot);
/// For one who has left for good. The home stands until nobody is out any more.
void MoveOut(const Player& player);
/// Where homes can stand and none does, from the centre outwards.
std::vector<Tile> FreePlots(State& state, int worldId);
/// Whether the march finds the site where it was when the march set out.
bool IsInPlace(const ValueDictionary& site, const ValueDictionary& march);
/// What others see of a home has changed, such as the name of its owner.
void UpdateHome(const Player& player);
/// Completes a description that has the type, the "level" (the definition's id), the world and the place.
ValueDictionary AddSite(State& state, const Value& description);

/// From this floor on, a site is there for one player alone.
constexpr int firstInstancedFloor = 1'000'000;
inline bool IsInstanced(const ValueDictionary& site) {
    return site.At("z").As<int>() >= firstInstancedFloor;
}

/// What is left of all those whom a hero meets at a rival's site.
int HealthOf(const ValueDictionary& site);
/// Ends it. Unless it was instanced there is another like it after a while, or at once where a building needs it.
void UseUp(State& state, const ValueDictionary& site);

} // namespace LocalServer
