#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// The player's record of one hero type. There can be a record before the player owns the hero.
struct UserHero : Object {
    /// Whether the player owns the hero.
    bool active = false;
    /// Whether the player can get the hero as soon as they have enough shards.
    bool unlocked = false;
    int heroType = 0;
    int heroTier = 0;
    int heroRank = 0;
    int level = 0;
    int64_t experience = 0;
    int64_t levelExperienceStart = 0;
    /// The total experience at which the current level ends. Not set at the level cap.
    std::optional<int64_t> levelExperienceEnd;
    int shards = 0;
    int rankShardsStart = 0;
    /// The total number of shards at which the hero can reach the next rank. If this is not set, the value from the
    /// tables applies.
    std::optional<int> rankShardsEnd;
    /// A bit for each filled relic slot. Slot 1 is the lowest bit.
    int relicsFilled = 0;
    /// The type and id of the march that the hero is in. Neither is set while the hero is at home.
    std::optional<int> locationType;
    std::optional<int64_t> locationId;
    bool defending = false;
    /// The id of the land where the hero has a room. Not set for a hero without a room.
    std::optional<int> postId;
    int health = 0;
    int stamina = 0;
    uint64_t rowVersion = 0;

    /// Copies every field except `unlocked`.
    static Ref<UserHero> DeepCopy(const UserHero& other);

    static void Describe(Fields<UserHero>& fields);
};

/// A summary of another player's hero. `UserHeroExtension::GetUserHeroShallow` creates the same summary of one of the
/// player's own heroes.
struct UserHeroShallow : Object {
    int heroType = 0;
    int health = 0;
    int stamina = 0;
    int level = 0;
    int heroTier = 0;
    int heroRank = 0;
    std::string displayedAsset;
    Dictionary<std::string, int> statsMap;

    static void Describe(Fields<UserHeroShallow>& fields);
};

} // namespace Pellory
