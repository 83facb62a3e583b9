#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Evaluates conditions on how often an action has been performed.
class EntityActionRecordsPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "entity_action_records";

    /// Returns how often the player has performed the action. If there is no record of that, returns how often the
    /// player's group has performed it.
    static int64_t GetActionRecordAmountForActionName(const std::string& actionName);

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return GROUP; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

} // namespace Pellory
