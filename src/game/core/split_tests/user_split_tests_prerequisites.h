#pragma once

#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class ExperimentStore;

/// Lets rules test the player's variation of the split test that their id string names.
class UserSplitTestsPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* group = "user_split_tests";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "user split tests"; }
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite&) const override {
        return ValueList();
    }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

class ExperimentPrerequisiteDriver : public AbstractPrerequisiteDriver<ExperimentStore> {
public:
    explicit ExperimentPrerequisiteDriver(ExperimentStore& store);

protected:
    void Setup() override;
};

} // namespace Pellory
