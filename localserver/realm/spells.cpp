#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"
#include "localserver/realm/shields.h"

// The items that change something about a home at once.

namespace LocalServer {
namespace {

void ApplySpell(Call& call, const Player& player) {
    const Value& item = World::Row("items", call.Int("spell_id"));
    if (item.Get("type") != Value(ItemType::Shield))
        throw Refusal("That item cannot be used like this.");
    const ValueDictionary home = HomeOf(player);
    call.Expect("target_x", home.At("x"));
    call.Expect("target_y", home.At("y"));
    RaiseShield(call, player, item);
    call.answer["world_state"] = WorldStateOf(player);
}

const Feature feature([](Game& game) { game.AddCall("game/world/apply_instant_spell", ApplySpell); });

} // namespace
} // namespace LocalServer
