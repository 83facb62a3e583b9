#include "localserver/realm/marches.h"

#include "localserver/cast/deeds.h"
#include "localserver/common/attributes.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/rallies.h"
#include "localserver/realm/visits.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

#include <algorithm>
#include <cmath>

namespace LocalServer {
namespace {

constexpr const char* lootKey = "user_march_rewards";
constexpr const char* arrivalEvent = "march_arrives";
constexpr const char* intentKey = "intent";
constexpr float percentBase = 10000;

struct Place {
    Tile tile;
    int z;
    /// Null on the open street.
    std::optional<ObjectKey> site;

    static Place Of(const ValueDictionary& site) {
        return {{site.At("x").As<int>(), site.At("y").As<int>()}, site.At("z").As<int>(), ObjectKey(site)};
    }
};

void Write(const ValueDictionary& march, const std::string& end, const Place& place) {
    march[end + "_x"] = place.tile.x;
    march[end + "_y"] = place.tile.y;
    march[end + "_z"] = place.z;
    march[end + "_site_object_type"] = place.site ? Value(place.site->type) : Value();
    march[end + "_site_object_id"] = place.site ? Value(place.site->id) : Value();
}

/// Buildings with several sites take time to enter and to leave.
int DelayAt(State& state, Tile tile) {
    const auto sites = std::ranges::count_if(AllObjects(state, sitesKind), [&](const ValueDictionary& site) {
        return Tile{site.At("x").As<int>(), site.At("y").As<int>()} == tile;
    });
    return sites > 1 ? World::Setting("config").Get("multisite_march_delay").As<int>() : 0;
}

void Walk(const Player& owner, const ValueDictionary& march, const Place& from, const Place& to, int wait = 0) {
    const float speed = World::Setting("config").Get("march_speed_base").As<float>() *
                        (1 + Attribute(owner, "march_speed_bonus") / percentBase);
    const auto tiles = static_cast<float>(std::hypot(to.tile.x - from.tile.x, to.tile.y - from.tile.y));
    const int64_t leaves =
        owner.Now() + wait + (from.site && from.tile != to.tile ? DelayAt(owner.state, from.tile) : 0);
    const int64_t reaches = leaves + static_cast<int64_t>(std::ceil(tiles / speed));
    const int64_t arrives = reaches + DelayAt(owner.state, to.tile);
    Write(march, "source", from);
    Write(march, "destination", to);
    march["speed"] = speed;
    march["departure_time"] = owner.Now();
    march["source_time"] = leaves;
    march["destination_time"] = reaches;
    march["arrival_time"] = arrives;
    for (const char* key : {"stationing_model_type", "stationing_object_type", "stationing_object_id"})
        march[key] = nullptr;
    owner.Schedule(arrives, arrivalEvent, {{"march_id", march.At("object_id")}});
}

/// Where it is now, on the way or at its destination.
Place PlaceOf(const Player& owner, const ValueDictionary& march) {
    const auto number = [&](const char* key) { return march.At(key).As<int>(); };
    const Tile from{number("source_x"), number("source_y")}, to{number("destination_x"), number("destination_y")};
    if (IsStationed(march) || owner.Now() >= march.At("destination_time").As<int64_t>())
        return {to, number("destination_z"), DestinationOf(march)};
    const double duration = number("destination_time") - number("source_time");
    const double progress = std::max<double>(0, static_cast<double>(owner.Now()) - number("source_time")) / duration;
    const auto between = [&](int first, int last) {
        return first + static_cast<int>(std::lround(progress * (last - first)));
    };
    return {{between(from.x, to.x), between(from.y, to.y)}, 0, {}};
}

void Describe(const ValueDictionary& march, const ValueDictionary& site, Intent intent) {
    const bool isHome = site.At("object_type") == Value(SiteType::Home);
    march["description"] = ",,,,,,,,,";
    SetDetail(march, Detail::TargetName, TargetName(site));
    SetDetail(march, Detail::TargetGroupId, site.Get(isHome ? "owner_group_id" : "level"));
    SetDetail(march, Detail::TargetGroupTag, isHome ? site.Get("owner_group_name") : Value());
    SetDetail(march, Detail::TargetType, site.At("object_type"));
    SetDetail(march, Detail::TargetUserId, site.Get("owner_user_id"));
    SetDetail(march, Detail::Intent, intent);
}

ValueDictionary TargetOf(const Call& call) {
    const auto site = FindObject(call.state, sitesKind, {call.Int("target_type"), call.Long("target_id")});
    if (!site)
        throw Refusal("There is nobody there any more.");
    for (const char* axis : {"x", "y", "z"})
        call.Expect(Format("target_{0}", axis), site->At(axis));
    return *site;
}

ValueDictionary OwnMarch(const Player& player, ObjectKey key) {
    const auto march = FindObject(player.state, marchesKind, key);
    if (!march || march->At("owner_user_id") != Value(player.Id()))
        throw Refusal("They are not out any more.");
    return *march;
}

ValueDictionary OwnMarch(const Call& call, const Player& player) {
    return OwnMarch(player, {call.Int("march_type"), call.Long("march_id")});
}

void SetOut(const Call& call, const Player& player, const ValueDictionary& march, const Place& from,
            const ValueDictionary& site) {
    const auto intent = static_cast<Intent>(call.Int(intentKey));
    const bool isRally = intent == Intent::RallyPve || intent == Intent::RallyPvp;
    const int wait = isRally ? RallyDuration(call, player) : 0;
    PayForVisit(call, player, site, intent);
    Describe(march, site, intent);
    march["state"] = nullptr;
    march["level"] = isRally ? rallyLevel : soloLevel;
    Walk(player, march, from, Place::Of(site), wait);
    PrepareVisit(call, player, march, site);
}

void Answer(Call& call, const Player& player, const ValueDictionary& march) {
    call.answer["world_state"] = WorldStateOf(player);
    call.answer["request_march_type"] = march.At("object_type");
    call.answer["request_march_id"] = march.At("object_id");
}

ValueDictionary HeroToSend(const Call& call, const Player& player) {
    const Value types = call.ParsedJson("heroes");
    if (!types.IsList() || types.AsList().Count() != 1)
        throw Refusal("One Razeze goes out at a time.");
    const int type = types.AsList().Get(0).As<int>();
    const ValueDictionary hero = player.RequireRow("user_heroes", type);
    if (!hero.At("active").As<bool>() || hero.Get("post_id").IsNull())
        throw Refusal("They have no room of their own yet.");
    if (!hero.Get("location_id").IsNull())
        throw Refusal("They are out already.");
    if (hero.At("health").As<int>() < 1 || Timer::IsRunning(player, TimerType::HeroHealing, type))
        throw Refusal("They need some rest first.");
    return hero;
}

void SendMarch(Call& call, const Player& player) {
    RequireUnfolded(player, "REALM");
    const ValueDictionary hero = HeroToSend(call, player), site = TargetOf(call), home = HomeOf(player);
    const float slots = Attribute(player, "concurrent_march_slots") + Attribute(player, "extra_concurrent_march_slots");
    if (static_cast<float>(MarchesOf(player).size()) >= slots)
        throw Refusal("Somebody else has to come home first.");
    // The hero comes first, and then the player's picture, which is that of the home.
    const ValueDictionary member{{"model_type", 2},
                                 {"component_type", 2},
                                 {"component_id", hero.At("hero_type")},
                                 {"level", hero.At("level")},
                                 {"size", hero.At("health")}};
    const ValueList components{member, home.At("components").AsList()[0].DeepClone()};
    const ValueDictionary march{{"owner_user_id", player.Id()},
                                {"owner_username", home.Get("owner_username")},
                                {"owner_group_id", home.Get("owner_group_id")},
                                {"owner_group_name", home.Get("owner_group_name")},
                                {"description", ""},
                                {"size", 1},
                                {"components", components}};
    AddObject(call.state, marchesKind, {marchType, call.state.NextId(marchesKind)}, march);
    SetOut(call, player, march, Place::Of(home), site);
    hero["location_type"] = marchType;
    hero["location_id"] = march.At("object_id");
    Answer(call, player, march);
}

void MoveMarch(Call& call, const Player& player) {
    const ValueDictionary march = OwnMarch(call, player), site = TargetOf(call);
    if (!IsStationed(march))
        throw Refusal("They are still on their way.");
    for (const char* axis : {"x", "y", "z"})
        call.Expect(Format("source_{0}", axis), march.At(Format("destination_{0}", axis)));
    LeaveSite(player, march);
    SetOut(call, player, march, PlaceOf(player, march), site);
    Answer(call, player, march);
}

void TurnBack(const Player& player, const ValueDictionary& march) {
    if (IsReturning(march))
        throw Refusal("They are on their way home already.");
    LeaveSite(player, march);
    GoHome(player, march);
}

void TurnOneBack(Call& call, const Player& player) {
    const ValueDictionary march = OwnMarch(call, player);
    TurnBack(player, march);
    Answer(call, player, march);
}

void TurnManyBack(Call& call, const Player& player) {
    for (const ObjectKey& key : KeysIn(call, "march_type_id_list"))
        TurnBack(player, OwnMarch(player, key));
    call.answer["world_state"] = WorldStateOf(player);
}

void ComeHome(const Player& owner, const ValueDictionary& march) {
    const ValueDictionary hero = HeroOf(owner, march), loot = owner.Rows(lootKey);
    const std::string id = march.At("object_id").ToString();
    for (const Value& reward : loot.Get(id).AsOr<ValueList>())
        Grant(owner, Reward::Read(reward));
    loot.Remove(id);
    hero["location_type"] = nullptr;
    hero["location_id"] = nullptr;
    // The cast knows how to rest.
    if (IsNeighbour(owner))
        hero["health"] = MaxHealthOf(hero);
    EndObject(owner.state, marchesKind, march);
}

void Arrive(const Player& owner, const ValueDictionary& arguments) {
    const auto march = FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    // It may have turned back or gone elsewhere since.
    if (!march || IsStationed(*march) || march->At("arrival_time") != Value(owner.Now()))
        return;
    if (IsReturning(*march))
        return ComeHome(owner, *march);
    const auto site = FindObject(owner.state, sitesKind, DestinationOf(*march));
    if (site && VisitSite(owner, *march, *site))
        return;
    AbandonVisit(owner, *march);
    GoHome(owner, *march);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = lootKey});
    game.AddEvent(arrivalEvent, Arrive);
    game.AddCall("game/world/send_user_reusable_march", SendMarch);
    game.AddCall("game/world/move_user_reusable_march", MoveMarch);
    game.AddCall("game/world/recall_user_march", TurnOneBack);
    game.AddCall("game/world/recall_user_march_many", TurnManyBack);
    game.AddCall("game/world/cancel_user_march", TurnOneBack);
});

} // namespace

std::string TextOf(const ValueDictionary& march, Detail detail) {
    const std::vector<std::string> details = Split(march.At("description").AsText(), ",");
    return static_cast<size_t>(detail) < details.size() ? details[static_cast<size_t>(detail)] : "";
}

std::optional<int64_t> DetailOf(const ValueDictionary& march, Detail detail) {
    return TryParse<int64_t>(TextOf(march, detail));
}

void SetDetail(const ValueDictionary& march, Detail detail, const Value& value) {
    std::vector<std::string> details = Split(march.At("description").AsText(), ",");
    // A player's name may have the mark that separates them.
    std::string& text = details.at(static_cast<size_t>(detail));
    text = value.IsNull() ? "" : value.ToString();
    std::ranges::replace(text, ',', ' ');
    march["description"] = Join(details, ",");
}

Intent IntentOf(const ValueDictionary& march) {
    return static_cast<Intent>(DetailOf(march, Detail::Intent).value_or(0));
}

void StationIn(const ValueDictionary& march, Station model, const ValueDictionary& object) {
    march["stationing_model_type"] = model;
    march["stationing_object_type"] = object.At("object_type");
    march["stationing_object_id"] = object.At("object_id");
}

bool IsStationed(const ValueDictionary& march) {
    return !march.Get("stationing_model_type").IsNull();
}

bool IsReturning(const ValueDictionary& march) {
    return DestinationOf(march) == ObjectKey(SiteType::Home, march.At("owner_user_id").As<int64_t>());
}

ObjectKey DestinationOf(const ValueDictionary& march) {
    return {march.At("destination_site_object_type").As<int>(), march.At("destination_site_object_id").As<int64_t>()};
}

ValueDictionary HeroOf(const Player& owner, const ValueDictionary& march) {
    return owner.RequireRow("user_heroes", march.At("components").AsList().Get(0).Get("component_id").As<int>());
}

void GoHome(const Player& owner, const ValueDictionary& march) {
    const auto left = FindObject(owner.state, sitesKind, DestinationOf(march));
    Walk(owner, march, PlaceOf(owner, march), Place::Of(HomeOf(owner)));
    if (left && IntentOf(march) == Intent::Defend)
        UpdateDefence(owner.state, *left);
}

void AddLoot(const Player& owner, const ValueDictionary& march, const Reward& loot) {
    const ValueDictionary record = loot.Write();
    record["game_id"] = TheWorld().Get("game_id");
    record["user_id"] = owner.Id();
    record["march_id"] = march.At("object_id");
    ListAt(owner.Rows(lootKey), march.At("object_id").ToString()).Add(record);
}

} // namespace LocalServer
