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
constexpr int secondsToShowLoot = 5;
constexpr const char* speedAttribute = "march_speed_bonus";
constexpr float basisPointsPerWhole = 10000;

struct Place {
    Tile tile;
    int z;
    /// Null for a place on the way between two sites.
    std::optional<ObjectKey> site;

    static Place Of(const DictionaryRef& site) {
        return {{site.At("x").As<int>(), site.At("y").As<int>()}, site.At("z").As<int>(), ObjectKey(site)};
    }
};

void WritePlace(const DictionaryRef& march, const std::string& keyPrefix, const Place& place) {
    march[keyPrefix + "_x"] = place.tile.x;
    march[keyPrefix + "_y"] = place.tile.y;
    march[keyPrefix + "_z"] = place.z;
    march[keyPrefix + "_site_object_type"] = place.site ? Value(place.site->type) : Value();
    march[keyPrefix + "_site_object_id"] = place.site ? Value(place.site->id) : Value();
}

/// Returns how many seconds it takes to enter or leave a tile. This is 0 unless the tile has a building with several
/// sites.
int SecondsToEnterOrLeave(const Player& owner, Tile tile) {
    const auto sites = std::ranges::count_if(SitesInWorldOf(owner), [&](const DictionaryRef& site) {
        return Tile{site.At("x").As<int>(), site.At("y").As<int>()} == tile;
    });
    return sites > 1 ? World::Setting("config").Get("multisite_march_delay").As<int>() : 0;
}

/// Returns the march's speed in tiles per second. It depends on the march's intent, except on the way home.
float SpeedOf(const Player& owner, const DictionaryRef& march, const Place& to) {
    const bool isGoingHome = to.site == ObjectKey(SiteType::Home, owner.Id());
    const Value& multipliers = World::Setting("config").Get("march_speed_multipliers");
    const Value& multiplier = multipliers.Get(ToText(static_cast<int>(IntentOf(march))));
    // Counts the skills that help the hero's owner. Other skills help a crewmate whose home the hero defends.
    const int bonusOfHero = SumOfSkills(HeroOf(owner, march), SkillBeneficiary::Owner, speedAttribute);
    const float speedOfIntent = isGoingHome ? 1 : multiplier.AsOr(1.0f);
    const float bonus = (Attribute(owner, speedAttribute) + static_cast<float>(bonusOfHero)) / basisPointsPerWhole;
    return World::Setting("config").Get("march_speed_base").As<float>() * speedOfIntent * (1 + bonus);
}

void StartWalking(const Player& owner, const DictionaryRef& march, const Place& from, const Place& to,
                  int secondsToWait = 0) {
    const float speed = SpeedOf(owner, march, to);
    const auto tiles = static_cast<float>(std::hypot(to.tile.x - from.tile.x, to.tile.y - from.tile.y));
    const bool startsAtSite = from.site.has_value(); // Otherwise, the march hasn't reached its last destination.
    const bool mustLeaveTile = startsAtSite && from.tile != to.tile;
    const int64_t leavesTileAt =
        owner.Now() + secondsToWait + (mustLeaveTile ? SecondsToEnterOrLeave(owner, from.tile) : 0);
    const int64_t reachesTileAt = leavesTileAt + static_cast<int64_t>(std::ceil(tiles / speed));
    const int64_t arrival = reachesTileAt + SecondsToEnterOrLeave(owner, to.tile);
    WritePlace(march, "source", from);
    WritePlace(march, "destination", to);
    march["speed"] = speed;
    // In spite of its name, the "departure_time" is the present time, even if the march leaves later.
    march["departure_time"] = owner.Now();
    march["source_time"] = leavesTileAt;
    march["destination_time"] = reachesTileAt;
    march["arrival_time"] = arrival;
    for (const char* key : {"stationing_model_type", "stationing_object_type", "stationing_object_id"})
        march[key] = nullptr;
    owner.Schedule(arrival, arrivalEvent, {{"march_id", march.At("object_id")}});
}

/// Returns where the march is now, on the way or at its destination.
Place CurrentPlaceOf(const Player& owner, const DictionaryRef& march) {
    const auto intAt = [&](const char* key) { return march.At(key).As<int>(); };
    const Tile to{intAt("destination_x"), intAt("destination_y")};
    if (IsStationed(march) || owner.Now() >= march.At("destination_time").As<int64_t>())
        return {to, intAt("destination_z"), DestinationOf(march)};
    const Tile from{intAt("source_x"), intAt("source_y")};
    const auto leavesTileAt = march.At("source_time").As<double>(),
               reachesTileAt = march.At("destination_time").As<double>();
    // Both times are the same if the march goes to another site on the same tile.
    const double progress =
        std::max(0.0, static_cast<double>(owner.Now()) - leavesTileAt) / std::max(1.0, reachesTileAt - leavesTileAt);
    const auto interpolate = [&](int first, int last) {
        return first + static_cast<int>(std::lround(progress * (last - first)));
    };
    return {{interpolate(from.x, to.x), interpolate(from.y, to.y)}, /*z=*/0, /*site=*/{}};
}

auto IsAvatarOf(AvatarRole role) {
    return [role](const Value& component) {
        return component.Get("component_type") == Value(ComponentType::Avatar) &&
               component.Get("component_id") == Value(role);
    };
}

/// Copies the avatar of the home's owner to the march. `role` says whether this player owns the march or is its target.
void SetAvatar(const DictionaryRef& march, AvatarRole role, const DictionaryRef& home) {
    // The first component of a home is the avatar of its owner.
    const DictionaryRef component = home.At("components").AsList()[0].DeepClone().AsDictionary();
    component["component_id"] = role;
    std::vector<Value>& components = march.At("components").AsList().Items();
    if (const auto existing = std::ranges::find_if(components, IsAvatarOf(role)); existing != components.end())
        *existing = component;
    else
        components.emplace_back(component);
}

void EndMarchAtHome(const Player& owner, const DictionaryRef& march) {
    const DictionaryRef hero = HeroOf(owner, march), loot = owner.Rows(lootKey);
    const std::string marchId = march.At("object_id").ToString();
    if (const ListRef grantedLoot = GrantAll(owner, loot.Get(marchId)); !grantedLoot.IsEmpty())
        CountAction(owner, "bring_something_home");
    loot.Remove(marchId);
    hero["location_type"] = nullptr;
    hero["location_id"] = nullptr;
    EndObject(owner.state, marchesKind, march);
    // The home of a deleted account stays until its last march has returned.
    if (HasDeletedAccount(owner))
        RemoveHomeIfDeserted(owner);
}

void Arrive(const Player& owner, const DictionaryRef& arguments) {
    const auto march = FindObject(owner.state, marchesKind, {marchType, arguments.At("march_id").As<int64_t>()});
    // The march may have turned back or gone elsewhere since this arrival was scheduled. `Now` is the time for which it
    // was scheduled, even if the event runs late.
    if (!march || IsStationed(*march) || march->At("arrival_time") != Value(owner.Now()))
        return;
    if (IsReturning(*march))
        return EndMarchAtHome(owner, *march);
    const auto site = FindObject(owner.state, sitesKind, DestinationOf(*march));
    const bool staysThere = site && TryToVisit(owner, *march, *site);
    if (staysThere)
        return;
    if (!site)
        ReportMissingSiteAndRefundEnergy(owner, *march);
    RefundGiftOrEndRally(owner, *march);
    GoHome(owner, *march);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = lootKey});
    game.AddEvent(arrivalEvent, Arrive);
});

} // namespace

std::string TextOf(const DictionaryRef& march, Detail detail) {
    const std::vector<std::string> details = Split(march.At("description").AsText(), ",");
    return static_cast<size_t>(detail) < details.size() ? details[static_cast<size_t>(detail)] : "";
}

std::optional<int64_t> DetailOf(const DictionaryRef& march, Detail detail) {
    return TryParse<int64_t>(TextOf(march, detail));
}

void SetDetail(const DictionaryRef& march, Detail detail, const Value& value) {
    std::vector<std::string> details = Split(march.At("description").AsText(), ",");
    // The details are separated by commas, so a comma in a player's name is replaced.
    std::string& text = details.at(static_cast<size_t>(detail));
    text = value.IsNull() ? "" : value.ToString();
    std::ranges::replace(text, ',', ' ');
    march["description"] = Join(details, ",");
}

Intent IntentOf(const DictionaryRef& march) {
    return static_cast<Intent>(DetailOf(march, Detail::Intent).value_or(0));
}

std::optional<int64_t> DefinitionIdOfTarget(const DictionaryRef& march) {
    return DetailOf(march, Detail::TargetGroupId);
}

void StationIn(const DictionaryRef& march, ModelType model, const DictionaryRef& object) {
    march["stationing_model_type"] = model;
    march["stationing_object_type"] = object.At("object_type");
    march["stationing_object_id"] = object.At("object_id");
}

void StationAtSite(const DictionaryRef& march, const DictionaryRef& site) {
    StationIn(march, ModelType::Site, site);
}

bool IsStationed(const DictionaryRef& march) {
    return !march.Get("stationing_model_type").IsNull();
}

bool IsReturning(const DictionaryRef& march) {
    return DestinationOf(march) == ObjectKey(SiteType::Home, march.At("owner_user_id").As<int64_t>());
}

ObjectKey DestinationOf(const DictionaryRef& march) {
    return {march.At("destination_site_object_type").As<int>(), march.At("destination_site_object_id").As<int64_t>()};
}

bool HasFreeMarchSlot(const Player& player) {
    return static_cast<float>(MarchesOf(player).size()) < Attribute(player, "concurrent_march_slots");
}

void CopyOwnerWithAvatar(const DictionaryRef& home, const DictionaryRef& march) {
    CopyOwner(home, march);
    SetAvatar(march, AvatarRole::Owner, home);
}

void DescribeTarget(const DictionaryRef& march, const DictionaryRef& site) {
    const bool isHome = site.At("object_type") == Value(SiteType::Home);
    SetDetail(march, Detail::TargetName, TargetName(site));
    // If the target isn't a home, this detail has the id of the site's definition, which is the site's "level".
    SetDetail(march, Detail::TargetGroupId, site.Get(isHome ? "owner_group_id" : "level"));
    SetDetail(march, Detail::TargetGroupTag, isHome ? site.Get("owner_group_name") : Value());
    SetDetail(march, Detail::TargetType, site.At("object_type"));
    SetDetail(march, Detail::TargetUserId, site.Get("owner_user_id"));
    if (isHome)
        SetAvatar(march, AvatarRole::Target, site);
    else
        std::erase_if(march.At("components").AsList().Items(), IsAvatarOf(AvatarRole::Target));
}

void UpdateObjectsThatShowOwner(State& state, const DictionaryRef& home) {
    for (const char* kind : {sitesKind, activitiesKind}) {
        for (const DictionaryRef& object : AllObjects(state, kind)) {
            if (object.Get("owner_user_id") == home.At("owner_user_id"))
                CopyOwner(home, object);
        }
    }
    for (const DictionaryRef& march : AllObjects(state, marchesKind)) {
        if (march.At("owner_user_id") == home.At("owner_user_id"))
            CopyOwnerWithAvatar(home, march);
        else if (DestinationOf(march) == ObjectKey(home))
            DescribeTarget(march, home);
    }
}

DictionaryRef HeroOf(const Player& owner, const DictionaryRef& march) {
    return owner.RequireRow("user_heroes", march.At("components").AsList().Get(0).Get("component_id").As<int>());
}

void PlaceAt(const DictionaryRef& march, const DictionaryRef& site) {
    // `CurrentPlaceOf` returns the destination of a march whose "destination_time" is over.
    WritePlace(march, "destination", Place::Of(site));
    march["destination_time"] = 0;
}

void GoTo(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, int secondsToWait) {
    const auto previousSite = FindObject(owner.state, sitesKind, DestinationOf(march));
    StartWalking(owner, march, CurrentPlaceOf(owner, march), Place::Of(site), secondsToWait);
    // If the march was helping to defend a home, the home now has one helper less.
    if (previousSite && previousSite->At("object_type") == Value(SiteType::Home))
        UpdateDefenceHelperCount(owner.state, *previousSite);
}

void GoHome(const Player& owner, const DictionaryRef& march) {
    const bool hasLoot = owner.Rows(lootKey).Contains(march.At("object_id").ToString());
    GoTo(owner, march, HomeOf(owner), hasLoot ? secondsToShowLoot : 0);
}

void AddLoot(const Player& owner, const DictionaryRef& march, const Reward& loot) {
    const DictionaryRef record = loot.Write();
    record["game_id"] = FirstWorld().Get("game_id");
    record["user_id"] = owner.Id();
    record["march_id"] = march.At("object_id");
    ListAt(owner.Rows(lootKey), march.At("object_id").ToString()).Add(record);
}

} // namespace LocalServer
