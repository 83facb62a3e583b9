#include "localserver/realm/city.h"

#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/shields.h"

#include <algorithm>

// What stands in the city: the sites of `data/server/city.json`, and everybody's home on one of the plots of
// `data/server/plots.json`.

namespace LocalServer {
namespace {

constexpr const char* cityKey = "user_city";
constexpr const char* returnEvent = "site_returns";
constexpr int secondsUntilReturn = 60;
constexpr int livingRoomId = 1;
constexpr int secondsOfYears = 100'000'000;

Tile TileOf(const Value& record) {
    return {record.Get("x").As<int>(), record.Get("y").As<int>()};
}

/// The size of a site is what it has left to give, or what a fund still takes.
ValueDictionary NewSite(const Value& description) {
    const ValueDictionary site = description.DeepClone().AsDictionary();
    const int level = site.At("level").As<int>();
    const ValueList components;
    switch (site.At("object_type").As<SiteType>()) {
    case SiteType::Rival:
        for (const auto& [type, hero] : World::Row("pves", level).Get("pve_heroes").AsDictionary())
            components.Add(ValueDictionary{{"model_type", 1},
                                           {"component_type", 2},
                                           {"component_id", std::stoi(type)},
                                           {"size", hero.Get("max_health")}});
        break;
    case SiteType::Job: site["size"] = World::Row("resource_nodes", level).Get("amount"); break;
    case SiteType::Fund:
        site["name"] = World::Row("reward_dumps", level).Get("name");
        site["size"] = World::Row("reward_dumps", level).Get("capacity");
        break;
    default: site["name"] = World::Row("lobbies", level).Get("name"); break;
    }
    site["components"] = components;
    return site;
}

/// Players move in from the start of the list, which is the centre, and the cast from its end.
std::optional<Tile> FreePlotFor(const Player& player) {
    std::vector<Tile> plots, taken;
    for (const Value& plot : World::Setting("plots").AsList()) {
        if (plot.Get("interior_type").IsNull())
            plots.push_back(TileOf(plot));
    }
    for (const Value& site : World::Setting("city").Get("sites").AsList())
        taken.push_back(TileOf(site));
    for (const ValueDictionary& site : AllObjects(player.state, sitesKind))
        taken.push_back(TileOf(site));
    std::erase_if(plots, [&](const Tile& plot) { return std::ranges::count(taken, plot) > 0; });
    if (plots.empty())
        return std::nullopt;
    return IsNeighbour(player) ? plots.back() : plots.front();
}

void MoveIn(const Player& player) {
    const auto plot = FreePlotFor(player);
    if (!plot)
        return;
    const ValueDictionary avatar{{"model_type", 1}, {"component_type", 6}, {"component_id", 1}};
    AddObject(
        player.state, sitesKind, {SiteType::Home, player.Id()},
        {{"x", plot->x}, {"y", plot->y}, {"z", 0}, {"owner_user_id", player.Id()}, {"components", ValueList{avatar}}});
    player[cityKey] = ValueDictionary{{"site_object_id", player.Id()}, {"shield_expiry_time", 0}};
}

/// With the first login, since a save may be older than the city.
void BuildCity(State& state) {
    if (!state.Ids(sitesKind).empty())
        return;
    for (const Value& site : World::Setting("city").Get("sites").AsList())
        AddSite(state, site);
    for (const auto& [id, description] : World::Setting("neighbours").AsDictionary()) {
        const Player neighbour(state, std::stoi(id));
        MoveIn(neighbour);
        UpdateHome(neighbour);
        if (description.Get("is_shielded") == Value(true))
            SetShield(neighbour, state.Now() + secondsOfYears);
    }
}

void ShowCity(Call& call) {
    const Player player = call.Caller();
    BuildCity(call.state);
    if (player[cityKey].IsNull())
        MoveIn(player);
    UpdateHome(player);
    const ValueDictionary gameState = DictionaryAt(call.answer, "game_state");
    gameState["world"] = TheWorld();
    gameState["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = cityKey});
    game.OnLogin(ShowCity);
    game.AddEvent(returnEvent, [](State& state, const ValueDictionary& site) { AddSite(state, site); });
});

} // namespace

const Value& TheWorld() {
    return World::Setting("city").Get("world");
}

std::vector<int> SegmentsBetween(Tile from, Tile to) {
    const int size = TheWorld().Get("segment_size").As<int>(), perRow = TheWorld().Get("width").As<int>() / size;
    const auto [left, right] = std::minmax({from.x / size, to.x / size});
    const auto [bottom, top] = std::minmax({from.y / size, to.y / size});
    std::vector<int> segments;
    for (int row = bottom; row <= top; ++row) {
        for (int column = left; column <= right; ++column)
            segments.push_back(row * perRow + column);
    }
    return segments;
}

ValueDictionary HomeOf(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    if (!home)
        throw Refusal("You have no home in this city.");
    return *home;
}

void UpdateHome(const Player& player) {
    const auto home = FindObject(player.state, sitesKind, {SiteType::Home, player.Id()});
    if (!home)
        return;
    const Value& user = player["user"];
    const ValueDictionary avatar = home->At("components").AsList()[0].AsDictionary();
    avatar["level"] = user.Get("avatar_type");
    avatar["size"] = user.Get("avatar_id");
    home->Set("owner_username", user.Get("username"));
    home->Set("owner_group_id", user.Get("group_id"));
    home->Set("owner_group_name", user.Get("group_tag"));
    home->Set("level", player.Row("user_lands", livingRoomId).Get("building_level"));
    UpdateDefence(player.state, *home);
}

ValueDictionary AddSite(State& state, const Value& description) {
    return AddObject(state, sitesKind, {description.Get("object_type").As<int>(), state.NextId(sitesKind)},
                     NewSite(description));
}

int HealthOf(const ValueDictionary& site) {
    int health = 0;
    for (const Value& hero : site.At("components").AsList())
        health += hero.Get("size").As<int>();
    return health;
}

void UseUp(State& state, const ValueDictionary& site) {
    const ValueDictionary description;
    for (const char* key : {"object_type", "level", "x", "y", "z"})
        description[key] = site.At(key);
    EndObject(state, sitesKind, site);
    if (!IsInstanced(site))
        state.Schedule(state.Now() + secondsUntilReturn, returnEvent, description);
}

} // namespace LocalServer
