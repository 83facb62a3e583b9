#pragma once

#include "game/research/records/attribute_source.h"

namespace Nuvo {
template <class T>
class Looper;
}

namespace Pellory {

struct Hero;
struct HeroRank;
struct HeroTier;
struct UserHero;

/// Queries about hero types and the player's heroes. If a record is missing, they return null, false or 0 without
/// logging an error.
class HeroService {
public:
    /// The two ranks between which a shard total lies.
    struct HeroRankRange {
        int upperId = 0;
        Ref<HeroRank> upperRank;
        int lowerId = 0;
        Ref<HeroRank> lowerRank;

        static HeroRankRange Empty() { return {}; }
        bool operator==(const HeroRankRange&) const = default;
    };

    struct HeroNeedingHealing {
        /// The rarest hero who needs healing. If several are equally rare, this is the one with the lowest health. Null
        /// if no hero needs healing.
        Ref<UserHero> hero;
        int count = 0;
    };

    using HeroComparison = std::function<int(const UserHero&, const UserHero&)>;

    static Ref<Hero> GetHeroTechTree(int heroType);
    static Ref<HeroTier> GetHeroTier(int heroType, int heroTier);
    static Ref<HeroRank> GetHeroRank(int heroType, int heroRank);
    static int GetHeroBiome(int heroType);
    static std::optional<int> GetShardsRequiredForRank(int heroType, int heroRank);
    /// The total number of shards at which the hero reaches the next rank.
    static std::optional<int> GetMaxShardsForRank(int heroType, int heroRank);
    /// Returns an empty range if the shards are enough for the highest rank.
    static HeroRankRange GetRankRangeForShards(int heroType, int shards);
    /// Compares like `HeroExtension::CompareTo`. Hero types that the tables lack come first.
    static int CompareHeroType(int heroType, int otherHeroType);

    /// Whether the hero type is in use, and the server's time is within its start and end dates.
    static bool IsHeroTypeActive(int heroType);
    /// Whether the hero type is active, and has a first tier and a first rank.
    static bool IsHeroTypeValid(int heroType);

    static bool IsHeroPosted(int heroType);
    static bool CanHireHeroType(int heroType);
    /// Whether the hero has health and a room, and is not healing.
    static bool IsHeroAvailable(const Ref<UserHero>& hero);
    static bool IsHeroSendableFromHome(const Ref<UserHero>& hero);
    static bool IsHeroAvailableAndOutInRealm(const Ref<UserHero>& hero);

    static int GetTotalHeroHealingSlotsUsed();
    static int GetMaxHeroHealingSlots();
    static bool HasFreeHealingSlot() { return GetTotalHeroHealingSlotsUsed() < GetMaxHeroHealingSlots(); }
    /// Considers only heroes who have a room, are at home and have low health.
    static HeroNeedingHealing GetUserHeroNeedingHealing();

    /// Goes through the heroes who have a room if `posted` is set, through the hired heroes if only `hired` is set, and
    /// otherwise through all heroes in the store.
    static Looper<Ref<UserHero>> GetHeroLooper(std::optional<int> startingHeroType, bool hired, bool posted,
                                               const HeroComparison& comparison = {});
    /// This and the next function consider the heroes who can gain a tier or a rank now. They return the one whose tier
    /// or rank is the lowest.
    static std::optional<int> GetTierCapableHeroType();
    static std::optional<int> GetRankCapableHeroType();
    /// The first hero type that can be hired now.
    static std::optional<int> GetHatchCapableHeroType();
    static std::optional<int> GetRelicAvailableHeroType() { return std::nullopt; }
    /// Considers only heroes who have a room. Returns -1 if none of them has any influence.
    static int GetPostedHeroTypeWithMostInfluence();

    /// Returns a filter that selects the attribute sources of the heroes who defend the home now. It doesn't change
    /// when other heroes defend the home later.
    static AttributeSourceFilter GetDefendingHeroSourceFilterFn();
    /// Adds up the attributes that a hero's tier and relics grant, and with `includeAbilities` also those of the rank.
    /// Skills are not included. The results are cached until the tables change.
    static AttributeValues DetermineHeroAttributes(int heroType, int heroTier, int heroRank, int heroLevel,
                                                   int relicsFilled, bool includeAbilities);
};

class HeroBadgeUtility {
public:
    /// Always false while the hero is healing.
    static bool IsAtLowHealth(const UserHero& hero);
};

} // namespace Pellory
