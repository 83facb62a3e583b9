#include "localserver/common/rewards.h"

#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int resourceCount = 4;

Value& HoldingOf(const Player& player, const Reward& reward) {
    if (reward.type == RewardType::Points)
        return player.Rows("bank_account")["points"];
    if (reward.type == RewardType::Resource)
        return DictionaryAt(player.Rows("resources"), ToText(reward.id))["amount"];
    if (reward.type != RewardType::Item)
        throw Error(Format("The local server cannot hold rewards of type {0}", static_cast<int>(reward.type)));
    const ValueDictionary holding = DictionaryAt(player.Rows("user_items"), ToText(reward.id));
    holding["counter_unit_id"] = reward.id;
    holding["last_modified"] = player.Now();
    return holding["count"];
}

std::string NameOf(const Reward& reward) {
    if (reward.type == RewardType::Points)
        return World::Table("strings").Get("generic").Get("name_points").ToString();
    return World::Row(reward.type == RewardType::Item ? "items" : "resource_infos", reward.id).Get("name").ToString();
}

void GrantRequirement(const Player& player, const Reward& reward) {
    const ValueDictionary held{{"requirement_id", reward.id}, {"level", reward.amount}, {"last_updated", player.Now()}};
    const Value level = World::Row("requirements", reward.id).Get("levels").Get(ToText(reward.amount));
    if (const auto lifetime = level.Get("expiry_duration_seconds").TryAs<int>())
        held["expiry_date"] = player.Now() + *lifetime;
    player.Rows("user_requirements").Set(ToText(reward.id), held);
}

} // namespace

Reward Reward::Read(const Value& record) {
    return {record.Get("reward_type").As<RewardType>(), record.Get("reward_id").As<int>(),
            record.Get("amount").As<int64_t>()};
}

ValueDictionary Reward::Write() const {
    return {{"reward_type", type}, {"reward_id", id}, {"amount", amount}};
}

std::vector<Reward> CostsOf(const Value& level) {
    std::vector<Reward> costs;
    for (int resource = 1; resource <= resourceCount; ++resource) {
        if (const auto amount = level.Get(Format("cost_res{0}", resource)).AsOr<int64_t>())
            costs.push_back({RewardType::Resource, resource, amount});
    }
    for (const auto& [item, amount] : level.Get("cost_counter_unit").AsOr<ValueDictionary>())
        costs.push_back({RewardType::Item, std::stoi(item), amount.As<int64_t>()});
    return costs;
}

void Charge(const Player& player, const Reward& cost) {
    Value& holding = HoldingOf(player, cost);
    if (holding.AsOr<int64_t>() < cost.amount)
        throw Refusal(Format("You do not have enough {0}.", NameOf(cost)));
    holding = holding.AsOr<int64_t>() - cost.amount;
}

void Grant(const Player& player, const Reward& reward) {
    if (reward.type == RewardType::Requirement)
        return GrantRequirement(player, reward);
    Value& holding = HoldingOf(player, reward);
    holding = holding.AsOr<int64_t>() + reward.amount;
}

int AmountOf(const Call& call) {
    if (call.Int("amount") < 1)
        throw Refusal("The amount must be at least 1.");
    return call.Int("amount");
}

Value SpendItems(const Call& call, const Player& player, std::string_view parameter, ItemType type) {
    const Value item = World::Row("items", call.Int(parameter));
    if (item.Get("type") != Value(type))
        throw Refusal("That item cannot be used like this.");
    Charge(player, {RewardType::Item, call.Int(parameter), AmountOf(call)});
    return item;
}

int64_t WorthOf(const Call& call, const Value& item) {
    return item.Get("value").As<int64_t>() * AmountOf(call);
}

} // namespace LocalServer
