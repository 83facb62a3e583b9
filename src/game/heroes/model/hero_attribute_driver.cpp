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
using Grants = Dictionary<AttributeSourceType, AttributeValues>;

bool HasSameProgress(const UserHero& a, const UserHero& b) {
    return a.heroRank == b.heroRank && a.heroTier == b.heroTier && a.level == b.level &&
           a.relicsFilled == b.relicsFilled;
}

AttributeSourceType SourceTypeOf(bool isGlobal, bool isAbility = false) {
    if (isAbility)
        return isGlobal ? SOURCE_TYPE_GLOBAL_HERO_ABILITY : SOURCE_TYPE_HERO_ABILITY;
    return isGlobal ? SOURCE_TYPE_GLOBAL_HERO : SOURCE_TYPE_HERO;
}

void AddGrant(AttributeValues& target, const std::string& name, float value) {
    const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
    if (!attribute) {
        Logging::LogError("Hero is attempting to grant attribute missing from techtree: {0}", name);
        return;
    }
    float& total = target[name];
    total = attribute->isUnlock ? std::max(total, value) : total + value;
}

void AddGrants(AttributeValues& target, const AttributeValues& values) {
    for (const auto& [name, value] : values)
        AddGrant(target, name, value);
}

void AddSkillGrants(Grants& grants, const Skill& skill, int heroRank) {
    const Ref<SkillLevel> level = SkillExtension::GetSkillLevel(skill, heroRank);
    if (!level)
        return;
    const auto granted =
        SkillLevelExtension::GetAttributesBySourceType(*level, &SkillAttributeExtension::IsValidSkillAttribute);
    for (const auto& [sourceType, values] : granted.value_or(Grants()))
        AddGrants(grants[sourceType], values);
}

void AddTierGrants(Grants& grants, const HeroTier& tier, const UserHero& hero) {
    for (const auto& [isGlobal, values] : UserHeroExtension::GetTierLevelAttributes(hero))
        AddGrants(grants[SourceTypeOf(isGlobal)], values);
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(tier))
        AddSkillGrants(grants, *skill, hero.heroRank);
    for (const auto& [name, relic] : HeroTierExtension::GetRelicGrants(tier, hero.active ? hero.relicsFilled : 0))
        AddGrant(grants[SourceTypeOf(relic->isGlobal)], name, relic->value);
}

void AddRankGrants(Grants& grants, const HeroRank& rank) {
    for (const Ref<HeroAbility>& ability : HeroRankExtension::GetAbilities(rank)) {
        if (ability)
            AddGrants(grants[SourceTypeOf(ability->isGlobal, ability->isAbility)], ability->attributes);
    }
}

Grants GrantsOf(const UserHero& hero) {
    Grants grants;
    if (const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(hero))
        AddTierGrants(grants, *tier, hero);
    if (const Ref<HeroRank> rank = UserHeroExtension::GetHeroRank(hero))
        AddRankGrants(grants, *rank);
    return grants;
}

} // namespace

void HeroAttributeDriver::Setup() {
    observedStore->userHeroes.ObserveDiff({this, &HeroAttributeDriver::UpdateAttributes});
}

void HeroAttributeDriver::UpdateAttributes(const Dictionary<int, Ref<UserHero>>& oldHeroes) {
    if (!TechTreeStore::TryTables())
        return;
    const TransactionScope batch(*attributeStore);
    for (const auto& [heroType, before] : oldHeroes) {
        const Ref<UserHero> hero = observedStore->userHeroes.Get(heroType);
        if (!observedHeroes.Contains(heroType) || !before || !hero || !HasSameProgress(*before, *hero))
            WriteHero(heroType);
    }
}

void HeroAttributeDriver::WriteSources() {
    for (const int heroType : observedStore->userHeroes.Keys())
        WriteHero(heroType);
}

void HeroAttributeDriver::WriteHero(int heroType) {
    const Ref<UserHero> hero = observedStore->userHeroes.Get(heroType);
    if (!observedHeroes.Contains(heroType) && !(hero && hero->active))
        return;
    Grants grants = hero ? GrantsOf(*hero) : Grants();
    // Adds an empty entry for each attribute source that no longer grants anything, so that its old attributes are
    // overwritten.
    for (const AttributeSourceType sourceType : std::exchange(observedHeroes[heroType], grants.Keys()))
        grants.TryAdd(sourceType, {});
    for (const auto& [sourceType, values] : grants)
        attributeStore->WriteAttributesToStore(values, {sourceType, heroType});
}

} // namespace Pellory
