#pragma once

#include "engine/scene/component.h"
#include "game/equipment/records/equipment_types.h"

namespace Engine {
class ParticleSystem;
}

namespace Pellory {

struct ConfirmationPopupTemplate;
struct Reward;

/// Upgrades and recycles furniture for the view that contains this component. It makes the calls, asks the player for
/// confirmation where necessary, and plays sounds and effects. Does nothing if the player no longer owns the piece.
class FurnitureCare : public Component {
public:
    /// Raises `track` by one step. `success` receives how much status the player has gained.
    void Upgrade(int64_t instanceId, EquipmentProgressionType track, const Completion<void(int)>& success = {});
    /// Whether the call for an upgrade is under way. This is still true when the store notifies its observers of the
    /// upgraded piece.
    bool IsUpgrading() const { return isUpgrading; }

    /// Sells the piece. `success` receives the rewards for it.
    void Recycle(int64_t instanceId, const Completion<void(const std::vector<Ref<Reward>>&)>& success);

    static void Describe(Fields<FurnitureCare>& fields);

private:
    void SendUpgrade(int64_t instanceId, EquipmentProgressionType track, int targetProgression,
                     const Completion<void(int)>& success);
    void Celebrate(EquipmentProgressionType track) const;

    // This and the next popup warn the player if the hero or room can't use the piece any more after the upgrade. The
    // messages contain the piece's name.
    Ref<ConfirmationPopupTemplate> levelUpWillUnequipWarning;
    Ref<ConfirmationPopupTemplate> tierUpWillUnequipWarning;
    /// Asks the player to confirm the recycling. The message contains the piece's level and name.
    Ref<ConfirmationPopupTemplate> recycleConfirmationTemplate;
    /// Warns the player that the piece is their last one for its slot. This popup is shown before
    /// `recycleConfirmationTemplate`. The message contains the piece's name.
    Ref<ConfirmationPopupTemplate> recycleLastFurnitureWarningTemplate;
    Handle<ParticleSystem> levelUpParticleSystem;
    Handle<ParticleSystem> tierUpParticleSystem;

    bool isUpgrading = false;
};

} // namespace Pellory
