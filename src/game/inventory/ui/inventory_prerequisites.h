#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Evaluates conditions on how many of an item the player owns.
class ItemsOwnedPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "items_owned";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "items owned"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

/// Evaluates conditions on how much of a resource the player owns. The operand is in hundredths, so 50000 requires 500.
/// Fractions of the player's amount don't count.
class UserResourcesPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "user_resources";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "resources"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

} // namespace Pellory
