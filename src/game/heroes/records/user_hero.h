#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

/// One hero type as the player holds it, hired or not.
struct UserHero : Object {
    /// Hired.
    bool active = false;
    /// May be hired once the shards suffice.
    bool unlocked = false;
    int heroType = 0;
    int heroTier = 0;
    int heroRank = 0;
    int level = 0;
    int64_t experience = 0;
    int64_t levelExperienceStart = 0;
    /// None at the level cap.
    std::optional<int64_t> levelExperienceEnd;
    int shards = 0;
    int rankShardsStart = 0;
    /// When none, the catalogue's figure applies.
    std::optional<int> rankShardsEnd;
    /// Slot 1 is the lowest bit.
    int relicsFilled = 0;
    /// With `locationId`, the realm object that carries the hero; neither at home.
    std::optional<int> locationType;
    std::optional<int64_t> locationId;
    bool defending = false;
    /// The land where the hero lives.
    std::optional<int> postId;
    int health = 0;
    int stamina = 0;
    uint64_t rowVersion = 0;

    /// Carries everything but `unlocked`.
    static Ref<UserHero> DeepCopy(const UserHero& other);

    static void Describe(Fields<UserHero>& fields);
};

/// A snapshot of another player's hero, or of one as it was in a battle.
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
