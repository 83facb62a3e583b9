/*
 * Upgrades the rooms of a player's home over time. A request to start is checked, paid for and
 * turned into a timer that carries the land, the building and the level to reach. The calls that
 * shorten the upgrade look up this timer by the land's id, and `FinishConstruction` writes the new
 * level at the end.
 */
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

DictionaryRef RequireLand(const Call& call, const Player& player) {
    return player.RequireRow("user_lands", call.Int("land_id"), "Your home doesn't have this room yet.");
}

Timer RequireConstruction(const Call& call, const Player& player) {
    return {player, TimerType::Construction, call.Int("land_id")};
}

/// Begins to upgrade a room. The price is always in resources and items, so the parameter "use_points" is ignored.
void StartConstruction(Call& call, const Player& player) {
    const DictionaryRef land = RequireLand(call, player);
    const int landId = call.Int("land_id"), buildingId = call.Int("building_id"), level = call.Int("building_level");
    const Value nextLevelRow = World::RequireRow("buildings", buildingId).Get("stats").Get(ToText(level));
    // The client names the level it wants, which must be one above the current one: 4 for a room
    // at level 3. The row is null if the building's table has no such level.
    if (land.Get("building_id") != Value(buildingId) || land.Get("building_level") != Value(level - 1) ||
        nextLevelRow.IsNull())
        throw Refusal("The level of this room has changed. Open the room again, and then upgrade it.");
    // The land keeps its old level while the timer runs, so a repeated request passes the check
    // above and has to be stopped here.
    if (Timer::IsRunning(player, TimerType::Construction, landId))
        throw Refusal("This room is already being upgraded.");
    // The attribute counts the additional slots. Everybody has one more.
    if (Timer::CountRunning(player, TimerType::Construction) > Attribute(player, "construction_slots"))
        throw Refusal("All your builders are busy. Wait until one of them has finished.");
    RequireMet(player, PrerequisitesOfRoom(nextLevelRow, level));
    // Comes after the checks, so that a refused upgrade costs nothing, and before the timer
    // starts, so that a payment that throws leaves no upgrade running.
    Charge(player, CostsOf(nextLevelRow));
    // "level_regen_unit_id" is the clients' name for the id of the building that is upgraded.
    Timer::Start(player, TimerType::Construction,
                 {{"land_id", landId}, {"level_regen_unit_id", buildingId}, {"level", level}},
                 ShortenedDuration(player, nextLevelRow.Get("build_time"), "construction_speed"));
}

void FinishConstruction(Call&, const Player& player, const Timer& construction) {
    // Doesn't lower the level if something else has raised it since the construction began.
    const Value& level = player.Row("user_lands", construction.SubjectId()).Get("building_level");
    // If the room is at level 6 by now and the timer was for level 5, this sets 6 again.
    SetRoomLevel(player, construction.SubjectId(), std::max<int>(level.AsOrDefault<int>(), construction.Level()));
}

constexpr CompletionCalls completion{TimerType::Construction, "game/city/complete_building_construction/",
                                     "game/city/speedup_building_construction/", RequireConstruction,
                                     FinishConstruction};

void SpeedUpWithTokens(Call& call, const Player& player) {
    RequireConstruction(call, player).ShortenWithTokens(call);
}

void SpeedUpWithVideo(Call& call, const Player& player) {
    RequireConstruction(call, player).ShortenWithVideo(call);
}

void PollLand(Call& call, const Player& player) {
    const std::string id = ToText(call.Int("land_id"));
    // Both parts are dictionaries by id, like the player's own members, but hold just the entry of
    // this land.
    call.answer["user_lands"] = DictionaryRef{{id, RequireLand(call, player)}};
    call.answer["constructions"] = DictionaryRef{{id, player.Rows("constructions").Get(id)}};
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "constructions", .companionKey = "user_lands"});
    game.AddCall("game/city/start_building_construction/", StartConstruction);
    completion.AddTo(game);
    game.AddCall("game/city/speedup_building_construction_token/", SpeedUpWithTokens);
    game.AddCall("game/city/speedup_building_construction_rewarded_video/", SpeedUpWithVideo);
    game.AddCall("game/city/poll_land/", PollLand);
});

} // namespace
} // namespace LocalServer
