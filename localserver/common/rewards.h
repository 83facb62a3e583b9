#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"

namespace LocalServer {

/// Returns what a room's level, a research's level or a hero's tier costs. `levelRow` is the row of this level or
/// tier in the tables. The items in a tier's "tier_costs" aren't included.
std::vector<Reward> CostsOf(const Value& levelRow);

/// Takes the cost from the player. Refuses the call if the player doesn't have enough.
void Charge(const Player& player, const Reward& cost);
void Charge(const Player& player, const std::vector<Reward>& costs);
void Grant(const Player& player, const Reward& reward);
/// Grants everything in a record's "rewards", and returns this list for the answer.
ListRef GrantAll(const Player& player, const Value& rewards);

/// Returns one reward for each entry of a record's "reward_descriptions". Their amounts are random.
std::vector<Reward> DrawRewards(const Value& descriptions);

/// Returns the call's parameter "amount". Refuses the call if it is less than 1.
int AmountOf(const Call& call);

enum class ItemType {
    Experience = 101,
    Energy = 102,
    Speedup = 103,
    Resource = 104,
    Shield = 106,
    Teleport = 107,
    Transfer = 108,
    MiniGame = 20000
};

/// Takes items from the player, and returns the item's row in the table "items". The call's parameter `parameter` has
/// the item's id, and "amount" says how many. Refuses the call if the item isn't of this type, or if the player has too
/// few.
Value UseItems(const Call& call, const Player& player, std::string_view parameter, ItemType type);
/// Returns the total value of the items that the call uses. Depending on the item, this is a number of seconds, or an
/// amount of energy or of a resource.
int64_t TotalValueOf(const Call& call, const Value& item);

} // namespace LocalServer
