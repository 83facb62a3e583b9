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

/// Queries about hero types and the player's heroes. They don't log an error if the tables lack a hero type.
class HeroService {
public:
    /// The two ranks between which a total number of shards lies.
    struct HeroRankRange {
        int upperId = 0;
        Ref<HeroRank> upperRank;
        int lowerId = 0;
        Ref<HeroRank> lowerRank;

        static HeroRankRange Empty() { return {}; }
        bool operator==(const HeroRankRange&) const = default;
    };

    struct HeroesNeedingHealing {
        /// The rarest hero who needs healing. If several are equally rare, this is the one with the lowest percentage
        /// of health. Null if no hero needs healing.
        Ref<UserHero> mostUrgent;
        int count = 0;
    };

    using HeroComparison = std::function<int(const UserHero&, const UserHero&)>;

    static Ref<Hero> GetHeroTechTree(int heroType);
    static Ref<HeroTier> GetHeroTier(int heroType, int heroTier);
    static Ref<HeroRank> GetHeroRank(int heroType, int heroRank);
    static int GetHeroBiome(int heroType);
    static std::optional<int> GetShardsRequiredForRank(int heroType, int heroRank);
    /// The total number of shards at which the hero reaches the rank after `heroRank`.
    static std::optional<int> GetMaxShardsForRank(int heroType, int heroRank);
    /// Returns the two ranks between which the number of shards lies. The range is empty if the shards are enough for
    /// the highest rank, or if the tables have no ranks for the hero.
    static HeroRankRange GetRankRangeForShards(int heroType, int shards);
    /// Compares like `HeroExtension::CompareTo`. Hero types that the tables lack come first.
    static int CompareHeroType(int heroType, int otherHeroType);

    /// Whether the hero type is available now. Its record must be marked as active in the tables, and the server's time
    /// must be between its start and end dates, if these are set.
    static bool IsHeroTypeActive(int heroType);
    /// Whether the hero type is active, and has a first tier and a first rank.
    static bool IsHeroTypeValid(int heroType);

    static bool IsHeroPosted(int heroType);
    static bool CanHireHeroType(int heroType);
    /// Whether the hero has a room, has any health left, and is not being healed.
    static bool IsHeroAvailable(const Ref<UserHero>& hero);
    static bool IsHeroSendableFromHome(const Ref<UserHero>& hero);
    static bool IsHeroAvailableAndOutInRealm(const Ref<UserHero>& hero);

    static int GetTotalHeroHealingSlotsUsed();
    static int GetMaxHeroHealingSlots();
    static bool HasFreeHealingSlot() { return GetTotalHeroHealingSlotsUsed() < GetMaxHeroHealingSlots(); }
    /// Returns how many heroes need healing, and the rarest of them. These are the heroes who have a room, are at home,
    /// have low health and are not being healed.
    static HeroesNeedingHealing GetUserHeroNeedingHealing();

    /// Returns a `Looper`, with which a view shows one hero after the other. It contains the heroes who have a room if
    /// `posted` is set, the player's own heroes if only `hired` is set, and otherwise all heroes in the store.
    static Looper<Ref<UserHero>> GetHeroLooper(std::optional<int> startingHeroType, bool hired, bool posted,
                                               const HeroComparison& comparison = {});
    /// Returns the type of the hero with the lowest tier among those who can gain a tier now. The next function does
    /// the same for ranks.
    static std::optional<int> GetTierCapableHeroType();
    static std::optional<int> GetRankCapableHeroType();
    /// Returns the type of a hero whom the player can get now, or null if there is none.
    static std::optional<int> GetHatchCapableHeroType();
    static std::optional<int> GetRelicAvailableHeroType() { return std::nullopt; }
    /// Returns the hero type with the most influence among the heroes who have a room. Returns -1 if none of them has
    /// any influence.
    static int GetPostedHeroTypeWithMostInfluence();

    /// Returns a filter for the attribute sources that count for the heroes who defend the home now. The filter doesn't
    /// change when other heroes defend the home later.
    static AttributeSourceFilter GetDefendingHeroSourceFilterFn();
    /// Adds up the attributes that a hero's tier and relics grant, and with `includeAbilities` also those of the rank.
    /// Skills are not included. The results are cached.
    static AttributeValues DetermineHeroAttributes(int heroType, int heroTier, int heroRank, int heroLevel,
                                                   int relicsFilled, bool includeAbilities);
};

class HeroBadgeUtility {
public:
    /// Whether the hero's health is so low that the game suggests healing. Always false while the hero is being healed.
    static bool IsAtLowHealth(const UserHero& hero);
};

} // namespace Pellory
