/*
 * Describes the attributes that skills grant, and decides under which source type each one counts.
 * An attribute for the acting side keeps its own source, while one for the opponent is translated
 * through a fixed table. The validity check builds on this translation, but only reaches it for
 * attributes of the acting side.
 */
#include "game/heroes/records/skill_attribute.h"

#include "runtime/fields.h"

namespace Pellory {

using enum AttributeSourceType;

const HashSet<AttributeSourceType> SkillAttribute::supportSourceTypes{
    SOURCE_TYPE_DEFENDER_SLOT_SUPPORT_HERO_SKILL,
    SOURCE_TYPE_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL,
    SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL,
    SOURCE_TYPE_RALLY_JOINER_SUPPORT_HERO_SKILL,
};

// Has an entry for each of the supportSourceTypes and one for SOURCE_TYPE_HERO. A new support type
// needs an entry here too, or GetSourceType throws for its attributes that affect the opponent.
const Dictionary<AttributeSourceType, AttributeSourceType> SkillAttribute::skillSourceTypeToOpponentSourceType{
    {SOURCE_TYPE_DEFENDER_SLOT_SUPPORT_HERO_SKILL, SOURCE_TYPE_OPPONENT_DEFENDER_SLOT_SUPPORT_HERO_SKILL},
    {SOURCE_TYPE_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL, SOURCE_TYPE_OPPONENT_OTHER_USER_DEFENDER_SUPPORT_HERO_SKILL},
    {SOURCE_TYPE_MULTISITE_SUPPORT_HERO_SKILL, SOURCE_TYPE_OPPONENT_MULTISITE_SUPPORT_HERO_SKILL},
    {SOURCE_TYPE_RALLY_JOINER_SUPPORT_HERO_SKILL, SOURCE_TYPE_OPPONENT_RALLY_JOINER_SUPPORT_HERO_SKILL},
    {SOURCE_TYPE_HERO, SOURCE_TYPE_OPPONENT_SUPPORT_HERO_SKILL},
};

void SkillAttribute::Describe(Fields<SkillAttribute>& fields) {
    fields.Add("skill_id", &SkillAttribute::skillId)
        .Add("attribute_name", &SkillAttribute::attributeName)
        .Add("attribute_group_name", &SkillAttribute::attributeGroupName)
        .Add("affected_hero_scope", &SkillAttribute::affectedHeroScope)
        .Add("trigger_chance_curve_id", &SkillAttribute::triggerChanceCurveId)
        .Add("attribute_amount_curve_id", &SkillAttribute::attributeAmountCurveId)
        .Add("active", &SkillAttribute::active)
        .Add("source", &SkillAttribute::source);
}

void SkillEncounterAttribute::Describe(Fields<SkillEncounterAttribute>& fields) {
    fields.Add("skill_id", &SkillEncounterAttribute::skillId)
        .Add("attribute_name", &SkillEncounterAttribute::attributeName)
        .Add("attribute_group_name", &SkillEncounterAttribute::attributeGroupName)
        .Add("affected_hero_scope", &SkillEncounterAttribute::affectedHeroScope)
        .Add("trigger_chance", &SkillEncounterAttribute::triggerChance)
        .Add("attribute_amount", &SkillEncounterAttribute::attributeAmount)
        .Add("active", &SkillEncounterAttribute::active);
}

AttributeSourceType SkillAttributeExtension::GetSourceType(const SkillAttribute& attribute) {
    if (attribute.affectedHeroScope == HeroScope::ACTING)
        return attribute.source;
    // Any scope other than ACTING ends up here, not just TARGET. For example, SOURCE_TYPE_HERO
    // becomes SOURCE_TYPE_OPPONENT_SUPPORT_HERO_SKILL.
    return SkillAttribute::skillSourceTypeToOpponentSourceType.At(attribute.source);
}

bool SkillAttributeExtension::IsValidSkillAttribute(const SkillAttribute& attribute,
                                                    std::optional<AttributeSourceType> source) {
    // The scope is tested before GetSourceType is called, so the call returns the attribute's own
    // source and can't throw. The active flag plays no part in the result.
    return IsPassive(attribute) && attribute.affectedHeroScope == HeroScope::ACTING &&
           (!source || GetSourceType(attribute) == *source);
}

} // namespace Pellory
