/*
 * Evaluates prerequisites on attribute groups by passing the group's name to
 * `AttributeService::Query`. The factory also supplies the name, number and icon to display, and
 * finds a view in which the player can work towards an unmet prerequisite. Between `Setup` and
 * `Teardown`, the driver passes changes of attribute groups on to the prerequisite service.
 */
#include "game/common/attributes/attribute_group_prerequisites.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/research/ui/ui_requirement_service.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Returns the name and the icon that players see for an attribute group. They are those of its first attribute.
/// Returns null if the tables don't define them.
Ref<AttributeRenderOptions> StyleOf(const std::string& groupName) {
    const auto& rulesByAttribute = AttributeTechTreeUtils::GetRules(groupName);
    if (rulesByAttribute.IsEmpty())
        return nullptr;
    const auto& rules = rulesByAttribute.begin()->value;
    // The list of rules can be empty and its first entry can be null, so both are checked before
    // the dereference.
    return !rules.empty() && rules.front() ? AttributeGroupExtension::GetDisplayedStyle(*rules.front()) : nullptr;
}

} // namespace

std::string UserAttributeGroupsPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdStringAndOperand())
        return {};
    const Ref<AttributeRenderOptions> style = StyleOf(leaf.prerequisiteIdString);
    // An operand of 3 and a style named "March Slots" give "3 March Slots". Without a style, only
    // the number and the space remain.
    return Format("{0} {1}", leaf.operand, style ? style->name : "");
}

int64_t UserAttributeGroupsPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    // In C++, a plain cast of a float outside the range of the integer type would be undefined
    // behaviour.
    return leaf.HasIdStringAndOperand() ? SaturatingCast<int64_t>(AttributeService::Query(leaf.prerequisiteIdString))
                                        : 0;
}

std::string UserAttributeGroupsPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const Ref<AttributeRenderOptions> style = StyleOf(leaf.prerequisiteIdString);
    return style ? style->iconName : "";
}

PrerequisiteEvalResult
UserAttributeGroupsPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& prerequisite) const {
    // `Query` runs with its default base value of 0. A base value that other callers pass, such as
    // 1 for a first slot, isn't part of the compared number: with an addition of 2, the
    // prerequisite sees 2, not 3.
    return prerequisite.EvalByIdString(
        [](const std::string& name) { return SaturatingCast<int>(AttributeService::Query(name)); });
}

std::optional<ListRef>
UserAttributeGroupsPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdStringAndOperand())
        return std::nullopt;
    const std::string& group = leaf.prerequisiteIdString;
    // A missing requirement and a requirement without a view both give null here. The code below
    // can therefore treat them alike and go on to the next candidate, or finally return null
    // itself.
    const auto viewParamsOf = [](const auto& requirement) {
        return requirement ? UIRequirementService::GetViewParamsForRequirement(requirement->requirementId)
                           : std::nullopt;
    };
    // This is the requirement that is easiest to start among those that raise the attribute group.
    const auto soonest = ResearchFromAttributeUtils::GetFirstProcessedRequirementForAttributeGroup(group);
    if (const auto viewParams = viewParamsOf(soonest))
        return viewParams;
    // Some requirements have no view, such as perks. This shows a research instead.
    return viewParamsOf(ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(group));
}

AttributeGroupPrerequisiteDriver::AttributeGroupPrerequisiteDriver(AttributeStore& store)
    : AbstractPrerequisiteDriver(store, {UserAttributeGroupsPrerequisiteGroupFactory::GROUP}) {}

void AttributeGroupPrerequisiteDriver::Setup() {
    observedStore->OnAttributeGroupsChanged().Observe(
        {this, &AttributeGroupPrerequisiteDriver::OnUserAttributeGroupsChanged});
}

// The object and the method must be the same as in `Setup`, because they identify the observation
// to remove.
void AttributeGroupPrerequisiteDriver::Teardown() {
    observedStore->OnAttributeGroupsChanged().RemoveObservation(
        {this, &AttributeGroupPrerequisiteDriver::OnUserAttributeGroupsChanged});
}

} // namespace Pellory
