#pragma once

#include "localserver/core/call.h"
#include "localserver/core/reward.h"

namespace LocalServer {

/// What a level of a building or a research costs.
std::vector<Reward> CostsOf(const Value& level);

/// Refuses the call when the player is short of it.
void Charge(const Player& player, const Reward& cost);
void Charge(const Player& player, const std::vector<Reward>& costs);
void Grant(const Player& player, const Reward& reward);
/// A record's "rewards": grants them all, and returns them for the answer.
ValueList GrantAll(const Player& player, const Value& rewards);

/// Some of everything that a record's "reward_descriptions" promise.
std::vector<Reward> Draw(const Value& descriptions);

/// The call's "amount", which must be positive.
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

/// Takes the call's amount of the item that `parameter` names, and returns the item's row.
Value SpendItems(const Call& call, const Player& player, std::string_view parameter, ItemType type);
/// What the call's amount of that item is worth, in seconds, energy or a resource.
int64_t WorthOf(const Call& call, const Value& item);

} // namespace LocalServer
