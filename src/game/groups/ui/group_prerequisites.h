#pragma once

#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

/// Rules on the player's role number, which is `GroupRole::NO_ROLE` outside any group.
class ClanRanksPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "clan_ranks";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "clan rank"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

/// Rules on how many allies the player has hired, which is the value of id 0.
class AllyCountPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "ally_count";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "ally count"; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

} // namespace Pellory
