#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

struct CompetitionInstance;

/// Base of the factories for prerequisites about competitions. Such a prerequisite contains the id of a competition.
/// Its value is 1 if any instance of this competition passes the test of the subclass, and otherwise 0.
class CompetitionPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "competitions" + suffix; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;

protected:
    using InstanceTest = bool (*)(const CompetitionInstance&);

    CompetitionPrerequisiteGroupFactory(InstanceTest passesTest, std::string suffix)
        : passesTest(passesTest), suffix(std::move(suffix)) {}

private:
    bool AnyInstancePasses(int competitionId) const;

    InstanceTest passesTest;
    std::string suffix;
};

class CompetitionsActivePrerequisiteGroupFactory : public CompetitionPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "competitions_active";

    CompetitionsActivePrerequisiteGroupFactory();
};

class CompetitionsProgressionActivePrerequisiteGroupFactory : public CompetitionPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "competitions_progression_active";

    CompetitionsProgressionActivePrerequisiteGroupFactory();
};

} // namespace Pellory
