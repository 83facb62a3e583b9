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

/// Questions about hero types and about the player's heroes. What is missing gives null, false or 0, and no error.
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
        /// The rarest, and of those the weakest; or null.
        Ref<UserHero> hero;
        int count = 0;
    };

    using HeroComparison = std::function<int(const UserHero&, const UserHero&)>;

    static Ref<Hero> GetHeroTechTree(int heroType);
    static Ref<HeroTier> GetHeroTier(int heroType, int heroTier);
    static Ref<HeroRank> GetHeroRank(int heroType, int heroRank);
    static int GetHeroBiome(int heroType);
    static std::optional<int> GetShardsRequiredForRank(int heroType, int heroRank);
    /// The total at which the next rank is reached.
    static std::optional<int> GetMaxShardsForRank(int heroType, int heroRank);
    /// Empty once the shards reach every rank.
    static HeroRankRange GetRankRangeForShards(int heroType, int shards);
    /// The catalogue order. Types that it lacks come first.
    static int CompareHeroType(int heroType, int otherHeroType);

    /// Now, by the server's clock.
    static bool IsHeroTypeActive(int heroType);
    /// Active, and with a first tier and rank.
    static bool IsHeroTypeValid(int heroType);

    static bool IsHeroPosted(int heroType);
    static bool CanHireHeroType(int heroType);
    /// Has health and a post, and is not healing.
    static bool IsHeroAvailable(const Ref<UserHero>& hero);
    static bool IsHeroSendableFromHome(const Ref<UserHero>& hero);
    static bool IsHeroAvailableAndOutInRealm(const Ref<UserHero>& hero);

    static int GetTotalHeroHealingSlotsUsed();
    static int GetMaxHeroHealingSlots();
    static bool HasFreeHealingSlot() { return GetTotalHeroHealingSlotsUsed() < GetMaxHeroHealingSlots(); }
    /// Among the posted heroes at home and at low health.
    static HeroNeedingHealing GetUserHeroNeedingHealing();

    /// Over the posted heroes, or else the hired ones, or else all that are held.
    static Looper<Ref<UserHero>> GetHeroLooper(std::optional<int> startingHeroType, bool hired, bool posted,
                                               const HeroComparison& comparison = {});
    /// The lowest that can be raised.
    static std::optional<int> GetTierCapableHeroType();
    static std::optional<int> GetRankCapableHeroType();
    /// The first that can be hired.
    static std::optional<int> GetHatchCapableHeroType();
    static std::optional<int> GetRelicAvailableHeroType() { return std::nullopt; }
    /// -1 when none has any.
    static int GetPostedHeroTypeWithMostInfluence();

    /// For those who defend the home at the time of the call.
    static AttributeSourceFilter GetDefendingHeroSourceFilterFn();
    /// The plain sum of what a hero in that state is granted, without its skills. Cached until the tables change.
    static AttributeValues DetermineHeroAttributes(int heroType, int heroTier, int heroRank, int heroLevel,
                                                   int relicsFilled, bool includeAbilities);
};

class HeroBadgeUtility {
public:
    /// Never while healing.
    static bool IsAtLowHealth(const UserHero& hero);
};

} // namespace Pellory
