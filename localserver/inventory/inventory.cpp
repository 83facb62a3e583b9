#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/home/production.h"

namespace LocalServer {
namespace {

void PurchaseItems(Call& call, const Player& player) {
    const int id = call.Int("item_id"), amount = AmountOf(call);
    const Value item = World::RequireRow("items", id);
    const auto price = item.Get("points_cost").AsOrDefault<int64_t>();
    // Items of the type `MiniGame` are free. Most of them aren't real items, but count how often the player has
    // finished or won a mini game.
    const bool mayBeFree = item.Get("type") == Value(ItemType::MiniGame);
    if (price < 1 && !mayBeFree)
        throw Refusal("This item isn't for sale.");
    const auto ownedCount = player.Row("user_items", id).Get("count").AsOrDefault<int64_t>();
    if (ownedCount + amount > item.Get("max_count").AsOr(INT64_MAX))
        throw Refusal("You can't have that many of this item.");
    Charge(player, {RewardType::Points, /*id=*/0, price * amount});
    Grant(player, {RewardType::Item, id, amount});
}

void UseResourceTokens(Call& call, const Player& player) {
    const Value token = UseItems(call, player, "resource_token_id", ItemType::Resource);
    Grant(player, {RewardType::Resource, token.Get("resource_type").As<int>(), TotalValueOf(call, token)});
}

void UseEnergyItems(Call& call, const Player& player) {
    const Value item = UseItems(call, player, "energy_item_id", ItemType::Energy);
    Grant(player, {RewardType::Energy, item.Get("energy_type").As<int>(), TotalValueOf(call, item)});
}

/// Gives the player the amount of a resource that their home has produced. It is no error if there is nothing to
/// collect, since the player may tap twice before the first answer arrives.
void CollectProduce(Call& call, const Player& player) {
    const int type = call.Int("resource_type");
    if (player.Row("resources", type).IsNull())
        Call::RefuseParameter("resource_type");
    const ListRef collected = ListAt(call.answer, "collected_rewards");
    if (const Reward produce{RewardType::Resource, type, TakeProduce(player, type)}; produce.amount > 0) {
        Grant(player, produce);
        collected.Add(produce.Write());
    }
}

const Feature feature([](Game& game) {
    game.AddCall("game/item/purchase_items_with_points/", PurchaseItems);
    game.AddCall("game/resource/use_resource_tokens/", UseResourceTokens);
    game.AddCall("game/resource/use_energy_items/", UseEnergyItems);
    game.AddCall("game/resource/collect_produced_resources/", CollectProduce);
});

} // namespace
} // namespace LocalServer
