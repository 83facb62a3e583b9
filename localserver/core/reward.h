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
    /// A chest for everybody in the player's crew. `CrewmatesClanChest` is the same, but the player gets none.
    SharedClanChest = 13,
    Energy = 14,
    HeroUnlock = 15,
    CrewmatesClanChest = 16,
    Hero = 17,
    Video = 300,
};

/// An amount of something that a player receives or pays. For a requirement, the amount is its level.
struct Reward {
    RewardType type;
    int id;
    int64_t amount;

    static Reward Read(const Value& record);
    ValueDictionary Write() const;

    bool operator==(const Reward&) const = default;
};

/// How rewards of one type are granted and charged; see `Game::AddReward`.
struct RewardRules {
    /// Returns the saved amount that the player owns, to be changed. Without this, the reward cannot be charged.
    std::function<Value&(const Player&, int id)> holding;
    /// Grants the reward. Only needed where it takes more than adding to the amount that the player owns.
    std::function<void(const Player&, const Reward&)> grant;
    /// Returns the name for the refusal "You don't have enough ...".
    std::function<std::string(int id)> nameOf;
};

} // namespace LocalServer
