#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"
#include "localserver/realm/shields.h"

#include <algorithm>

// This file has the call for items that change the player's home immediately: shields and teleports.

namespace LocalServer {
namespace {

/// The type of teleport with which the player chooses the new plot. No other type is supported.
constexpr int toChosenPlot = 1;

void UseShield(const Call& call, const Player& player, const Value& item) {
    const DictionaryRef home = HomeOf(player);
    call.Expect("target_x", home.At("x"));
    call.Expect("target_y", home.At("y"));
    RaiseShield(call, player, item);
}

void UseTeleport(const Call& call, const Player& player, const Value& item) {
    const Tile plot{call.Int("target_x"), call.Int("target_y")};
    const int worldId = WorldIdOf(player);
    if (std::ranges::count(FreePlots(player.state, worldId), plot) == 0)
        throw Refusal("Your home can't move here. Choose an empty plot.");
    Charge(player, {RewardType::Item, item.Get("id").As<int>(), 1});
    MoveHome(player, worldId, plot);
}

void ApplySpell(Call& call, const Player& player) {
    const Value& item = World::RequireRow("items", call.Int("spell_id"));
    if (item.Get("type") == Value(ItemType::Shield))
        UseShield(call, player, item);
    else if (item.Get("type") == Value(ItemType::Teleport) && item.Get("teleport_target_type") == Value(toChosenPlot))
        UseTeleport(call, player, item);
    else
        throw Refusal("You can't use this item in the city.");
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) { game.AddCall("game/world/apply_instant_spell", ApplySpell); });

} // namespace
} // namespace LocalServer
