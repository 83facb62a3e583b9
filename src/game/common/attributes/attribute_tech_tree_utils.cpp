/*
 * Looks up attributes, curves and group rules in the tech tree tables, and builds the reverse map
 * from attributes to groups. The lookups fetch the tables on each call and fall back to an empty
 * result while there are none. Only the reverse map is kept between calls, and it follows the
 * version of `TechTreeStore`.
 */
#include "game/common/attributes/attribute_tech_tree_utils.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/records/attribute.h"

namespace Pellory {

Ref<AttributeView> AttributeTechTreeUtils::GetAttribute(const std::string& name) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->attributes[name] : nullptr;
}

std::optional<float> AttributeTechTreeUtils::GetCurveValue(int curveId, int level) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    const Ref<AttributeCurve> curve = tables ? tables->attributeCurves[curveId] : nullptr;
    // `Find` returns a pointer, which keeps a stored value of 0 apart from a missing level. Levels
    // between two entries aren't interpolated.
    const float* value = curve ? curve->levels.Find(level) : nullptr;
    return value ? std::optional(*value) : std::nullopt;
}

const AttributeTechTreeUtils::RulesByAttribute& AttributeTechTreeUtils::GetRules(const std::string& groupName) {
    // The function returns a reference, so the empty result must outlive the call.
    static const RulesByAttribute none;
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->attributeGroupSets[groupName] : none;
}

void AttributeTechTreeUtils::ForEachActiveRule(const std::string& groupName, const RuleVisitor& visit) {
    for (const auto& [attributeName, rules] : GetRules(groupName)) {
        const Ref<AttributeView> attribute = GetAttribute(attributeName);
        for (const auto& rule : rules) {
            if (attribute && IsActiveRow(rule))
                visit(attributeName, attribute, *rule);
        }
    }
}

const AttributeTechTreeUtils::GroupNamesByAttribute& AttributeTechTreeUtils::AttributeGroupNamesByAttributeName() {
    // Calculates the dictionary again if `TechTreeStore` has committed a transaction since the last call.
    static VersionedLazy<GroupNamesByAttribute> groupNames([] { return TechTreeStore::Instance().Version(); },
                                                           &PopulateAttributeGroups);
    // Being static, this is registered only once, during the first call.
    static const ResetOnRestart resetGroupNames([] { groupNames.Clear(); });
    // Callers shouldn't keep the reference for long, because a later call can recalculate the
    // dictionary behind it.
    return groupNames.GetValue();
}

AttributeTechTreeUtils::GroupNamesByAttribute
AttributeTechTreeUtils::PopulateAttributeGroups(GroupNamesByAttribute groupNames) {
    // `VersionedLazy` passes the outdated dictionary, if any, but nothing in it is needed.
    groupNames.Clear();
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (!tables)
        return groupNames;
    // If group `g1` has rules for `a` and `b`, and `g2` has one for `a`, the result maps `a` to
    // `g1` and `g2`, and `b` to `g1`. Several rules for the same attribute in one group add the
    // group's name once, because the names are in a set.
    for (const auto& [groupName, rulesByAttribute] : tables->attributeGroupSets) {
        for (const auto& [attributeName, rules] : rulesByAttribute) {
            for (const auto& rule : rules) {
                // Each rule repeats the two keys. `rule->name` is the name of the group.
                if (rule)
                    groupNames[rule->attributeName].Add(rule->name);
            }
        }
    }
    return groupNames;
}

Ref<AttributeRenderOptions> AttributeGroupExtension::GetDisplayedStyle(const AttributeGroup& rule) {
    const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(rule.attributeName);
    return attribute ? attribute->style : nullptr;
}

} // namespace Pellory
