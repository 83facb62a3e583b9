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

/// Creates the data for the hero cards, stat bars and ability icons of the view kit. Functions with a parameter `data`
/// only set their own keys in it. If a comment doesn't say otherwise, the hero type must be in the tables.
class HeroWidgetDataFactory {
public:
    using SkillFilter = std::function<bool(const Skill&)>;

    /// Returns the record of the hero's tier, or that of the first tier if the tables lack the hero's tier.
    static Ref<HeroTier> CurrentOrFirstTier(const UserHero& hero);

    static void PopulateHeroCardData(const DictionaryRef& data, const UserHero& hero);
    /// Fills the card of a hero whom the player doesn't own, with the shards collected so far. If the player can get
    /// the hero now, the number of shards is 0 instead.
    static void PopulateLockedHeroCardData(const DictionaryRef& data, int heroType);
    /// Fills the card of a hero who takes part in a fight. If `hero` is null, the card shows no hero.
    static void PopulateEncounterHeroCardData(const DictionaryRef& data, const Ref<EncounterHero>& hero);
    /// Fills the card of a hero whose shards are a reward.
    static void PopulateHeroShardReward(const DictionaryRef& data, int heroType);

    /// Sets the name, the picture and the power. Does nothing if the tables lack the hero.
    static void PopulateHeroPreviewData(const DictionaryRef& data, int heroType, bool isPveHero);
    static void PopulateHeroDetailData(const DictionaryRef& data, const UserHero& hero);
    static void PopulateHeroTagData(const DictionaryRef& data, const Hero& hero);
    static void PopulateHeroStatsData(const DictionaryRef& data, const UserHero& hero);
    /// Sets the numbers and the bars of all stats. The bonus of a stat is the difference between the two dictionaries,
    /// which must both contain every stat.
    static void PopulateHeroStatsData(const DictionaryRef& data, const HeroStatValues& baseStats,
                                      const HeroStatValues& statsWithBonus);
    static DictionaryRef PopulateStarLevel(int value) { return {{"star_tier_value", value}}; }
    static std::optional<std::string> PopulateBioText(int heroType, bool isPveHero);

    /// Appends the icons of the tier's skills. With `getAll`, it appends those of the highest tier instead, and shows
    /// the skills that `heroTier` lacks as locked. With `locked`, it shows all skills as locked.
    static void PopulateHeroAbilityIconList(const ListRef& icons, int heroType, int heroTier, int heroRank,
                                            bool locked = false, bool getAll = false,
                                            const SkillFilter& skillFilter = {});
    /// Appends the icons of the skills that contributed to a battle and that `skillFilter` accepts. Nothing is appended
    /// without a filter.
    static void PopulateHeroAbilityIconList(const ListRef& icons,
                                            const std::vector<Ref<EncounterTurnContribution>>& contributions,
                                            const SkillFilter& skillFilter, int heroType, std::optional<int> heroRank);
    static DictionaryRef PopulateSkillIcon(const Skill& skill, bool locked, int heroType,
                                           std::optional<int> heroRank = {});
    static void PopulateSkillIcon(const DictionaryRef& data, const Skill& skill, bool locked, int heroType,
                                  std::optional<int> heroRank = {});
    static void PopulateAbilityIcon(const DictionaryRef& data, bool isSkill, const std::string& abilityId,
                                    const std::optional<std::string>& iconAddress, bool locked,
                                    std::optional<int> requiredHeroTier, const Ref<SkillLevel>& skillLevel);
    /// The data of a skill that a tier-up unlocks.
    static DictionaryRef PopulateUnlockSkill(const Skill& skill, int requiredHeroTier, int currentHeroRank);
    /// Opens the bubble that explains an ability. `detailParams` contains the "ability_detail_params" of the tapped
    /// icon, and after them the icon's node.
    static void ViewHeroAbilityPopup(const ListRef& detailParams, ViewController& parent,
                                     const std::string& detailViewAddress);

    /// Sets the first key whose condition is met to true, and all other keys to false.
    static void PickFirst(const DictionaryRef& data, std::initializer_list<KeyValue<const char*, bool>> conditions);
};

} // namespace Pellory
