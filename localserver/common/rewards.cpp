/*
 * Reads costs and rewards from table rows, and applies them to a player's saved amounts. `Charge`
 * and `Grant` both look up the rules for the reward's type, which lead to the amount to change.
 * For calls that use items, `UseItems` charges them and returns their row, from which
 * `TotalValueOf` computes the effect with the same "amount".
 */
#include "localserver/common/rewards.h"

#include "localserver/core/game.h"
#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/random.h"

namespace LocalServer {
namespace {

// Resource ids run from 1 to this number, as do the columns "cost_res1" to "cost_res4".
constexpr int resourceCount = 4;

} // namespace

std::vector<Reward> CostsOf(const Value& levelRow) {
    std::vector<Reward> costs;
    for (int resource = 1; resource <= resourceCount; ++resource) {
        // A missing or zero amount adds no cost.
        if (const auto amount = levelRow.Get(Format("cost_res{0}", resource)).AsOrDefault<int64_t>())
            costs.push_back({RewardType::Resource, resource, amount});
    }
    // The keys are item ids as texts: {"7": 20} costs 20 of item 7.
    for (const auto& [item, amount] : levelRow.Get("cost_counter_unit").AsOrDefault<DictionaryRef>())
        costs.push_back({RewardType::Item, std::stoi(item), amount.As<int64_t>()});
    return costs;
}

void Charge(const Player& player, const Reward& cost) {
    const RewardRules& rules = player.state.game.RulesOf(cost.type);
    const bool canPlayersPayWithIt = rules.ownedAmount != nullptr;
    if (!canPlayersPayWithIt)
        throw Error(Format("Nothing can cost rewards of type {0}", static_cast<int>(cost.type)));
    Value& savedAmount = rules.ownedAmount(player, cost.id);
    const auto amount = savedAmount.AsOrDefault<int64_t>();
    // Checked before the write, so a refused cost leaves this amount as it was.
    if (amount < cost.amount)
        throw Refusal(Format("You don't have enough {0}.", rules.nameOf(cost.id)));
    savedAmount = amount - cost.amount;
}

void Charge(const Player& player, const std::vector<Reward>& costs) {
    // Costs for the same thing add up, since each charge sees what the last one left: with 5
    // owned, costs of 3 and 3 are refused at the second.
    for (const Reward& cost : costs)
        Charge(player, cost);
}

void Grant(const Player& player, const Reward& reward) {
    const RewardRules& rules = player.state.game.RulesOf(reward.type);
    // A type without its own `grant` must have an `ownedAmount`, which is called below.
    if (rules.grant)
        return rules.grant(player, reward);
    Value& savedAmount = rules.ownedAmount(player, reward.id);
    savedAmount = savedAmount.AsOrDefault<int64_t>() + reward.amount;
}

ListRef GrantAll(const Player& player, const Value& rewards) {
    const ListRef granted = rewards.AsOrDefault<ListRef>();
    for (const Value& reward : granted)
        Grant(player, Reward::Read(reward));
    return granted;
}

std::vector<Reward> DrawRewards(const Value& descriptions) {
    std::vector<Reward> rewards;
    for (const Value& entry : descriptions.AsList()) {
        const int least = entry.Get("min_count").As<int>(), most = entry.Get("max_count").As<int>();
        // The + 1 lets `most` itself be drawn: counts from 2 to 4 give `Range(2, 5)`.
        const int amount = Random::Shared().Range(least, most + 1);
        rewards.push_back({entry.Get("reward_type").As<RewardType>(), entry.Get("reward_asset_id").As<int>(), amount});
    }
    return rewards;
}

int AmountOf(const Call& call) {
    // A negative amount would pass the check in `Charge` and add items instead of taking them.
    if (call.Int("amount") < 1)
        throw Refusal("Choose an amount of at least 1.");
    return call.Int("amount");
}

Value UseItems(const Call& call, const Player& player, std::string_view parameter, ItemType expectedType) {
    const Value item = World::RequireRow("items", call.Int(parameter));
    // Comes before the charge, so an item of the wrong type isn't used up.
    if (item.Get("type") != Value(expectedType))
        throw Refusal("You can't use this item here. Choose another item.");
    Charge(player, {RewardType::Item, call.Int(parameter), AmountOf(call)});
    return item;
}

int64_t TotalValueOf(const Call& call, const Value& item) {
    // The value is read as 64 bits, so the product isn't limited to the range of an int.
    return item.Get("value").As<int64_t>() * AmountOf(call);
}

} // namespace LocalServer
