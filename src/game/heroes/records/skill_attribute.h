#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

#include <optional>

namespace Pellory {

/// The values of `affectedHeroScope`: an attribute affects either the side that uses the skill or its opponent.
struct HeroScope {
    static constexpr const char* ACTING = "acting";
    static constexpr const char* TARGET = "target";
};

/// An attribute that a skill grants. The curves hold its values for each level of the skill.
struct SkillAttribute : SharedRecord {
    static constexpr int TRIGGER_SCALE = 100;

    /// The source types of attributes that come from the skills of supporting heroes.
    static const HashSet<AttributeSourceType> supportSourceTypes;
    /// Maps values of `source` to the source types that the `AttributeStore` uses instead if the attribute affects the
    /// opponent.
    static const Dictionary<AttributeSourceType, AttributeSourceType> skillSourceTypeToOpponentSourceType;

    std::string skillId;
    std::string attributeName;
    std::string attributeGroupName;
    /// `HeroScope::ACTING` or `HeroScope::TARGET`.
    std::string affectedHeroScope;
    /// Not set for a passive attribute.
    std::optional<int> triggerChanceCurveId;
    int attributeAmountCurveId = 0;
    bool active = false;
    AttributeSourceType source{};

    static void Describe(Fields<SkillAttribute>& fields);
};

/// An attribute that a skill can increase during a fight. `triggerChance` is the probability of this.
struct SkillEncounterAttribute : SharedRecord {
    static constexpr int TRIGGER_SCALE = SkillAttribute::TRIGGER_SCALE;

    std::string skillId;
    std::string attributeName;
    std::string attributeGroupName;
    /// `HeroScope::ACTING` or `HeroScope::TARGET`.
    std::string affectedHeroScope;
    int triggerChance = 0;
    int attributeAmount = 0;
    bool active = false;

    static void Describe(Fields<SkillEncounterAttribute>& fields);
};

class SkillAttributeExtension {
public:
    static bool IsPassive(const SkillAttribute& attribute) { return !attribute.triggerChanceCurveId; }

    /// Returns the source type with which the attribute is written into the `AttributeStore`. Throws if the attribute
    /// affects the opponent and `skillSourceTypeToOpponentSourceType` has no entry for its `source`.
    static AttributeSourceType GetSourceType(const SkillAttribute& attribute);

    /// Whether the attribute is passive, affects the hero's own side, and comes from `source`, if this is given.
    static bool IsValidSkillAttribute(const SkillAttribute& attribute, std::optional<AttributeSourceType> source = {});
};

} // namespace Pellory
