/*
 * Runs the rooms of a home and the heroes who live in them. `StartConstruction` checks the
 * request, charges the price and starts a timer, but leaves the room at its old level.
 * `completion` connects the finishing calls with `RaiseRoom`, which raises the level, grants the
 * matching requirement and opens the bedrooms that this makes available. Assigning a hero is
 * separate from this and only changes who has which bedroom.
 */
#include "localserver/features/features.h"
#include "localserver/game/rules.h"
#include "localserver/game/timer.h"
#include "localserver/game/wallet.h"
#include "localserver/world.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int builtState = 600;
constexpr int bedroomType = 10;

// The result is the household's own row and not a copy: `RaiseRoom` stores the new level by
// writing to it.
ValueDictionary LandOf(const Call& call, const Household& household) {
    const Value& land = household.Row("user_lands", call.Int("land_id"));
    if (land.IsNull())
        throw Refusal("Your home has no such room.");
    return land.AsDictionary();
}

Timer ConstructionOf(const Call& call, const Household& household) {
    return {household, TimerType::Construction, call.Int("land_id")};
}

// The building's level is also the level of the requirement. If the stats for level 3 name
// requirement 40, the prerequisites are those of level 3 of requirement 40. Stats that name no
// requirement give null.
Value PrerequisitesOf(const Value& stats, int level) {
    const auto requirementId = stats.Get("level_requirement_id").TryAs<int>();
    if (!requirementId)
        return nullptr;
    return World::Row("requirements", *requirementId).Get("levels").Get(ToText(level)).Get("prerequisites");
}

/// Whatever "use_points" says, the price is in resources and items.
void StartConstruction(Call& call, Household& household) {
    const ValueDictionary land = LandOf(call, household);
    const int landId = call.Int("land_id"), buildingId = call.Int("building_id"), level = call.Int("building_level");
    const Value stats = World::Row("buildings", buildingId).Get("stats").Get(ToText(level));
    // Only the next level is accepted: a room at level 2 can go to 3, but not to 2 or 4. Missing
    // stats mean that the building has no such level.
    if (land.Get("building_id") != Value(buildingId) || land.Get("building_level") != Value(level - 1) ||
        stats.IsNull())
        throw Refusal("This room cannot be upgraded to that level.");
    if (Timer::IsRunning(household, TimerType::Construction, landId))
        throw Refusal("This room is already being upgraded.");
    if (Timer::CountRunning(household, TimerType::Construction) > Attribute(household, "construction_slots"))
        throw Refusal("All your builders are busy.");
    RequireMet(household, PrerequisitesOf(stats, level));
    // Charging comes after the checks above, so a request that they refuse costs nothing.
    for (const Reward& cost : CostsOf(stats))
        Charge(household, cost);
    // The target level is kept in the timer, since `RaiseRoom` takes it from there and not from
    // the call that finishes the work.
    Timer::Start(household, TimerType::Construction,
                 {{"land_id", landId}, {"level_regen_unit_id", buildingId}, {"level", level}},
                 Hastened(household, stats.Get("build_time"), "construction_speed"));
}

/// A bedroom needs no builder. It appears, on the land with its own id, once its prerequisites are met.
void OpenBedrooms(const Household& household) {
    for (const auto& [id, building] : World::Table("buildings").AsDictionary()) {
        // A bedroom that is already there is skipped, so this can run after every construction
        // without resetting a room.
        if (building.Get("type") != Value(bedroomType) || household.Rows("user_lands").Contains(id) ||
            !AreMet(household, PrerequisitesOf(building.Get("stats").Get("1"), 1)))
            continue;
        household.Rows("user_lands")[id] = ValueDictionary{{"land_id", building.Get("id")},
                                                           {"state", builtState},
                                                           {"building_id", building.Get("id")},
                                                           {"building_level", 1},
                                                           {"row_version", 1}};
    }
}

void RaiseRoom(Call& call, const Household& household, const Timer& construction) {
    const ValueDictionary land = LandOf(call, household);
    const int level = construction.Level();
    land["building_level"] = level;
    const Value stats = World::Row("buildings", land.At("building_id").As<int>()).Get("stats").Get(ToText(level));
    // This is the requirement whose prerequisites were checked at the start. Granting it records
    // the new level for whatever depends on it.
    if (const auto requirementId = stats.Get("level_requirement_id").TryAs<int>())
        Grant(household, {RewardType::Requirement, *requirementId, level});
    // Must come last, because the level just raised or granted may be the one a bedroom was
    // waiting for.
    OpenBedrooms(household);
}

constexpr CompletionCalls completion{"game/city/complete_building_construction/",
                                     "game/city/speedup_building_construction/", ConstructionOf, RaiseRoom};

// This only shortens the timer. The room gets its new level through `completion`.
void SpeedUpWithTokens(Call& call, Household& household) {
    ConstructionOf(call, household).ShortenWithTokens(call);
}

// Both parts use the land's id as key. The entry under `constructions` is null when nothing is
// being built there.
void PollLand(Call& call, Household& household) {
    const std::string id = ToText(call.Int("land_id"));
    call.answer["user_lands"] = ValueDictionary{{id, LandOf(call, household)}};
    call.answer["constructions"] = ValueDictionary{{id, household.Rows("constructions").Get(id)}};
}

ValueDictionary HeroOf(const Call& call, const Household& household) {
    const Value& hero = household.Row("user_heroes", call.Int("hero_type"));
    // A hero whose row is missing, or has no `active` field, is refused like an inactive one.
    if (!hero.Get("active").AsOr(false))
        throw Refusal("That Razeze does not live with you.");
    return hero.AsDictionary();
}

/// Whoever had the room gets the newcomer's old one.
void AssignHero(Call& call, Household& household) {
    const ValueDictionary hero = HeroOf(call, household);
    const int postId = call.Int("post_id");
    // A land that the household does not have gives no building id, so it is refused along with
    // rooms of another type.
    const auto buildingId = household.Row("user_lands", postId).Get("building_id").TryAs<int>();
    if (!buildingId || World::Row("buildings", *buildingId).Get("type") != Value(bedroomType))
        throw Refusal("Your home has no such bedroom.");
    for (const auto& [type, other] : household.Rows("user_heroes")) {
        if (other.Get("post_id") != Value(postId))
            continue;
        // If a hero moves from room 12 to room 15, the one in 15 goes to 12. If the newcomer had
        // no room, the former occupant is left without one and must also stop defending.
        other.AsDictionary().Set("post_id", hero.Get("post_id"));
        if (other.Get("post_id").IsNull())
            other.AsDictionary().Set("defending", false);
    }
    // Set only after the loop, which still needs the newcomer's old room for the exchange.
    hero["post_id"] = postId;
    hero["defending"] = call.Bool("defending");
}

void UnassignHero(Call& call, Household& household) {
    const ValueDictionary hero = HeroOf(call, household);
    hero["post_id"] = nullptr;
    hero["defending"] = false;
}

} // namespace

void AddHome(Routes& routes) {
    AddGameCall(routes, "game/city/start_building_construction/", StartConstruction);
    completion.AddTo(routes);
    AddGameCall(routes, "game/city/speedup_building_construction_token/", SpeedUpWithTokens);
    AddGameCall(routes, "game/city/poll_land/", PollLand);
    AddGameCall(routes, "game/hero/assign_hero", AssignHero);
    AddGameCall(routes, "game/hero/unassign_hero", UnassignHero);
}

} // namespace LocalServer
