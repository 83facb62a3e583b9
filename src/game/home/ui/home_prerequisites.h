#pragma once

#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class CityStore;

// In all three groups a leaf's id is a land's.

/// Rules on the state of a land, where 600 + n stands for one built to level n.
class LandStatePrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "land_states";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    /// An unknown land shows as locked, although rules take it for 0.
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "land state"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf) const override;
    int32_t GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf) const override;
    /// There is none towards a state without a level.
    bool DisplayPrerequisiteProgress(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

/// Rules on the level that a land's building has, or is being built to.
class InProgressBuildingLevelOnLandPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "inprogress_building_level";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override {
        return "inprogress building level";
    }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
};

/// Rules on the level that a running construction will reach; 0 without one.
class ConstructionPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "construction";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "construction"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

/// Signals the prerequisite groups that depend on the lands, and those that depend on the constructions.
class HomePrerequisiteDriver : public AbstractPrerequisiteDriver<CityStore> {
public:
    explicit HomePrerequisiteDriver(CityStore& store);

private:
    void Setup() override;
    void Teardown() override;
    void OnConstructionsChanged();
};

} // namespace Pellory
