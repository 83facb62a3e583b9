#pragma once

#include "game/heroes/records/hero_stats.h"
#include "game/realm/records/abstract_pve.h"

namespace Pellory {

struct Cost;
struct PveHero;

/// Whether heroes fight against a rival or work together with them.
NAMED_ENUM(ConflictType, ADVERSARIAL, COLLABORATIVE);

struct WorldPveHero : SharedRecord {
    int id = 0;
    int pveId = 0;
    int heroType = 0;
    int maxHealth = 0;

    static void Describe(Fields<WorldPveHero>& fields);
};

/// Returns the stats of characters whom the game plays, such as rivals. A stat is 0 if the tables lack it.
class WorldPveHeroStats {
public:
    static int GetStat(int heroType, const std::string& stat);
    static int GetTotalInfluenceStat(int heroType);
    static HeroStatValues GetAllStats(int heroType);
};

class WorldPveHeroExtension {
public:
    /// Returns the character's definition, or null if the tables lack it.
    static Ref<PveHero> GetHero(const WorldPveHero& hero);

    static int GetStat(const WorldPveHero& hero, const std::string& stat) {
        return WorldPveHeroStats::GetStat(hero.heroType, stat);
    }
    static HeroStatValues GetAllStats(const WorldPveHero& hero) {
        return WorldPveHeroStats::GetAllStats(hero.heroType);
    }
    static int GetTotalInfluenceStat(const WorldPveHero& hero) {
        return WorldPveHeroStats::GetTotalInfluenceStat(hero.heroType);
    }

    static int GetFitness(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::FITNESS); }
    static int GetWits(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::WITS); }
    static int GetCharm(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::CHARM); }
    static int GetLuck(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::LUCK); }
    static int GetStyle(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::STYLE); }
    static int GetDamage(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::DAMAGE); }
    static int GetMaxHealth(const WorldPveHero& hero) { return GetStat(hero, AbstractHeroStats::MAX_HEALTH); }
};

/// One of the characters at a rival, and the health that they have left.
struct WorldPveHeroData {
    float currentHealth = 0;
    Ref<WorldPveHero> hero;
};

struct WorldPveRewardTier : SharedRecord {
    int rewardTier = 0;
    int64_t requiredScore = 0;
    std::vector<Ref<RewardDescription>> rewardDescriptions;

    static void Describe(Fields<WorldPveRewardTier>& fields);
};

/// The definition of a rival in the city.
struct WorldPve : AbstractPve {
    int level = 0;
    int64_t defence = 0;
    int64_t hitpoints = 0;
    /// The largest share of `hitpoints` that one attack should take away. The local server ignores this.
    float maxAttackRatio = 0;
    /// The keys are hero types.
    Dictionary<int, Ref<WorldPveHero>> pveHeroes;
    std::vector<std::string> pveTags;
    Dictionary<int, Ref<WorldPveRewardTier>> pveRewardTiers;
    ConflictType conflictType = ConflictType::ADVERSARIAL;

    static void Describe(Fields<WorldPve>& fields);
};

class WorldPveExtension {
public:
    static constexpr const char* ACTION_NAME = "action_name";
    static constexpr const char* ACTION_VERB = "action_verb";
    static constexpr const char* LOCATION_NAME = "location_name";

    /// Returns the context for querying attributes that concern this rival.
    static DictionaryRef GetConflictTypeContext(const WorldPve& pve);
    static Ref<Cost> GetEnergyCost(const WorldPve& pve);
    static bool IsRallyTarget(const WorldPve& pve);
    static bool IsTitan(const WorldPve& pve) { return IsRallyTarget(pve); }
    static bool IsLevelUnlocked(const WorldPve& pve);

    /// This and the next three functions return an empty text if the rival's definition lacks the text.
    static std::string GetActionName(const WorldPve& pve) { return pve.copy.Get(ACTION_NAME); }
    /// Returns what heroes at this site are doing, such as "arguing".
    static std::string GetActionVerb(const WorldPve& pve) { return pve.copy.Get(ACTION_VERB); }
    static std::string GetLocationName(const WorldPve& pve) { return pve.copy.Get(LOCATION_NAME); }
    static std::string GetInteriorCharacterAsset(const WorldPve& pve) {
        return pve.style.Get("interior_character_asset");
    }
};

} // namespace Pellory
