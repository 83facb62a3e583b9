#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Rules on how often a named action has been performed.
class EntityActionRecordsPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "entity_action_records";

    /// The player's count, or without one the group's.
    static int64_t GetActionRecordAmountForActionName(const std::string& actionName);

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return GROUP; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

} // namespace Pellory
