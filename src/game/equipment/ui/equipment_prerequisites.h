#pragma once

#include "game/equipment/records/equipment_types.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class EquipmentStore;
struct UserEquipmentInstance;

/// A group of rules on the highest value that one track has reached among some of the player's pieces.
struct EquipmentPrerequisiteGroup {
    /// Which pieces a leaf's id picks.
    enum class Scope { EquipmentId, MadeForSlot, WornInSlot };

    const char* name;
    Scope scope;
    EquipmentProgressionType progressionType;
    /// Of the operand, and the name of the equipment or of the slot's group.
    const char* leafNameFormat;
    const char* displayName;
};

/// For the groups whose leaves name an equipment id.
class MaxEquipmentProgressionPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    explicit MaxEquipmentProgressionPrerequisiteGroupFactory(const EquipmentPrerequisiteGroup& group) : group(group) {}

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return group.displayName; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;

private:
    int ValueOf(int equipmentId) const;

    EquipmentPrerequisiteGroup group;
};

/// For the groups whose leaves name a slot.
class MaxEquipmentProgressionForSlotPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    explicit MaxEquipmentProgressionForSlotPrerequisiteGroupFactory(const EquipmentPrerequisiteGroup& group)
        : group(group) {}

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return group.displayName; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    /// To where the slot can be filled, or what is in it improved.
    std::optional<ValueList> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;

private:
    std::optional<std::string> GetSlotFromEquipment(const UserEquipmentInstance& piece) const;
    Ref<UserEquipmentInstance> GetEquipmentWithHighestProgression(const std::string& slotId) const;
    int ValueOf(const std::string& slotId) const;

    EquipmentPrerequisiteGroup group;
};

/// Signals all the groups whenever a piece changes.
class EquipmentPrerequisiteDriver : public AbstractPrerequisiteDriver<EquipmentStore> {
public:
    explicit EquipmentPrerequisiteDriver(EquipmentStore& store);

private:
    void Setup() override;
};

void RegisterEquipmentPrerequisiteGroups();

} // namespace Pellory
