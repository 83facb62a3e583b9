#include "localserver/common/prerequisites.h"

#include "localserver/core/refusal.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr float percentBase = 10000;

float GrantOf(const Value& levels, const Value& level, std::string_view attribute) {
    return levels.Get(level.ToString()).Get("attributes").Get(attribute).AsOr<float>();
}

int ValueOf(const Player& player, std::string_view group, int id) {
    if (group == "requirements")
        return LevelOf(player, id);
    if (group != "land_states")
        throw Error(Format("The local server does not know the prerequisite group {0}", group));
    const Value& land = player.Row("user_lands", id);
    return land.Get("state").AsOr<int>() + land.Get("building_level").AsOr<int>();
}

bool Holds(const Player& player, std::string_view group, const Value& rule) {
    const auto holds = [&](const Value& part) { return Holds(player, group, part); };
    if (const auto parts = rule.Get("all").TryAs<ValueList>())
        return std::ranges::all_of(*parts, holds);
    if (const auto parts = rule.Get("any").TryAs<ValueList>())
        return std::ranges::any_of(*parts, holds);
    const ValueList operands = rule.Get("ge").AsList();
    return ValueOf(player, group, std::stoi(operands[0].ToString())) >= operands[1].As<int>();
}

} // namespace

int LevelOf(const Player& player, int requirementId) {
    return player.Row("user_requirements", requirementId).Get("level").AsOr<int>();
}

float Attribute(const Player& player, std::string_view name) {
    float sum = 0;
    const Value buildings = World::Table("buildings");
    for (const auto& [id, land] : player.Rows("user_lands"))
        sum +=
            GrantOf(buildings.Get(land.Get("building_id").ToString()).Get("stats"), land.Get("building_level"), name);
    const Value requirements = World::Table("requirements");
    for (const auto& [id, held] : player.Rows("user_requirements")) {
        if (held.Get("expiry_date").AsOr(INT64_MAX) > player.Now())
            sum += GrantOf(requirements.Get(id).Get("levels"), held.Get("level"), name);
    }
    return sum;
}

int Hastened(const Player& player, const Value& seconds, std::string_view speedAttribute) {
    return static_cast<int>(seconds.AsOr<float>() / (Attribute(player, speedAttribute) / percentBase + 1));
}

bool AreMet(const Player& player, const Value& prerequisites) {
    for (const auto& [group, rule] : prerequisites.AsOr<ValueDictionary>()) {
        if (!Holds(player, group, rule))
            return false;
    }
    return true;
}

void RequireMet(const Player& player, const Value& prerequisites) {
    if (!AreMet(player, prerequisites))
        throw Refusal("You do not meet the requirements yet.");
}

void RequireUnfolded(const Player& player, std::string_view key) {
    for (const Value& step : World::Table("unfoldings").AsList()) {
        if (step.Get("key") == Value(key))
            RequireMet(player, step.Get("prerequisites"));
    }
}

} // namespace LocalServer
