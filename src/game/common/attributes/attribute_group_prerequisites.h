/*
 * Connects prerequisites with the player's attribute groups. The factory compares a prerequisite
 * with the current value of a group, while the driver watches `AttributeStore` and reports its
 * changes to the prerequisite service. Both are tied together by the constant `GROUP`.
 */
#pragma once

#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class AttributeStore;

/// Evaluates prerequisites about the value of an attribute group. For example, "concurrent_march_slots" must be at
/// least 3.
class UserAttributeGroupsPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "user_attribute_groups";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    // Unlike `GROUP`, this name has no final "s", so the two can't replace each other.
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "user_attribute_group"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& prerequisite) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

class AttributeGroupPrerequisiteDriver : public AbstractPrerequisiteDriver<AttributeStore> {
public:
    explicit AttributeGroupPrerequisiteDriver(AttributeStore& store);

private:
    void Setup() override;
    void Teardown() override;
    // The changed names are ignored, so a change of any group causes a notification.
    void OnUserAttributeGroupsChanged(const HashSet<std::string>&) { NotifyPrerequisiteService(); }
};

} // namespace Pellory
