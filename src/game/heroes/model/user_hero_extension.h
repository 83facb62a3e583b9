#pragma once

#include "game/common/records/reward_type.h"
#include "game/heroes/records/hero_stats.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/research/records/attribute_source.h"
#include "runtime/enum_names.h"

#include <optional>

namespace Pellory {

enum class Intent : int32_t;
struct Hero;
struct HeroLevelCurve;
struct HeroLevelStat;
struct HeroRank;
struct HeroTier;
struct March;
struct ResourceNode;
struct Reward;
struct SkillLevel;
struct UserHero;

NAMED_ENUM(HeroProgressionType, HERO_RANK, HERO_TIER, HERO_LEVEL);

/// Values derived from the player's record of a hero.
class UserHeroExtension {
public:
    enum class Sort { DEFAULT, HERO_TYPE, HERO_TIER, HERO_LEVEL };
    using ProgressionType = HeroProgressionType;
    /// Heroes with a lower value are better candidates for a march.
    enum class MarchSelectionPriority { IDLING_AT_TARGET_SITE, IDLING, AT_HOME, CANNOT_SEND };

    static constexpr const char* DEFAULT_ROOMY_THUMBNAIL = "Core/Razeze/Default/Razeze_Thumbnail_Default";
    static constexpr const char* DEFAULT_ROOMY_FULL = "Core/Razeze/Default/Razeze_Full_Default";
    static constexpr const char* DEFAULT_ROOMY_SHARD = "Core/Razeze/Default/Razeze_Shard_Default";
    static constexpr const char* DEFAULT_RAZEZE_PIN = DEFAULT_ROOMY_THUMBNAIL;

    /// This function and those down to `GetAvatarAsset` return null or an empty value if the tables lack the record. A
    /// hero whom the player doesn't own can have tier 0 and rank 0. These functions then use tier 1 and rank 1.
    static Ref<HeroTier> GetHeroTier(const UserHero& hero);
    static Ref<HeroRank> GetHeroRank(const UserHero& hero);
    static Ref<Hero> GetHero(const UserHero& hero);
    /// Like `GetHero`, but logs an error if the tables lack the hero type.
    static Ref<Hero> GetHeroTechTree(const UserHero& hero);
    static Ref<HeroLevelCurve> GetLevelCurve(const UserHero& hero);
    static const Dictionary<std::string, Ref<HeroLevelStat>>& GetHeroLevelStats(const UserHero& hero);
    static std::string GetName(const UserHero& hero);
    static std::string GetTagline(const UserHero& hero);
    static std::string GetAvatarAsset(const UserHero& hero);

    /// The total experience at which the level ends. It comes from the hero's record, or else from the level curve.
    static std::optional<int64_t> GetLevelExperienceEnd(const UserHero& hero);
    /// The experience that the hero has gathered since the level began.
    static int64_t GetExperienceProgress(const UserHero& hero);
    static std::optional<int64_t> GetExperienceSpanForCurrentLevel(const UserHero& hero);
    /// How much of the current level the hero has completed, from 0 to 1. It is 0 at the level cap.
    static float GetExperienceProgressPercentage(const UserHero& hero);
    /// Whether the hero has reached the level cap of the current tier.
    static bool AtMaxLevel(const UserHero& hero);
    /// Whether the hero is below the level cap, and the player's experience items are enough for the next level.
    static bool CanUpgradeLevel(const UserHero& hero);

    /// The total number of shards at which the hero can reach the next rank. It comes from the hero's record, or else
    /// from the tables.
    static std::optional<int> GetRankShardsEnd(const UserHero& hero);
    static int GetShardsAtCurrentRank(const UserHero& hero);
    static int GetRequiredShardsAtCurrentRank(const UserHero& hero);
    static float GetShardsProgress(const UserHero& hero);
    static bool AtMaxRank(const UserHero& hero) { return GetRequiredShardsAtCurrentRank(hero) < 1; }
    static bool IsTierRequirementMetToRankUp(const UserHero& hero);
    static bool IsShardRequirementMetToRankUp(const UserHero& hero);
    static bool CanRankUp(const UserHero& hero);
    static bool CanHire(const UserHero& hero);
    /// Finds the skill that improves next when the hero's rank rises, and returns its current level. If there is none,
    /// returns the level of a skill that a later tier unlocks, or null.
    static Ref<SkillLevel> GetSkillLevelToUpgrade(const UserHero& hero);

    static bool AtMaxTier(const UserHero& hero);
    static bool AtMaxLevelOfMaxRank(const UserHero& hero) { return AtMaxLevel(hero) && AtMaxTier(hero); }
    static bool IsRelicSlotFilled(const UserHero& hero, int slotId);
    static bool HasRelicToEquipOrCraft(const UserHero&) { return false; }

    static bool HasEnoughItemsToTierUp(const UserHero& hero);
    /// Whether the hero can gain the next tier now. This doesn't check the price in points.
    static bool CanTierUp(const UserHero& hero);

    /// Computes one stat; see `UserHeroStats`.
    static int GetStat(const UserHero& hero, const std::string& stat, const DictionaryRef& context = {},
                       bool includeEquipmentSources = true, bool includeNonHeroSources = true);
    static int GetFitness(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::FITNESS, {}, equipment, nonHero);
    }
    static int GetWits(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::WITS, {}, equipment, nonHero);
    }
    static int GetCharm(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::CHARM, {}, equipment, nonHero);
    }
    static int GetLuck(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::LUCK, {}, equipment, nonHero);
    }
    static int GetStyle(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::STYLE, {}, equipment, nonHero);
    }
    static int GetDamage(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::DAMAGE, {}, equipment, nonHero);
    }
    static int GetMaxHealth(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::MAX_HEALTH, {}, equipment, nonHero);
    }
    static int GetCarry(const UserHero& hero, bool equipment = true, bool nonHero = true) {
        return GetStat(hero, AbstractHeroStats::CARRY, {}, equipment, nonHero);
    }
    static int GetCarryForReward(const UserHero& hero, RewardType rewardType, int rewardId,
                                 bool includeEquipmentSources = true, bool includeNonHeroSources = true);
    static int GetGatheringCarryForBiome(const UserHero& hero, int64_t biomeId, bool includeEquipmentSources = true,
                                         bool includeNonHeroSources = true);
    /// How many of the resource node's rewards the hero can carry.
    static float GetGatheringCarryForNode(const UserHero& hero, const ResourceNode& node,
                                          bool includeEquipmentSources = true, bool includeNonHeroSources = true);
    static HeroStatValues GetAllStats(const UserHero& hero, bool includeEquipmentSources = true,
                                      bool includeNonHeroSources = true);
    static int GetTotalInfluenceStat(const UserHero& hero, bool includeEquipmentSources = true,
                                     bool includeNonHeroSources = true, const DictionaryRef& context = {});
    static Ref<UserHeroShallow> GetUserHeroShallow(const UserHero& hero);

    /// Adds the attributes that the tier grants at the hero's level to `aggregate`, and returns the result. The entry
    /// for true contains the attributes that apply to the player as a whole, and the entry for false those that apply
    /// only to this hero.
    static Dictionary<bool, AttributeValues> GetTierLevelAttributes(const UserHero& hero,
                                                                    Dictionary<bool, AttributeValues> aggregate = {
                                                                        {true, {}}, {false, {}}});
    static AttributeValues GetAggregatedTierLevelAttributes(const UserHero& hero, AttributeValues aggregate = {});
    static AttributeValues GetEquipmentAttributes(const UserHero& hero);

    /// The hero's health as a share of the maximum, from 0 to 1. Always 0 for a hero whom the player doesn't own.
    static float GetHealthPercentage(const UserHero& hero);
    static bool AtMaxHealth(const UserHero& hero);
    static bool IsHealing(const UserHero& hero);
    /// Returns how many seconds it takes to heal this number of health points. This and the next function calculate in
    /// single precision, as the server does.
    static int GetHealTime(const UserHero& hero, int healPoints);
    static std::vector<Ref<Reward>> GetHeroHealCosts(const UserHero& hero, int healPoints);

    static bool IsOwned(int heroType);
    /// This and the next three functions return false for a hero whom the player doesn't own.
    static bool IsHome(const UserHero& hero);
    static bool IsAway(const UserHero& hero);
    static bool IsPosted(const UserHero& hero);
    static bool IsActiveDefender(const UserHero& hero);

    /// Returns the march that the hero is in. Null if the hero is at home, or if the march is not loaded.
    static Ref<March> GetMarch(const UserHero& hero);
    /// Whether the hero is waiting in the lobby of a building in the city. If `target` is given, only the lobby at this
    /// position counts.
    static bool IsIdling(const UserHero& hero, std::optional<RealmCoordinate> target = {});
    static MarchSelectionPriority MarchPriority(const UserHero& hero, RealmCoordinate target);
    static bool CanSendOrMoveHero(int heroType);
    /// The tile where the hero's next march would start. `z` is the floor if the hero is at home, or if their march
    /// hasn't left its source yet. Otherwise, it is 0. Throws if this place isn't known, because the player's home in
    /// the city or the hero's march is not loaded.
    static Vector3 GetStartOfNextMarch(const UserHero& hero);
    /// The travel time from `GetStartOfNextMarch` to a tile and floor.
    static double GetMarchTimeToSiteInSeconds(const UserHero& hero, Vector3 targetPosition, Intent intent);
    static std::string GetMarchTimeToSite(const UserHero& hero, Vector3 targetPosition, Intent intent);

    /// Creates a record of a hero whom the player doesn't own, at the first tier, rank and level.
    static Ref<UserHero> CreatePreviewUserHero(int heroType, int shards = 0, int rankShardsStart = 0,
                                               int rankShardsEnd = 0);
    /// Returns a copy of the hero whose tier, rank and level are changed by the offsets. Views use it to preview an
    /// upgrade.
    static Ref<UserHero> CopyWithOffset(const UserHero& hero, int tierOffset, int rankOffset, int levelOffset);

    static int Compare(Sort sort, const UserHero& first, const UserHero& second);
    /// Compares the heroes by four conditions, in this order: the player can get the hero now, owns the hero, can raise
    /// the hero's tier, can raise the hero's rank. A hero who doesn't meet a condition comes before one who does. If
    /// there is no difference, the lower level comes first.
    static int CompareByDefault(const UserHero& first, const UserHero& second);
    static int CompareByHeroType(const UserHero& first, const UserHero& second);
    static int CompareByHeroLevel(const UserHero& first, const UserHero& second);
    static int CompareByHeroTier(const UserHero& first, const UserHero& second);
};

} // namespace Pellory
