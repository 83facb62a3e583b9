#include "localserver/realm/marches.h"

#include "localserver/common/attributes.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/heroes/skills.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/defence.h"
#include "localserver/realm/visits.h"
#include "localserver/research/action_records.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>
#include <cmath>

namespace LocalServer {
namespace {

constexpr const char* lootKey = "user_march_rewards";
constexpr const char* arrivalEvent = "march_arrives";
/// How long a march with loot waits before it goes home. This gives the player time to look at the loot, even if the
/// way home is short.
constexpr int secondsToPack = 5;
constexpr const char* speedAttribute = "march_speed_bonus";
constexpr float percentBase = 10000;
constexpr int avatarComponent = 6;

/// The "components" of a march contain avatars of players. The "component_id" says whose avatar it is: that of the
/// march's owner, or that of the player whose home is the target.
enum class Picture { Owner = 1, Target = 2 };

struct Place {
    Tile tile;
    int z;
    /// Null for a place on the way between two sites.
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

/// Returns how many seconds it takes to enter or leave a tile. This is 0 unless the tile has a building with several
/// sites.
int DelayAt(const Player& owner, Tile tile) {
    const auto sites = std::ranges::count_if(SitesAround(owner), [&](const ValueDictionary& site) {
        return Tile{site.At("x").As<int>(), site.At("y").As<int>()} == tile;
    });
    return sites > 1 ? World::Setting("config").Get("multisite_march_delay").As<int>() : 0;
}

/// Returns the march's speed in tiles per second. It depends on the march's intent, except on the way home.
float SpeedOf(const Player& owner, const ValueDictionary& march, const Place& to) {
    const bool comesHome = to.site == ObjectKey(SiteType::Home, owner.Id());
    const Value& multipliers = World::Setting("config").Get("march_speed_multipliers");
    const Value& multiplier = multipliers.Get(ToText(static_cast<int>(IntentOf(march))));
    const int talents = SumOfSkills(HeroOf(owner, march), SkillSource::Hero, speedAttribute);
    return World::Setting("config").Get("march_speed_base").As<float>() * (comesHome ? 1 : multiplier.AsOr(1.0f)) *
           (1 + (Attribute(owner, speedAttribute) + static_cast<float>(talents)) / percentBase);
}

void Walk(const Player& owner, const ValueDictionary& march, const Place& from, const Place& to, int wait = 0) {
    const float speed = SpeedOf(owner, march, to);
    const auto tiles = static_cast<float>(std::hypot(to.tile.x - from.tile.x, to.tile.y - from.tile.y));
    const int64_t leaves = owner.Now() + wait + (from.site && from.tile != to.tile ? DelayAt(owner, from.tile) : 0);
    const int64_t reaches = leaves + static_cast<int64_t>(std::ceil(tiles / speed));
    const int64_t arrives = reaches + DelayAt(owner, to.tile);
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

/// Returns where the march is now, on the way or at its destination.
Place PlaceOf(const Player& owner, const ValueDictionary& march) {
    const auto number = [&](const char* key) { return march.At(key).As<int>(); };
    const Tile to{number("destination_x"), number("destination_y")};
    if (IsStationed(march) || owner.Now() >= march.At("destination_time").As<int64_t>())
        return {to, number("destination_z"), DestinationOf(march)};
    const Tile from{number("source_x"), number("source_y")};
    const auto leaves = march.At("source_time").As<double>(), reaches = march.At("destination_time").As<double>();
    const double progress = std::max(0.0, static_cast<double>(owner.Now()) - leaves) / (reaches - leaves);
    const auto between = [&](int first, int last) {
        return first + static_cast<int>(std::lround(progress * (last - first)));
    };
    return {{between(from.x, to.x), between(from.y, to.y)}, 0, {}};
}

auto IsPicture(Picture picture) {
    return [picture](const Value& component) {
        return component.Get("component_type") == Value(avatarComponent) &&
               component.Get("component_id") == Value(picture);
    };
}

void ShowPicture(const ValueDictionary& march, Picture picture, const ValueDictionary& home) {
    const ValueDictionary component = home.At("components").AsList()[0].DeepClone().AsDictionary();
    component["component_id"] = picture;
    std::vector<Value>& components = march.At("components").AsList().Items();
    if (const auto shown = std::ranges::find_if(components, IsPicture(picture)); shown != components.end())
        *shown = component;
    else
        components.emplace_back(component);
}

void ComeHome(const Player& owner, const ValueDictionary& march) {
    const ValueDictionary hero = HeroOf(owner, march), loot = owner.Rows(lootKey);
    const std::string id = march.At("object_id").ToString();
    if (const ValueList brought = GrantAll(owner, loot.Get(id)); !brought.IsEmpty())
        CountAction(owner, "bring_something_home");
    loot.Remove(id);
    hero["location_type"] = nullptr;
    hero["location_id"] = nullptr;
    EndObject(owner.state, marchesKind, march);
    if (HasLeft(owner))
        MoveOut(owner);
}

void Arrive(const Player& owner, const ValueDictionary& arguments) {
    const auto march = FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    // The march may have turned back or gone elsewhere since this arrival was scheduled.
    if (!march || IsStationed(*march) || march->At("arrival_time") != Value(owner.Now()))
        return;
    if (IsReturning(*march))
        return ComeHome(owner, *march);
    const auto site = FindObject(owner.state, sitesKind, DestinationOf(*march));
    if (site && VisitSite(owner, *march, *site))
        return;
    if (!site)
        FindNothing(owner, *march);
    AbandonVisit(owner, *march);
    GoHome(owner, *march);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = lootKey});
    game.AddEvent(arrivalEvent, Arrive);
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
    // The details are separated by commas, so a comma in a player's name is replaced.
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

bool HasFreeSlot(const Player& player) {
    return static_cast<float>(MarchesOf(player).size()) < Attribute(player, "concurrent_march_slots");
}

void DescribeOwner(const ValueDictionary& march, const ValueDictionary& home) {
    CopyOwner(home, march);
    ShowPicture(march, Picture::Owner, home);
}

void DescribeTarget(const ValueDictionary& march, const ValueDictionary& site) {
    const bool isHome = site.At("object_type") == Value(SiteType::Home);
    SetDetail(march, Detail::TargetName, TargetName(site));
    SetDetail(march, Detail::TargetGroupId, site.Get(isHome ? "owner_group_id" : "level"));
    SetDetail(march, Detail::TargetGroupTag, isHome ? site.Get("owner_group_name") : Value());
    SetDetail(march, Detail::TargetType, site.At("object_type"));
    SetDetail(march, Detail::TargetUserId, site.Get("owner_user_id"));
    if (isHome)
        ShowPicture(march, Picture::Target, site);
    else
        std::erase_if(march.At("components").AsList().Items(), IsPicture(Picture::Target));
}

void UpdateMarches(State& state, const ValueDictionary& home) {
    for (const char* kind : {sitesKind, activitiesKind}) {
        for (const ValueDictionary& object : AllObjects(state, kind)) {
            if (object.Get("owner_user_id") == home.At("owner_user_id"))
                CopyOwner(home, object);
        }
    }
    for (const ValueDictionary& march : AllObjects(state, marchesKind)) {
        if (march.At("owner_user_id") == home.At("owner_user_id"))
            DescribeOwner(march, home);
        else if (DestinationOf(march) == ObjectKey(home))
            DescribeTarget(march, home);
    }
}

ValueDictionary HeroOf(const Player& owner, const ValueDictionary& march) {
    return owner.RequireRow("user_heroes", march.At("components").AsList().Get(0).Get("component_id").As<int>());
}

void PlaceAt(const ValueDictionary& march, const ValueDictionary& site) {
    Write(march, "destination", Place::Of(site));
    march["destination_time"] = 0;
}

void GoTo(const Player& owner, const ValueDictionary& march, const ValueDictionary& site, int wait) {
    const auto left = FindObject(owner.state, sitesKind, DestinationOf(march));
    Walk(owner, march, PlaceOf(owner, march), Place::Of(site), wait);
    if (left && left->At("object_type") == Value(SiteType::Home))
        UpdateDefence(owner.state, *left);
}

void GoHome(const Player& owner, const ValueDictionary& march) {
    const bool hasLoot = owner.Rows(lootKey).Contains(march.At("object_id").ToString());
    GoTo(owner, march, HomeOf(owner), hasLoot ? secondsToPack : 0);
}

void AddLoot(const Player& owner, const ValueDictionary& march, const Reward& loot) {
    const ValueDictionary record = loot.Write();
    record["game_id"] = TheWorld().Get("game_id");
    record["user_id"] = owner.Id();
    record["march_id"] = march.At("object_id");
    ListAt(owner.Rows(lootKey), march.At("object_id").ToString()).Add(record);
}

} // namespace LocalServer
