#pragma once

#include "game/core/records/user.h"
#include "game/inventory/records/resource.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct Hero;

/// The bonuses that allies give to the stats of heroes, in basis points (hundredths of a percent). In spite of their
/// names, the first five members contain the bonus to one stat each. `AllyExtension::STAT_TO_ALLY_MULTIPLIER_MAP` lists
/// these stats.
struct BiomeAttackMultipliers {
    int biome1AttackMultiplier = 0;
    int biome2AttackMultiplier = 0;
    int biome3AttackMultiplier = 0;
    int biome4AttackMultiplier = 0;
    int biome5AttackMultiplier = 0;
    int biome6AttackMultiplier = 0;
    int biome7AttackMultiplier = 0;
    int biome8AttackMultiplier = 0;

    /// Returns the multiplier for this biome, or 0 if `biome` is not a number from 1 to 8.
    int AttackMultiplierIn(int biome) const;

    static void Describe(Fields<BiomeAttackMultipliers>& fields);
};

/// A hero whom a player offers for hire. `userId` is the id of this player. `owner` is the player who has hired the
/// hero, or null.
struct Ally : BaseAlly<User>, BiomeAttackMultipliers {
    /// The hero's type.
    int allyId = 0;
    std::string groupTag;
    std::optional<int> groupId;

    static void Describe(Fields<Ally>& fields);
};

/// The total bonuses of all allies that the player has hired.
struct AllyStatsInfo : BaseAllyStatsInfo, BiomeAttackMultipliers {
    float resourceBonus = 0;

    static void Describe(Fields<AllyStatsInfo>& fields);
};

struct AllyKey {
    int userId = 0;
    int allyId = 0;

    bool operator==(const AllyKey&) const = default;
    int32_t GetHashCode() const { return CombineHashes(userId, allyId); }
    std::string ToString() const;
};

/// Compares by cost, then by hero type, then by user id. The highest cost comes first.
struct AllyComparer {
    int operator()(const Ref<Ally>& a, const Ref<Ally>& b) const;
};

class AllyExtension {
public:
    /// The members of `BiomeAttackMultipliers` have numbers in their names. Maps the name of each hero stat to the
    /// number of the member that contains its bonus. For example, "fitness" has the number 1, because its bonus is in
    /// `biome1AttackMultiplier`.
    static const Dictionary<std::string, int> STAT_TO_ALLY_MULTIPLIER_MAP;

    /// The resource with which players pay for allies.
    static constexpr ResourceType costResource = ResourceType::RES2;

    static AllyKey GetKey(const Ally& ally) { return {ally.userId, ally.allyId}; }
    static bool IsHired(const Ally& ally) { return ally.owner != nullptr; }
    static bool IsHiredByMe(const Ally& ally);
    static bool IsOfferedByMe(const Ally& ally);
    /// Returns the store's record of this ally, which may be newer than `ally`. Returns `ally` itself if the store has
    /// none.
    static Ref<Ally> GetUpdatedAlly(const Ref<Ally>& ally);

    static int GetHeroType(const Ally& ally) { return ally.allyId; }
    /// Returns the definition of a hero, or null if the tables lack it.
    static Ref<Hero> GetHero(int allyId);
    static Ref<Hero> GetHero(const Ally& ally) { return GetHero(ally.allyId); }
    static std::string GetName(const Ally& ally);
    /// Returns the player who offers the ally.
    static Ref<User> ToUser(const Ally& ally);

    /// This and the next function throw `KeyNotFoundError` if `statName` is not the name of a hero stat.
    static int GetMultiplierKey(std::string_view statName) { return STAT_TO_ALLY_MULTIPLIER_MAP.At(statName); }
    static int GetMultiplier(const Ally& ally, std::string_view statName);
};

class AllyStatsInfoExtension {
public:
    static int GetMultiplier(const AllyStatsInfo& stats, std::string_view statName);
};

} // namespace Pellory
