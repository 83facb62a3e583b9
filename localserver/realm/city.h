#pragma once

#include "localserver/realm/objects.h"

namespace LocalServer {

struct Tile {
    int x;
    int y;

    bool operator==(const Tile&) const = default;
};

/// Returns the "world" of `data/server/city.json`, where new players live unless it is full. The "further_worlds" use
/// the same map.
const Value& FirstWorld();
std::vector<DictionaryRef> AllWorlds();
DictionaryRef WorldOf(const Player& player);
/// Returns the id of the world in which the player has their home. For a player without a home, this is the id of
/// `FirstWorld`.
int WorldIdOf(const Player& player);
/// Returns all sites of the player's world.
std::vector<DictionaryRef> SitesInWorldOf(const Player& player);
/// Returns the segments of the map that the rectangle between two tiles touches.
std::vector<int> SegmentsBetween(Tile from, Tile to);

/// Returns the site of the player's home. Refuses the call if there is none, for example because every plot was taken.
DictionaryRef HomeOf(const Player& player);
/// Moves the player's home. The player's marches that are returning now go to the new place. Marches of crewmates who
/// defend the home are sent back.
void MoveHome(const Player& player, int worldId, Tile plot);
/// Removes the home of a player whose account was deleted, unless one of their marches is still out.
void RemoveHomeIfDeserted(const Player& player);
/// Returns the plots on which a new home can stand, the nearest to the centre of the city first.
std::vector<Tile> FreePlots(State& state, int worldId);
/// Whether the home is no longer at the place for which the march set out.
bool HasHomeMoved(const DictionaryRef& home, const DictionaryRef& march);
/// Copies the player's name, avatar and crew and the level of their Living Room to their home in the city, where others
/// see them. Must be called after each change of these values.
void UpdateHome(const Player& player);
/// Adds a site. `description` must contain its type, world and coordinates, and the id of its definition under the key
/// "level".
DictionaryRef AddSite(State& state, const Value& description);

/// Rivals, jobs, funds and lobbies all have a definition with this id.
constexpr int simplestDefinitionId = 1;
/// Returns the id of the table row that defines a rival, a job, a fund or a lobby. It is saved as the site's "level".
inline const Value& DefinitionIdOf(const DictionaryRef& site) {
    return site.At("level");
}

/// From this floor on, each site can only be seen by one player.
constexpr int firstInstancedFloor = 1'000'000;
inline bool IsInstanced(const DictionaryRef& site) {
    return site.At("z").As<int>() >= firstInstancedFloor;
}

/// Returns the total remaining health of the characters at `site`, which must be a rival.
int HealthOf(const DictionaryRef& site);
/// Removes a site that has nothing left to offer. Usually, a new site of the same kind replaces it after a while. If
/// only one other site is left in the building, the new site comes immediately, because players could otherwise no
/// longer enter the building. An instanced site isn't replaced.
void RemoveUsedUpSite(State& state, const DictionaryRef& site);

} // namespace LocalServer
