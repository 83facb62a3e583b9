/*
 * Lets players buy items, use them up and collect what their home has produced. Each call first
 * takes what is being spent or collected and then adds the gain. Energy differs from the other
 * gains: it grows with time and is stored as an amount with the time of its last update, so it has
 * to be brought up to date before anything is added.
 */
#include "localserver/features/features.h"
#include "localserver/game/production.h"
#include "localserver/game/rules.h"
#include "localserver/game/wallet.h"
#include "localserver/world.h"

namespace LocalServer {
namespace {

// The cap attribute is divided by this: 1200000 stands for a cap of 120.
constexpr float energyCapScale = 10000;

void PurchaseItems(Call& call, Household& household) {
    const int id = call.Int("item_id"), amount = AmountOf(call);
    const Value item = World::Row("items", id);
    const auto price = item.Get("points_cost").AsOr<int64_t>();
    // An item without a price reads as 0 and is refused here too.
    if (price < 1)
        throw Refusal("That item is not for sale.");
    const auto held = household.Row("user_items", id).Get("count").AsOr<int64_t>();
    // With 8 held and a maximum of 10, buying 2 passes and buying 3 is refused. An item without a
    // maximum has no limit.
    if (held + amount > item.Get("max_count").AsOr(INT64_MAX))
        throw Refusal("You cannot hold that many.");
    Charge(household, {RewardType::Points, 0, price * amount});
    Grant(household, {RewardType::Item, id, amount});
}

void UseResourceTokens(Call& call, Household& household) {
    const Value token = SpendItems(call, household, "resource_token_id", ItemType::Resource);
    Grant(household, {RewardType::Resource, token.Get("resource_type").As<int>(), WorthOf(call, token)});
}

/// Writes down what has grown since the last update. The interval that has begun keeps running.
void SettleEnergy(const Household& household, const ValueDictionary& energy) {
    const auto number = [&](const char* key) { return energy.At(key).As<int64_t>(); };
    const auto cap = static_cast<int64_t>(Attribute(household, "pve_energy_cap_addition") / energyCapScale);
    const int64_t intervals = (household.Now() - number("last_update_time")) / number("rate_interval");
    const int64_t grown = number("last_update_amount") + intervals * number("rate");
    // The cap limits growth only. An amount that items have already lifted above it is kept, not
    // cut down.
    energy["last_update_amount"] = std::max(number("last_update_amount"), std::min(grown, cap));
    // Moves on by whole intervals and not to the present. With an interval of 300 and 700 gone by,
    // 2 intervals are credited and the time advances by 600, so the remaining 100 count towards
    // the next one.
    energy["last_update_time"] = number("last_update_time") + intervals * number("rate_interval");
}

void UseEnergyItems(Call& call, Household& household) {
    const Value item = SpendItems(call, household, "energy_item_id", ItemType::Energy);
    const ValueDictionary energy = household.Row("user_energy", item.Get("energy_type").As<int>()).AsDictionary();
    // Must come before the addition. With a cap of 120, 100 stored, 10 grown and an item worth 50,
    // the result is 160; adding first would lose the 10, as 150 is already over the cap.
    SettleEnergy(household, energy);
    energy["last_update_amount"] = energy.At("last_update_amount").As<int64_t>() + WorthOf(call, item);
}

/// Finding nothing is no error, since a second tap may follow the first before its answer.
void CollectProduce(Call& call, Household& household) {
    const int type = call.Int("resource_type");
    if (household.Row("resources", type).IsNull())
        throw Refusal("There is no such resource.");
    // Created before anything is taken, so the answer has an empty list when there was nothing to
    // collect.
    const ValueList collected = ListAt(call.answer, "collected_rewards");
    if (const Reward produce{RewardType::Resource, type, TakeProduce(household, type)}; produce.amount > 0) {
        Grant(household, produce);
        collected.Add(produce.Write());
    }
}

} // namespace

void AddInventory(Routes& routes) {
    AddGameCall(routes, "game/item/purchase_items_with_points/", PurchaseItems);
    AddGameCall(routes, "game/resource/use_resource_tokens/", UseResourceTokens);
    AddGameCall(routes, "game/resource/use_energy_items/", UseEnergyItems);
    AddGameCall(routes, "game/resource/collect_produced_resources/", CollectProduce);
}

} // namespace LocalServer
