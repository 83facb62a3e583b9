#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/home/production.h"

namespace LocalServer {
namespace {

constexpr float energyCapScale = 10000;

void PurchaseItems(Call& call, const Player& player) {
    const int id = call.Int("item_id"), amount = AmountOf(call);
    const Value item = World::Row("items", id);
    const auto price = item.Get("points_cost").AsOr<int64_t>();
    if (price < 1)
        throw Refusal("That item is not for sale.");
    const auto held = player.Row("user_items", id).Get("count").AsOr<int64_t>();
    if (held + amount > item.Get("max_count").AsOr(INT64_MAX))
        throw Refusal("You cannot hold that many.");
    Charge(player, {RewardType::Points, 0, price * amount});
    Grant(player, {RewardType::Item, id, amount});
}

void UseResourceTokens(Call& call, const Player& player) {
    const Value token = SpendItems(call, player, "resource_token_id", ItemType::Resource);
    Grant(player, {RewardType::Resource, token.Get("resource_type").As<int>(), WorthOf(call, token)});
}

/// Writes down what has grown since the last update. The interval that has begun keeps running.
void SettleEnergy(const Player& player, const ValueDictionary& energy) {
    const auto number = [&](const char* key) { return energy.At(key).As<int64_t>(); };
    const auto cap = static_cast<int64_t>(Attribute(player, "pve_energy_cap_addition") / energyCapScale);
    const int64_t intervals = (player.Now() - number("last_update_time")) / number("rate_interval");
    const int64_t grown = number("last_update_amount") + intervals * number("rate");
    energy["last_update_amount"] = std::max(number("last_update_amount"), std::min(grown, cap));
    energy["last_update_time"] = number("last_update_time") + intervals * number("rate_interval");
}

void UseEnergyItems(Call& call, const Player& player) {
    const Value item = SpendItems(call, player, "energy_item_id", ItemType::Energy);
    const ValueDictionary energy = player.Row("user_energy", item.Get("energy_type").As<int>()).AsDictionary();
    SettleEnergy(player, energy);
    energy["last_update_amount"] = energy.At("last_update_amount").As<int64_t>() + WorthOf(call, item);
}

/// Finding nothing is no error, since a second tap may follow the first before its answer.
void CollectProduce(Call& call, const Player& player) {
    const int type = call.Int("resource_type");
    if (player.Row("resources", type).IsNull())
        throw Refusal("There is no such resource.");
    const ValueList collected = ListAt(call.answer, "collected_rewards");
    if (const Reward produce{RewardType::Resource, type, TakeProduce(player, type)}; produce.amount > 0) {
        Grant(player, produce);
        collected.Add(produce.Write());
    }
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "bank_account"});
    game.AddMember({.key = "user_items"});
    game.AddMember({.key = "user_energy"});
    game.OnNewPlayer([](const Player& player) {
        for (const auto& [type, energy] : player.Rows("user_energy"))
            energy.AsDictionary().Set("last_update_time", player.Now());
    });
    game.AddCall("game/item/purchase_items_with_points/", PurchaseItems);
    game.AddCall("game/resource/use_resource_tokens/", UseResourceTokens);
    game.AddCall("game/resource/use_energy_items/", UseEnergyItems);
    game.AddCall("game/resource/collect_produced_resources/", CollectProduce);
});

} // namespace
} // namespace LocalServer
