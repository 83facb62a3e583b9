/*
 * Lists the worlds with their population and entry limits, and moves a player's home to one of
 * them in exchange for an item. A move first passes a chain of checks on the item, the target
 * world, the player's marches and crew role, the limits, the waiting time and the free plots. Only
 * then does it charge the item, note the time, and clear what ties the player to the old world.
 * The noted time serves later calls twice: to recognize a repeated call and to enforce the waiting
 * time.
 */
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "localserver/realm/marches.h"

#include <algorithm>

// This file has the calls with which players move to another world. A player who moves leaves their crew and loses
// their pins on the map.

namespace LocalServer {
namespace {

constexpr int livingRoomId = 1;
constexpr const char* lastTransferKey = "last_shard_transfer";
constexpr const char* maxPowerKey = "maximum_transfer_power";
constexpr const char* maxLevelKey = "maximum_transfer_townhall_level";

// Goes through the sites of all worlds on each call, so `GetWorlds` repeats this scan for every
// world that it lists.
int64_t CountHomes(State& state, const Value& worldId) {
    return std::ranges::count_if(AllObjects(state, sitesKind), [&](const DictionaryRef& site) {
        return site.At("object_type") == Value(SiteType::Home) && site.At("world_id") == worldId;
    });
}

void GetWorlds(Call& call) {
    const ListRef worldRecords = ListAt(call.answer, "shards");
    for (const DictionaryRef& world : AllWorlds()) {
        const DictionaryRef record{{"id", world.At("world_id")},
                                   {"spawned_user_count", CountHomes(call.state, world.At("world_id"))}};
        for (const char* key : {"name", "subname", maxPowerKey, maxLevelKey})
            record[key] = world.Get(key);
        worldRecords.Add(record);
    }
}

DictionaryRef RequireWorldInCall(const Call& call) {
    const Value worldId(call.Int("target_shard_id"));
    for (const DictionaryRef& world : AllWorlds()) {
        if (world.At("world_id") == worldId)
            return world;
    }
    throw Refusal("This city doesn't exist any more. Choose another city.");
}

void RequireMayLeave(const Player& player) {
    if (!MarchesOf(player).empty())
        throw Refusal("Call all your Razezes home before you move.");
    // The role is looked up only for players who have a crew.
    if (CrewIdOf(player) && RoleOf(player) == CrewRole::Leader)
        throw Refusal(
            "You're the leader of a Crew. Before you move, leave the Crew or make another member its leader.");
}

// Both limits are inclusive: with a maximum level of 10, level 10 may enter and 11 may not. A
// world without a limit accepts any value, and a player without a living room row counts as level
// 0.
void RequireMayEnter(const Player& player, const DictionaryRef& world) {
    const int64_t power = StatusOf(player);
    const auto level = player.Row("user_lands", livingRoomId).Get("building_level").AsOr<int64_t>(0);
    if (power > world.Get(maxPowerKey).AsOr(INT64_MAX) || level > world.Get(maxLevelKey).AsOr(INT64_MAX))
        throw Refusal("Your Status or your Living Room level is too high for this city. Choose another city.");
}

void Transfer(Call& call, const Player& player) {
    const Value& item = World::RequireRow("items", call.Int("counter_unit_id"));
    if (item.Get("type") != Value(ItemType::Transfer))
        throw Refusal("You can't move to another city with this item. Use a One-way Ticket.");
    RequireUnfolded(player, "REALM_TRANSFER");
    const DictionaryRef world = RequireWorldInCall(call);
    const int worldId = world.At("world_id").As<int>();
    // This is a reference, so the assignment after the charge updates the player's record.
    Value& lastTransfer = player.User()[lastTransferKey];
    if (worldId == WorldIdOf(player)) {
        // Accepts the call of a player who has already moved: the client has lost the answer, and repeats the call.
        if (!lastTransfer.IsNull())
            return;
        throw Refusal("You already live in this city.");
    }
    RequireMayLeave(player);
    RequireMayEnter(player, world);
    // The waiting time comes from the item used now, not from the one used for the last move.
    // After a move at 1000 with a period of 600, calls are refused up to 1599 and pass from 1600.
    // A first move has no wait.
    if (!lastTransfer.IsNull() && player.Now() < lastTransfer.As<int64_t>() + item.Get("cooldown_period").As<int64_t>())
        throw Refusal("You moved a short while ago, so you can't move again yet. Try again later.");
    const std::vector<Tile> plots = FreePlots(call.state, worldId);
    if (plots.empty())
        throw Refusal("This city is full. Choose another city.");
    Charge(player, {RewardType::Item, item.Get("id").As<int>(), item.Get("required_count").AsOr(1)});
    // Follows the charge, so that an exception there doesn't start a new waiting time.
    lastTransfer = player.Now();

    LeaveCrew(player);
    for (const std::string& pinInOldCity : player.Rows("bookmarks").Keys())
        player.RemoveRow("bookmarks", pinInOldCity);
    // The player has no choice of plot. The check for a full city above ensures that there is a
    // first one.
    MoveHome(player, worldId, plots.front());
}

const Feature feature([](Game& game) {
    game.AddCall("game/shard/get_transferable_shards/", GetWorlds);
    game.AddCall("game/shard/transfer_user/", Transfer);
});

} // namespace
} // namespace LocalServer
