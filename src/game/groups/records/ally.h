#pragma once

#include "game/core/records/user.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct Hero;

/// What allies add to attacks in each biome, in basis points.
struct BiomeAttackMultipliers {
    int biome1AttackMultiplier = 0;
    int biome2AttackMultiplier = 0;
    int biome3AttackMultiplier = 0;
    int biome4AttackMultiplier = 0;
    int biome5AttackMultiplier = 0;
    int biome6AttackMultiplier = 0;
    int biome7AttackMultiplier = 0;
    int biome8AttackMultiplier = 0;

    /// 0 for a number outside 1 to 8.
    int InBiome(int biome) const;

    static void Describe(Fields<BiomeAttackMultipliers>& fields);
};

/// A hero that one player offers and another, its `owner`, may have hired.
struct Ally : BaseAlly<User>, BiomeAttackMultipliers {
    /// The hero's type.
    int allyId = 0;
    std::string groupTag;
    std::optional<int> groupId;

    static void Describe(Fields<Ally>& fields);
};

/// The player's hired allies taken together.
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

/// The dearest first; then by hero type, then by user.
struct AllyComparer {
    int operator()(const Ref<Ally>& a, const Ref<Ally>& b) const;
};

class AllyExtension {
public:
    /// The biome that each hero stat stands for.
    static const Dictionary<std::string, int> STAT_TO_ALLY_MULTIPLIER_MAP;

    static AllyKey GetKey(const Ally& ally) { return {ally.userId, ally.allyId}; }
    static bool IsHired(const Ally& ally) { return ally.owner != nullptr; }
    static bool IsHiredByMe(const Ally& ally);
    static bool IsOfferedByMe(const Ally& ally);
    /// The store's copy if it has one, so that a list from an older answer shows the latest state.
    static Ref<Ally> GetUpdatedAlly(const Ref<Ally>& ally);

    static int GetHeroType(const Ally& ally) { return ally.allyId; }
    /// Null when the catalogue has no such hero.
    static Ref<Hero> GetHero(int allyId);
    static Ref<Hero> GetHero(const Ally& ally) { return GetHero(ally.allyId); }
    static std::string GetName(const Ally& ally);
    /// The player who offers it.
    static Ref<User> ToUser(const Ally& ally);

    /// These throw `KeyNotFoundError` for a name that is no hero stat.
    static int GetMultiplierKey(std::string_view statName) { return STAT_TO_ALLY_MULTIPLIER_MAP.At(statName); }
    static int GetMultiplier(const Ally& ally, std::string_view statName);
};

class AllyStatsInfoExtension {
public:
    static int GetMultiplier(const AllyStatsInfo& stats, std::string_view statName);
};

} // namespace Pellory
