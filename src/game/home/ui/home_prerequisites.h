#pragma once

#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class CityStore;

// In the conditions of the next three prerequisite groups, the id is a land id, such as "12" in `{"ge": ["12", 603]}`.

/// Conditions on the state of a land. The compared value is its `LandState` as a number. If the land has a room, the
/// room's level is added, so 603 means level 3.
class LandStatePrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "land_states";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    /// Returns the state of the land that the condition names, as a number. If the land has a room, the room's level is
    /// added. If the player's data lacks the land, returns `LandState::LOCKED`.
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "land state"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteDisplayValue(const BasicPrerequisite& leaf) const override;
    int32_t GetPrerequisiteDisplayOperand(const BasicPrerequisite& leaf) const override;
    /// Whether screens show how close the player is to meeting the condition. True only for conditions on the level of
    /// a room, because any other condition is simply met or not.
    bool DisplayPrerequisiteProgress(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

/// Conditions on the level of the room on a land. While the room is being upgraded, the level that it will reach
/// counts.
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

/// Conditions on the level that the land's running construction will reach. The compared value is 0 if no construction
/// is running.
class ConstructionPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    static constexpr const char* GROUP = "construction";

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return "construction"; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;
};

/// Notifies the observers of the prerequisite groups that depend on lands or constructions.
class HomePrerequisiteDriver : public AbstractPrerequisiteDriver<CityStore> {
public:
    explicit HomePrerequisiteDriver(CityStore& store);

private:
    void Setup() override;
    void Teardown() override;
    void OnConstructionsChanged();
};

} // namespace Pellory
