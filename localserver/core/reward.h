#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class RewardType {
    Points = 1,
    Resource = 2,
    Item = 3,
    Furniture = 4,
    Requirement = 6,
    HeroShards = 8,
    ClanChestExperience = 9,
    ClanChestKeys = 10,
    ClanChest = 12,
    /// These two go to all in the crew, but the last not to who gives it.
    SharedClanChest = 13,
    Energy = 14,
    HeroUnlock = 15,
    CrewmatesClanChest = 16,
    Hero = 17,
    Video = 300,
};

/// An amount of something, given or asked for. For a requirement the amount is its level.
struct Reward {
    RewardType type;
    int id;
    int64_t amount;

    static Reward Read(const Value& record);
    ValueDictionary Write() const;

    bool operator==(const Reward&) const = default;
};

/// How a type of reward is given and taken; see `Game::AddReward`.
struct RewardRules {
    /// Where the amount that the player has is written. Without it, the reward cannot be charged.
    std::function<Value&(const Player&, int id)> holding;
    /// For what is more than an amount.
    std::function<void(const Player&, const Reward&)> grant;
    /// For "You do not have enough ...".
    std::function<std::string(int id)> nameOf;
};

} // namespace LocalServer
