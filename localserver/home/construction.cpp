#include "localserver/common/attributes.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/home/rooms.h"
#include "localserver/timers/timer.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

ValueDictionary LandOf(const Call& call, const Player& player) {
    return player.RequireRow("user_lands", call.Int("land_id"), "Your home doesn't have this room yet.");
}

Timer ConstructionOf(const Call& call, const Player& player) {
    return {player, TimerType::Construction, call.Int("land_id")};
}

/// Begins to upgrade a room. The price is always in resources and items, so the parameter "use_points" is ignored.
void StartConstruction(Call& call, const Player& player) {
    const ValueDictionary land = LandOf(call, player);
    const int landId = call.Int("land_id"), buildingId = call.Int("building_id"), level = call.Int("building_level");
    const Value stats = World::RequireRow("buildings", buildingId).Get("stats").Get(ToText(level));
    if (land.Get("building_id") != Value(buildingId) || land.Get("building_level") != Value(level - 1) ||
        stats.IsNull())
        throw Refusal("The level of this room has changed. Open the room again, and then upgrade it.");
    if (Timer::IsRunning(player, TimerType::Construction, landId))
        throw Refusal("This room is already being upgraded.");
    if (Timer::CountRunning(player, TimerType::Construction) > Attribute(player, "construction_slots"))
        throw Refusal("All your builders are busy. Wait until one of them has finished.");
    RequireMet(player, PrerequisitesOfRoom(stats, level));
    Charge(player, CostsOf(stats));
    Timer::Start(player, TimerType::Construction,
                 {{"land_id", landId}, {"level_regen_unit_id", buildingId}, {"level", level}},
                 Hastened(player, stats.Get("build_time"), "construction_speed"));
}

void FinishConstruction(Call&, const Player& player, const Timer& construction) {
    // Doesn't lower the level if something else has raised it since the construction began.
    const Value& level = player.Row("user_lands", construction.Scope()).Get("building_level");
    SetRoomLevel(player, construction.Scope(), std::max<int>(level.AsOr<int>(), construction.Level()));
}

constexpr CompletionCalls completion{TimerType::Construction, "game/city/complete_building_construction/",
                                     "game/city/speedup_building_construction/", ConstructionOf, FinishConstruction};

void SpeedUpWithTokens(Call& call, const Player& player) {
    ConstructionOf(call, player).ShortenWithTokens(call);
}

void SpeedUpWithVideo(Call& call, const Player& player) {
    ConstructionOf(call, player).ShortenWithVideo(call);
}

void PollLand(Call& call, const Player& player) {
    const std::string id = ToText(call.Int("land_id"));
    call.answer["user_lands"] = ValueDictionary{{id, LandOf(call, player)}};
    call.answer["constructions"] = ValueDictionary{{id, player.Rows("constructions").Get(id)}};
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "constructions", .bringsAlong = "user_lands"});
    game.AddCall("game/city/start_building_construction/", StartConstruction);
    completion.AddTo(game);
    game.AddCall("game/city/speedup_building_construction_token/", SpeedUpWithTokens);
    game.AddCall("game/city/speedup_building_construction_rewarded_video/", SpeedUpWithVideo);
    game.AddCall("game/city/poll_land/", PollLand);
});

} // namespace
} // namespace LocalServer
