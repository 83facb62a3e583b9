/*
 * Declares the prerequisite group for requirement levels. Apart from the evaluation of a whole
 * rule, each method takes a single leaf and looks up its requirement or the player's level.
 */
#pragma once

#include "game/research/records/requirement.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Evaluates conditions on the level that the player holds of a requirement. An expired level still counts.
class RequirementPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    // Taken from `Requirement`, so that the group has the same name in both places.
    static constexpr const char* GROUP = Requirement::PREREQUISITE_GROUP;

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
    // Has a value only if the leaf's requirement is a research.
    std::optional<ListRef> GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const override;
};

} // namespace Pellory
