#include "game/heroes/model/hero_attribute_driver.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/research/records/attribute.h"

namespace Pellory {
namespace {

using enum AttributeSourceType;
using AttributesBySource = Dictionary<AttributeSourceType, AttributeValues>;

bool HasSameProgress(const UserHero& a, const UserHero& b) {
    return a.heroRank == b.heroRank && a.heroTier == b.heroTier && a.level == b.level &&
           a.relicsFilled == b.relicsFilled;
}

AttributeSourceType HeroSourceType(bool isGlobal) {
    return isGlobal ? SOURCE_TYPE_GLOBAL_HERO : SOURCE_TYPE_HERO;
}

AttributeSourceType AbilitySourceType(bool isGlobal) {
    return isGlobal ? SOURCE_TYPE_GLOBAL_HERO_ABILITY : SOURCE_TYPE_HERO_ABILITY;
}

void AddAttribute(AttributeValues& totals, const std::string& name, float value) {
    const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
    if (!attribute) {
        Logging::LogError("Hero is attempting to grant attribute missing from techtree: {0}", name);
        return;
    }
    float& total = totals[name];
    // The values of an attribute that unlocks something aren't added up: only the greatest one counts.
    total = attribute->isUnlock ? std::max(total, value) : total + value;
}

void AddAttributes(AttributeValues& totals, const AttributeValues& values) {
    for (const auto& [name, value] : values)
        AddAttribute(totals, name, value);
}

void AddSkillAttributes(AttributesBySource& totals, const Skill& skill, int heroRank) {
    const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(skill, heroRank);
    if (!level)
        return;
    const auto skillAttributes =
        SkillLevelExtension::GetAttributesBySourceType(*level, &SkillAttributeExtension::IsValidSkillAttribute);
    for (const auto& [sourceType, values] : skillAttributes.value_or(AttributesBySource()))
        AddAttributes(totals[sourceType], values);
}

void AddTierAttributes(AttributesBySource& totals, const HeroTier& tier, const UserHero& hero) {
    // Global attributes affect the player as a whole, and the others only this hero.
    for (const auto& [isGlobal, values] : UserHeroExtension::GetTierLevelAttributes(hero))
        AddAttributes(totals[HeroSourceType(isGlobal)], values);
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(tier))
        AddSkillAttributes(totals, *skill, hero.heroRank);
    // Relics only count while the player owns the hero.
    const int filledRelicBits = hero.active ? hero.relicsFilled : 0;
    for (const auto& [name, grant] : HeroTierExtension::GetRelicGrants(tier, filledRelicBits))
        AddAttribute(totals[HeroSourceType(grant->isGlobal)], name, grant->value);
}

void AddRankAttributes(AttributesBySource& totals, const HeroRank& rank) {
    for (const Ref<HeroAbility>& ability : HeroRankExtension::GetAbilities(rank)) {
        if (!ability)
            continue;
        // The table of abilities can also contain other bonuses of a rank. For these, `isAbility` is false. Global
        // attributes affect the player as a whole, and the others only this hero.
        const AttributeSourceType sourceType =
            ability->isAbility ? AbilitySourceType(ability->isGlobal) : HeroSourceType(ability->isGlobal);
        AddAttributes(totals[sourceType], ability->attributes);
    }
}

AttributesBySource AttributesGrantedBy(const UserHero& hero) {
    AttributesBySource totals;
    if (const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(hero))
        AddTierAttributes(totals, *tier, hero);
    if (const Ref<HeroRank> rank = UserHeroExtension::GetHeroRank(hero))
        AddRankAttributes(totals, *rank);
    return totals;
}

} // namespace

void HeroAttributeDriver::Setup() {
    observedStore->userHeroes.ObserveDiff({this, &HeroAttributeDriver::UpdateAttributes});
}

/// `previousHeroes` contains the previous record of each changed hero, or null for a new hero.
void HeroAttributeDriver::UpdateAttributes(const Dictionary<int, Ref<UserHero>>& previousHeroes) {
    if (!TechTreeStore::TryTables())
        return;
    const TransactionScope batch(*attributeStore);
    for (const auto& [heroType, oldHero] : previousHeroes) {
        const Ref<UserHero> newHero = observedStore->userHeroes.Get(heroType);
        const bool isUnchanged = oldHero && newHero && HasSameProgress(*oldHero, *newHero);
        // The attributes of a newly hired hero aren't written yet, even if the progress in the record is unchanged.
        if (!writtenSourceTypesByHero.Contains(heroType) || !isUnchanged)
            WriteHero(heroType);
    }
}

void HeroAttributeDriver::WriteSources() {
    for (const int heroType : observedStore->userHeroes.Keys())
        WriteHero(heroType);
}

void HeroAttributeDriver::WriteHero(int heroType) {
    const Ref<UserHero> hero = observedStore->userHeroes.Get(heroType);
    const bool isOwned = hero && hero->active;
    const bool wasWritten = writtenSourceTypesByHero.Contains(heroType);
    if (!isOwned && !wasWritten)
        return;
    // A hero who is no longer active still grants attributes, except those of the relics. A removed hero grants none.
    AttributesBySource attributes = hero ? AttributesGrantedBy(*hero) : AttributesBySource();
    const std::vector<AttributeSourceType> previousSourceTypes =
        std::exchange(writtenSourceTypesByHero[heroType], attributes.Keys());
    // Adds an empty entry for each attribute source that no longer grants anything, so that its old attributes are
    // overwritten.
    for (const AttributeSourceType sourceType : previousSourceTypes)
        attributes.TryAdd(sourceType, {});
    for (const auto& [sourceType, values] : attributes)
        attributeStore->WriteAttributesToStore(values, {sourceType, heroType});
}

} // namespace Pellory
