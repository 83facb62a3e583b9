#pragma once

#include "game/equipment/records/equipment_types.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_group_factory.h"

namespace Pellory {

class EquipmentStore;
struct UserEquipmentInstance;

/// A prerequisite group about the level or the tier of the player's furniture. Each condition looks at certain pieces,
/// and compares the highest level or tier among them with a number.
struct EquipmentPrerequisiteGroup {
    /// Which pieces a condition looks at: those with a certain equipment id, those that are made for a certain slot, or
    /// those that are in this slot now. The condition contains the equipment id or the slot id.
    enum class Scope { EquipmentId, MadeForSlot, WornInSlot };

    const char* name;
    Scope scope;
    EquipmentProgressionType progressionType;
    /// {0} is the required level or tier, and {1} the name of the equipment or of the slot group.
    const char* leafNameFormat;
    const char* displayName;
};

/// Evaluates prerequisites about the level or the tier of one kind of furniture, and creates their texts for the
/// player.
class MaxEquipmentProgressionPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    explicit MaxEquipmentProgressionPrerequisiteGroupFactory(const EquipmentPrerequisiteGroup& group) : group(group) {}

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return group.displayName; }
    std::string GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const override;
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;

private:
    int HighestProgressionOf(int equipmentId) const;

    EquipmentPrerequisiteGroup group;
};

/// Evaluates prerequisites about the level or the tier of the furniture for one slot, and creates their texts for the
/// player.
class MaxEquipmentProgressionForSlotPrerequisiteGroupFactory : public AbstractPrerequisiteGroupFactory {
public:
    explicit MaxEquipmentProgressionForSlotPrerequisiteGroupFactory(const EquipmentPrerequisiteGroup& group)
        : group(group) {}

    std::string GetPrerequisiteName(const BasicPrerequisite& leaf) const override;
    int64_t GetPrerequisiteValue(const BasicPrerequisite& leaf) const override;
    std::string GetPrerequisiteGroupName(const BasicPrerequisite&) const override { return group.displayName; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override;
    /// Returns the parameters for opening a view in which the player can meet the condition. If the slot is in a room,
    /// the view shows this slot. Otherwise it shows the player's best piece for the slot or, if they have none, the
    /// slot of a hero. If no hero has a room either, the home shows a floor with heroes' rooms instead.
    std::optional<ListRef> GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const override;

private:
    std::optional<std::string> GetSlotFromEquipment(const UserEquipmentInstance& piece) const;
    Ref<UserEquipmentInstance> GetEquipmentWithHighestProgression(const std::string& slotId) const;
    int HighestProgressionOf(const std::string& slotId) const;

    EquipmentPrerequisiteGroup group;
};

/// Notifies the observers of the furniture prerequisite groups whenever one of the player's pieces changes.
class EquipmentPrerequisiteDriver : public AbstractPrerequisiteDriver<EquipmentStore> {
public:
    explicit EquipmentPrerequisiteDriver(EquipmentStore& store);

private:
    void Setup() override;
};

void RegisterEquipmentPrerequisiteGroups();

} // namespace Pellory
