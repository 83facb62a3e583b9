#pragma once

#include "game/heroes/records/hero_stats.h"
#include "runtime/value.h"

#include <functional>

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct EncounterHero;
struct EncounterTurnContribution;
struct Hero;
struct HeroTier;
struct Skill;
struct SkillLevel;
struct UserHero;

/// The data of the kit's hero cards, stat bars and ability icons. A function that is given `data` sets its own keys
/// there and leaves the others alone. The hero type must be in the catalogue.
class HeroWidgetDataFactory {
public:
    using SkillFilter = std::function<bool(const Skill&)>;

    /// The hero's tier, or the first one when the tables lack it.
    static Ref<HeroTier> TierToShow(const UserHero& hero);

    static void PopulateHeroCardData(const ValueDictionary& data, const UserHero& hero);
    /// Of a hero who is not hired, with the shards gathered so far.
    static void PopulateLockedHeroCardData(const ValueDictionary& data, int heroType);
    /// Null gives the empty card.
    static void PopulateEncounterHeroCardData(const ValueDictionary& data, const Ref<EncounterHero>& hero);
    /// The card, owned or locked, and what the shards are good for.
    static void PopulateHeroShardReward(const ValueDictionary& data, int heroType);

    /// Name, picture and power. Writes nothing for a hero that the tables lack.
    static void PopulateHeroPreviewData(const ValueDictionary& data, int heroType, bool isPveHero);
    static void PopulateHeroDetailData(const ValueDictionary& data, const UserHero& hero);
    static void PopulateHeroTagData(const ValueDictionary& data, const Hero& hero);
    static void PopulateHeroStatsData(const ValueDictionary& data, const UserHero& hero);
    /// Both must hold every stat.
    static void PopulateHeroStatsData(const ValueDictionary& data, const HeroStatValues& baseStats,
                                      const HeroStatValues& statsWithBonus);
    static ValueDictionary PopulateStarLevel(int value) { return {{"star_tier_value", value}}; }
    static std::optional<std::string> PopulateBioText(int heroType, bool isPveHero);

    /// Appends the tier's skills; with `getAll` those of later tiers too, as locked.
    static void PopulateHeroAbilityIconList(const ValueList& icons, int heroType, int heroTier, int heroRank,
                                            bool locked = false, bool getAll = false,
                                            const SkillFilter& skillFilter = {});
    /// Appends the skills that counted in a battle and that the filter accepts; without a filter, none.
    static void PopulateHeroAbilityIconList(const ValueList& icons,
                                            const std::vector<Ref<EncounterTurnContribution>>& contributions,
                                            const SkillFilter& skillFilter, int heroType, std::optional<int> heroRank);
    static ValueDictionary PopulateSkillIcon(const Skill& skill, bool locked, int heroType,
                                             std::optional<int> heroRank = {});
    static void PopulateSkillIcon(const ValueDictionary& data, const Skill& skill, bool locked, int heroType,
                                  std::optional<int> heroRank = {});
    static void PopulateAbilityIcon(const ValueDictionary& data, bool isSkill, const std::string& abilityId,
                                    const std::optional<std::string>& iconAddress, bool locked,
                                    std::optional<int> requiredHeroTier, const Ref<SkillLevel>& skillLevel);
    /// For a skill that a tier-up unlocks.
    static ValueDictionary PopulateUnlockSkill(const Skill& skill, int requiredHeroTier, int currentHeroRank);
    /// Takes what a tapped icon sends: its "ability_detail_params", and then its node.
    static void ViewHeroAbilityPopup(const ValueList& detailParams, ViewController& parent,
                                     const std::string& detailViewAddress);

    /// Sets every key, so that only the first whose condition holds is true.
    static void PickFirst(const ValueDictionary& data, std::initializer_list<KeyValue<const char*, bool>> conditions);
};

} // namespace Pellory
