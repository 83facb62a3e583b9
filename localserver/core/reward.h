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
    /// A chest for the player and for each of their crewmates. `CrewmatesClanChest` is only for the crewmates.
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
    DictionaryRef Write() const;

    bool operator==(const Reward&) const = default;
};

/// How players receive rewards of one type, and how they pay with them; see `Game::AddReward`.
struct RewardRules {
    /// Returns a reference to the saved amount that the player owns. If this function isn't set, players can't pay with
    /// this type of reward.
    std::function<Value&(const Player&, int id)> ownedAmount;
    /// Grants the reward. Only needed if more happens than an increase of the amount that the player owns.
    std::function<void(const Player&, const Reward&)> grant;
    /// Returns the name by which players know the reward, for texts such as "You don't have enough ...".
    std::function<std::string(int id)> nameOf;
};

} // namespace LocalServer
