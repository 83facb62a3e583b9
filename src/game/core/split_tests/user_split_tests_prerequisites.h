#pragma once

#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class ExperimentStore;

/// Lets prerequisites check the player's variation in a split test. The id of the prerequisite is the name of the test.
class UserSplitTestsPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* group = "user_split_tests";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "user split tests"; }
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite&) const override {
        return ListRef();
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
