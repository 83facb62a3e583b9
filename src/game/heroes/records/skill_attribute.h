#pragma once

#include "game/research/records/attribute_source.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

#include <optional>

namespace Pellory {

/// Whose side a skill's attribute affects.
struct HeroScope {
    static constexpr const char* ACTING = "acting";
    static constexpr const char* TARGET = "target";
};

/// One attribute of a skill, at every level.
struct SkillAttribute : SharedRecord {
    static constexpr int TRIGGER_SCALE = 100;

    /// The attribute source types under which a skill supports other heroes.
    static const HashSet<AttributeSourceType> supportSourceTypes;
    /// The source type under which an attribute that affects the target is booked.
    static const Dictionary<AttributeSourceType, AttributeSourceType> skillSourceTypeToOpponentSourceType;

    std::string skillId;
    std::string attributeName;
    std::string attributeGroupName;
    /// A `HeroScope`.
    std::string affectedHeroScope;
    /// None for a passive attribute.
    std::optional<int> triggerChanceCurveId;
    int attributeAmountCurveId = 0;
    bool active = false;
    AttributeSourceType source{};

    static void Describe(Fields<SkillAttribute>& fields);
};

/// An attribute of a skill that acts in battle.
struct SkillEncounterAttribute : SharedRecord {
    static constexpr int TRIGGER_SCALE = SkillAttribute::TRIGGER_SCALE;

    std::string skillId;
    std::string attributeName;
    std::string attributeGroupName;
    /// A `HeroScope`.
    std::string affectedHeroScope;
    int triggerChance = 0;
    int attributeAmount = 0;
    bool active = false;

    static void Describe(Fields<SkillEncounterAttribute>& fields);
};

class SkillAttributeExtension {
public:
    static bool IsPassive(const SkillAttribute& attribute) { return !attribute.triggerChanceCurveId; }

    /// The source type that the attribute is booked under. Throws when it affects the target and
    /// its source has no counterpart for opponents.
    static AttributeSourceType GetSourceType(const SkillAttribute& attribute);

    /// Passive, on the hero's own side and, when `source` is given, booked under it.
    static bool IsValidSkillAttribute(const SkillAttribute& attribute, std::optional<AttributeSourceType> source = {});
};

} // namespace Pellory
