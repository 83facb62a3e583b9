#include "localserver/realm/city.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/marches.h"
#include "localserver/realm/onlookers.h"
#include "localserver/realm/shields.h"

#include <algorithm>

// This file adds the sites of `data/server/city.json` to the city. It also gives each player a home on one of the plots
// of `data/server/plots.json`.

namespace LocalServer {
namespace {

constexpr const char* cityKey = "user_city";
constexpr const char* returnEvent = "site_returns";
constexpr const char* homeRemovalEvent = "player_leaves_city";
/// The home of a deleted player usually stays for at least this long, because a client that is still open expects to
/// find its own home.
constexpr int secondsUntilHomeRemoval = 10;
constexpr int secondsUntilReturn = 60;
constexpr int livingRoomId = 1;
constexpr int secondsOfLastingShield = 100'000'000;

Tile TileOf(const Value& record) {
    return {record.Get("x").As<int>(), record.Get("y").As<int>()};
}

std::vector<DictionaryRef> SitesIn(State& state, int worldId) {
    std::vector<DictionaryRef> sites = AllObjects(state, sitesKind);
    std::erase_if(sites, [worldId](const DictionaryRef& site) { return site.At("world_id") != Value(worldId); });
    return sites;
}

/// Returns the record of a new site, which isn't a home. The "size" is the amount that heroes can still earn at a job,
/// or that a fund still accepts. For a character of a rival, it is their health.
DictionaryRef NewSite(const Value& description) {
    const DictionaryRef site = description.DeepClone().AsDictionary();
    const int definitionId = DefinitionIdOf(site).As<int>();
    const ListRef components;
    switch (site.At("object_type").As<SiteType>()) {
    case SiteType::Rival:
        for (const auto& [type, hero] : World::RequireRow("pves", definitionId).Get("pve_heroes").AsDictionary())
            components.Add(DictionaryRef{{"model_type", ModelType::Site},
                                         {"component_type", ComponentType::Hero},
                                         {"component_id", std::stoi(type)},
                                         {"size", hero.Get("max_health")}});
        break;
    case SiteType::Job: site["size"] = World::RequireRow("resource_nodes", definitionId).Get("amount"); break;
    case SiteType::Fund:
        site["name"] = World::RequireRow("reward_dumps", definitionId).Get("name");
        site["size"] = World::RequireRow("reward_dumps", definitionId).Get("capacity");
        break;
    default: site["name"] = World::RequireRow("lobbies", definitionId).Get("name"); break;
    }
    site["components"] = components;
    return site;
}

/// `site` has just been removed. Returns whether only one other site is left on its tile. Instanced sites don't count.
bool WouldBuildingDisappear(State& state, const DictionaryRef& site) {
    const std::vector<DictionaryRef> sites = SitesIn(state, site.At("world_id").As<int>());
    return std::ranges::count_if(sites, [&](const DictionaryRef& other) {
               return TileOf(other) == TileOf(site) && !IsInstanced(other);
           }) == 1;
}

void AddHome(const Player& player, int worldId, Tile plot) {
    // `UpdateHome` adds the picture.
    const DictionaryRef avatar{{"model_type", ModelType::Site},
                               {"component_type", ComponentType::Avatar},
                               {"component_id", AvatarRole::Owner}};
    AddObject(player.state, sitesKind, {SiteType::Home, player.Id()},
              {{"world_id", worldId},
               {"x", plot.x},
               {"y", plot.y},
               {"z", 0},
               {"owner_user_id", player.Id()},
               {"components", ListRef{avatar}}});
    player[cityKey] = DictionaryRef{{"site_object_id", player.Id()}, {"shield_expiry_time", 0}};
}

/// Adds a home for the player. Players live near the centre of the city, and neighbours at its edge. If a world is
/// full, the home is in the next world. If all worlds are full, the player gets no home.
void AddHomeOnFreePlot(const Player& player) {
    for (const DictionaryRef& world : AllWorlds()) {
        const int worldId = world.At("world_id").As<int>();
        const std::vector<Tile> centreFirst = FreePlots(player.state, worldId);
        if (!centreFirst.empty())
            return AddHome(player, worldId, IsNeighbour(player) ? centreFirst.back() : centreFirst.front());
    }
}

/// Adds all sites and the neighbours' homes, if the city has no sites yet. This is done at a login, and not only for a
/// new save, since some saves are older than the city.
void BuildCityIfMissing(State& state) {
    if (!state.Ids(sitesKind).empty())
        return;
    for (const DictionaryRef& world : AllWorlds()) {
        for (const Value& site : World::Setting("city").Get("sites").AsList())
            AddSite(state, With(site.AsDictionary(), {{"world_id", world.At("world_id")}}));
    }
    for (const auto& [id, description] : World::Setting("neighbours").AsDictionary()) {
        const Player neighbour(state, std::stoi(id));
        AddHomeOnFreePlot(neighbour);
        UpdateHome(neighbour);
        if (description.Get("is_shielded") == Value(true))
            SetShield(neighbour, state.Now() + secondsOfLastingShield);
    }
}

/// Limits how much heroes can still earn at each job to the amount in the job's definition. An earlier version of the
/// server has added some jobs with larger amounts.
void LimitJobAmounts(State& state) {
    for (const DictionaryRef& site : AllObjects(state, sitesKind)) {
        if (site.At("object_type") != Value(SiteType::Job))
            continue;
        const Value& amount = World::RequireRow("resource_nodes", DefinitionIdOf(site).As<int>()).Get("amount");
        if (site.At("size").As<int64_t>() > amount.As<int64_t>())
            site["size"] = amount;
    }
}

void AddCityToLogin(Call& call) {
    const Player player = call.Caller();
    BuildCityIfMissing(call.state);
    const bool hasHome = !player[cityKey].IsNull();
    if (!hasHome)
        AddHomeOnFreePlot(player);
    UpdateHome(player);
    const DictionaryRef gameState = DictionaryAt(call.answer, "game_state");
    gameState["world"] = WorldOf(player);
    gameState["world_state"] = WorldStateOfCrew(player); // Clients poll the rest of the city by its segments.
}

/// Sends home the player's heroes who wait in a lobby or are on the way to one. All other heroes come home without
/// this.
void CallWaitingHeroesHome(const Player& player) {
    for (const DictionaryRef& march : MarchesOf(player)) {
        if (IntentOf(march) == Intent::Idle && !IsReturning(march))
            GoHome(player, march);
    }
}

const Feature feature([](Game& game) {
    game.AddMember({.key = cityKey});
    game.OnStart(LimitJobAmounts);
    game.OnLogin(AddCityToLogin);
    game.OnDeletedPlayer([](const Player& player) {
        CallWaitingHeroesHome(player);
        player.Schedule(player.Now() + secondsUntilHomeRemoval, homeRemovalEvent);
    });
    game.AddEvent(homeRemovalEvent, [](const Player& player, const DictionaryRef&) { RemoveHomeIfDeserted(player); });
    game.AddEvent(returnEvent, [](State& state, const DictionaryRef& site) { AddSite(state, site); });
});

} // namespace

const Value& FirstWorld() {
    return World::Setting("city").Get("world");
}

std::vector<DictionaryRef> AllWorlds() {
    std::vector worlds{FirstWorld().AsDictionary()};
    // The other worlds have the same members as the first one, except for those that they define themselves.
    for (const Value& further : World::Setting("city").Get("further_worlds").AsList())
        worlds.push_back(With(worlds.front(), further.AsDictionary()));
    return worlds;
}

DictionaryRef WorldOf(const Player& player) {
    const std::vector<DictionaryRef> worlds = AllWorlds();
    return *std::ranges::find(worlds, Value(WorldIdOf(player)),
                              [](const DictionaryRef& world) { return world.At("world_id"); });
}

int WorldIdOf(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    return (home ? *home : FirstWorld().AsDictionary()).At("world_id").As<int>();
}

std::vector<DictionaryRef> SitesInWorldOf(const Player& player) {
    return SitesIn(player.state, WorldIdOf(player));
}

std::vector<int> SegmentsBetween(Tile from, Tile to) {
    // All worlds use the same map.
    const int size = FirstWorld().Get("segment_size").As<int>();
    const int segmentsPerRow = FirstWorld().Get("width").As<int>() / size;
    const auto [left, right] = std::minmax({from.x / size, to.x / size});
    const auto [bottom, top] = std::minmax({from.y / size, to.y / size});
    std::vector<int> segments;
    for (int row = bottom; row <= top; ++row) {
        for (int column = left; column <= right; ++column)
            segments.push_back(row * segmentsPerRow + column);
    }
    return segments;
}

DictionaryRef HomeOf(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    if (!home)
        throw Refusal("This home is no longer in the city.");
    return *home;
}

std::vector<Tile> FreePlots(State& state, int worldId) {
    std::vector<Tile> plots, takenTiles;
    for (const Value& plot : World::Setting("plots").AsList()) {
        const bool isForBuilding = !plot.Get("interior_type").IsNull();
        if (!isForBuilding)
            plots.push_back(TileOf(plot));
    }
    // A used-up site comes back to its tile later, so the tile isn't free.
    for (const Value& site : World::Setting("city").Get("sites").AsList())
        takenTiles.push_back(TileOf(site));
    for (const DictionaryRef& site : SitesIn(state, worldId))
        takenTiles.push_back(TileOf(site));
    std::erase_if(plots, [&](const Tile& plot) { return std::ranges::count(takenTiles, plot) > 0; });
    return plots;
}

void MoveHome(const Player& player, int worldId, Tile plot) {
    const DictionaryRef home = HomeOf(player);
    MoveToWorld(player.state, sitesKind, home, worldId);
    home["x"] = plot.x;
    home["y"] = plot.y;
    // The player's heroes who are on the way home now go to the new plot. Crewmates' heroes who defend the home return
    // to their own homes.
    for (const DictionaryRef& march : MarchesOf(player)) {
        if (IsReturning(march))
            GoHome(player, march);
    }
    for (const DictionaryRef& helper : HelpersAt(player.state, home))
        GoHome(OwnerOf(player.state, helper), helper);
}

void RemoveHomeIfDeserted(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    if (home && MarchesOf(player).empty())
        EndObject(player.state, sitesKind, *home);
}

bool HasHomeMoved(const DictionaryRef& home, const DictionaryRef& march) {
    return home.At("world_id") != march.At("world_id") || home.At("x") != march.At("destination_x") ||
           home.At("y") != march.At("destination_y");
}

void UpdateHome(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    if (!home)
        return;
    const Value& user = player["user"];
    // Clients read the type and the id of the owner's avatar from "level" and "size".
    const DictionaryRef avatar = home->At("components").AsList()[0].AsDictionary();
    avatar["level"] = user.Get("avatar_type");
    avatar["size"] = user.Get("avatar_id");
    home->Set("owner_username", user.Get("username"));
    home->Set("owner_group_id", user.Get("group_id"));
    // Clients show the "owner_group_name" in brackets before the player's name, as they do with a crew's tag.
    home->Set("owner_group_name", user.Get("group_tag"));
    home->Set("level", player.Row("user_lands", livingRoomId).Get("building_level"));
    UpdateDefenceHelperCount(player.state, *home);
    UpdateObjectsThatShowOwner(player.state, *home);
}

DictionaryRef AddSite(State& state, const Value& description) {
    return AddObject(state, sitesKind, {description.Get("object_type").As<int>(), state.NextNumber(sitesKind)},
                     NewSite(description));
}

int HealthOf(const DictionaryRef& site) {
    int health = 0;
    // The "size" of a rival's component is the health of one opponent. A site that was made for a quest also has a
    // component without a "size".
    for (const Value& component : site.At("components").AsList())
        health += component.Get("size").AsOr(0);
    return health;
}

void RemoveUsedUpSite(State& state, const DictionaryRef& site) {
    const DictionaryRef replacement;
    for (const char* key : {"object_type", "level", "world_id", "x", "y", "z"})
        replacement[key] = site.At(key);
    EndObject(state, sitesKind, site);
    // A site that was made for one player's quest isn't replaced.
    if (IsInstanced(site))
        return;
    // Players can only enter a building that has several sites. So the replacement comes at once if only one is left.
    if (WouldBuildingDisappear(state, site))
        AddSite(state, replacement);
    else
        state.Schedule(state.Now() + secondsUntilReturn, returnEvent, replacement);
}

} // namespace LocalServer
