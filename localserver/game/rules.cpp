/*
 * Judges what a household can do by combining its saved rows with the world's tables. `Attribute`
 * adds up the grants of buildings and requirements, and `Hastened` turns such a sum into a shorter
 * duration. Prerequisites are trees that `Holds` walks recursively, and the functions that begin
 * with `Require` turn a failed check into a refusal.
 */
#include "localserver/game/rules.h"

#include "localserver/world.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr float percentBase = 10000;

float GrantOf(const Value& levels, const Value& level, std::string_view attribute) {
    return levels.Get(level.ToString()).Get("attributes").Get(attribute).AsOr<float>();
}

int ValueOf(const Household& household, std::string_view group, int id) {
    if (group == "requirements")
        return LevelOf(household, id);
    // An unknown group is an error and not just an unmet rule, so unsupported data shows up at
    // once.
    if (group != "land_states")
        throw Error(Format("The local server does not know the prerequisite group {0}", group));
    const Value& land = household.Row("user_lands", id);
    return land.Get("state").AsOr<int>() + land.Get("building_level").AsOr<int>();
}

// An empty "all" holds and an empty "any" doesn't. A "ge" rule lists an id and a minimum: [12, 3]
// holds once the value for 12 is at least 3.
bool Holds(const Household& household, std::string_view group, const Value& rule) {
    const auto holds = [&](const Value& part) { return Holds(household, group, part); };
    if (const auto parts = rule.Get("all").TryAs<ValueList>())
        return std::ranges::all_of(*parts, holds);
    if (const auto parts = rule.Get("any").TryAs<ValueList>())
        return std::ranges::any_of(*parts, holds);
    const ValueList operands = rule.Get("ge").AsList();
    return ValueOf(household, group, std::stoi(operands[0].ToString())) >= operands[1].As<int>();
}

} // namespace

int LevelOf(const Household& household, int requirementId) {
    return household.Row("user_requirements", requirementId).Get("level").AsOr<int>();
}

float Attribute(const Household& household, std::string_view name) {
    float sum = 0;
    const Value buildings = World::Table("buildings");
    for (const auto& [id, land] : household.Rows("user_lands"))
        sum +=
            GrantOf(buildings.Get(land.Get("building_id").ToString()).Get("stats"), land.Get("building_level"), name);
    const Value requirements = World::Table("requirements");
    for (const auto& [id, held] : household.Rows("user_requirements")) {
        // Without an expiry date, the grant is permanent. One that expires exactly now no longer
        // counts.
        if (held.Get("expiry_date").AsOr(INT64_MAX) > household.Now())
            sum += GrantOf(requirements.Get(id).Get("levels"), held.Get("level"), name);
    }
    return sum;
}

int Hastened(const Household& household, const Value& seconds, std::string_view speedAttribute) {
    // An attribute of 2500 means 25% more speed, so 100 seconds become 100 / 1.25 = 80. Fractions
    // of a second are dropped.
    return static_cast<int>(seconds.AsOr<float>() / (Attribute(household, speedAttribute) / percentBase + 1));
}

bool AreMet(const Household& household, const Value& prerequisites) {
    // Missing prerequisites count as met. Otherwise the rules of all groups must hold.
    for (const auto& [group, rule] : prerequisites.AsOr<ValueDictionary>()) {
        if (!Holds(household, group, rule))
            return false;
    }
    return true;
}

void RequireMet(const Household& household, const Value& prerequisites) {
    if (!AreMet(household, prerequisites))
        throw Refusal("You do not meet the requirements yet.");
}

void RequireUnfolded(const Household& household, std::string_view key) {
    // Every step with this key must be met, and a key without a step refuses nobody.
    for (const Value& step : World::Table("unfoldings").AsList()) {
        if (step.Get("key") == Value(key))
            RequireMet(household, step.Get("prerequisites"));
    }
}

} // namespace LocalServer
