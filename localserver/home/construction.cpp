#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/timers/timer.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int builtState = 600;
constexpr int bedroomType = 10;

ValueDictionary LandOf(const Call& call, const Player& player) {
    const Value& land = player.Row("user_lands", call.Int("land_id"));
    if (land.IsNull())
        throw Refusal("Your home has no such room.");
    return land.AsDictionary();
}

Timer ConstructionOf(const Call& call, const Player& player) {
    return {player, TimerType::Construction, call.Int("land_id")};
}

Value PrerequisitesOf(const Value& stats, int level) {
    const auto requirementId = stats.Get("level_requirement_id").TryAs<int>();
    if (!requirementId)
        return nullptr;
    return World::Row("requirements", *requirementId).Get("levels").Get(ToText(level)).Get("prerequisites");
}

/// Whatever "use_points" says, the price is in resources and items.
void StartConstruction(Call& call, const Player& player) {
    const ValueDictionary land = LandOf(call, player);
    const int landId = call.Int("land_id"), buildingId = call.Int("building_id"), level = call.Int("building_level");
    const Value stats = World::Row("buildings", buildingId).Get("stats").Get(ToText(level));
    if (land.Get("building_id") != Value(buildingId) || land.Get("building_level") != Value(level - 1) ||
        stats.IsNull())
        throw Refusal("This room cannot be upgraded to that level.");
    if (Timer::IsRunning(player, TimerType::Construction, landId))
        throw Refusal("This room is already being upgraded.");
    if (Timer::CountRunning(player, TimerType::Construction) > Attribute(player, "construction_slots"))
        throw Refusal("All your builders are busy.");
    RequireMet(player, PrerequisitesOf(stats, level));
    for (const Reward& cost : CostsOf(stats))
        Charge(player, cost);
    Timer::Start(player, TimerType::Construction,
                 {{"land_id", landId}, {"level_regen_unit_id", buildingId}, {"level", level}},
                 Hastened(player, stats.Get("build_time"), "construction_speed"));
}

/// A bedroom needs no builder. It appears, on the land with its own id, once its prerequisites are met.
void OpenBedrooms(const Player& player) {
    for (const auto& [id, building] : World::Table("buildings").AsDictionary()) {
        if (building.Get("type") != Value(bedroomType) || player.Rows("user_lands").Contains(id) ||
            !AreMet(player, PrerequisitesOf(building.Get("stats").Get("1"), 1)))
            continue;
        player.Rows("user_lands")[id] = ValueDictionary{{"land_id", building.Get("id")},
                                                        {"state", builtState},
                                                        {"building_id", building.Get("id")},
                                                        {"building_level", 1},
                                                        {"row_version", 1}};
    }
}

void RaiseRoom(Call& call, const Player& player, const Timer& construction) {
    const ValueDictionary land = LandOf(call, player);
    const int level = construction.Level();
    land["building_level"] = level;
    const Value stats = World::Row("buildings", land.At("building_id").As<int>()).Get("stats").Get(ToText(level));
    if (const auto requirementId = stats.Get("level_requirement_id").TryAs<int>())
        Grant(player, {RewardType::Requirement, *requirementId, level});
    OpenBedrooms(player);
}

constexpr CompletionCalls completion{"game/city/complete_building_construction/",
                                     "game/city/speedup_building_construction/", ConstructionOf, RaiseRoom};

void SpeedUpWithTokens(Call& call, const Player& player) {
    ConstructionOf(call, player).ShortenWithTokens(call);
}

void PollLand(Call& call, const Player& player) {
    const std::string id = ToText(call.Int("land_id"));
    call.answer["user_lands"] = ValueDictionary{{id, LandOf(call, player)}};
    call.answer["constructions"] = ValueDictionary{{id, player.Rows("constructions").Get(id)}};
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "user_lands"});
    // The client looks for new constructions only when lands arrive.
    game.AddMember({.key = "constructions", .bringsAlong = "user_lands"});
    game.AddCall("game/city/start_building_construction/", StartConstruction);
    completion.AddTo(game);
    game.AddCall("game/city/speedup_building_construction_token/", SpeedUpWithTokens);
    game.AddCall("game/city/poll_land/", PollLand);
});

} // namespace
} // namespace LocalServer
