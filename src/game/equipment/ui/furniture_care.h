#pragma once

#include "engine/scene/component.h"
#include "game/equipment/records/equipment_types.h"

namespace Engine {
class ParticleSystem;
}

namespace Pellory {

struct ConfirmationPopupTemplate;
struct Reward;

/// Improves and recycles pieces for the screen that it stands in, with all that the player is asked, told and played.
/// A piece that has gone meanwhile is left alone.
class FurnitureCare : public Component {
public:
    /// Raises a track by one step. `success` gets the status that the player has gained.
    void Upgrade(int64_t instanceId, EquipmentProgressionType track, const Completion<void(int)>& success = {});
    /// From when an upgrade is sent until its answer has arrived, so also when the store gets the raised piece.
    bool IsUpgrading() const { return isUpgrading; }

    /// `success` gets what the piece has paid.
    void Recycle(int64_t instanceId, const Completion<void(const std::vector<Ref<Reward>>&)>& success);

    static void Describe(Fields<FurnitureCare>& fields);

private:
    void SendUpgrade(int64_t instanceId, EquipmentProgressionType track, int target,
                     const Completion<void(int)>& success);
    void Celebrate(EquipmentProgressionType track) const;

    // These two get the piece's name.
    Ref<ConfirmationPopupTemplate> levelUpWillUnequipWarning;
    Ref<ConfirmationPopupTemplate> tierUpWillUnequipWarning;
    /// Gets the piece's level and its name.
    Ref<ConfirmationPopupTemplate> recycleConfirmationTemplate;
    /// Gets the name of a piece that is the only one for its slot.
    Ref<ConfirmationPopupTemplate> recycleLastFurnitureWarningTemplate;
    Handle<ParticleSystem> levelUpParticleSystem;
    Handle<ParticleSystem> tierUpParticleSystem;

    bool isUpgrading = false;
};

} // namespace Pellory
