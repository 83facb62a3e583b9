#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/ui/furniture_slot.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The bubble that opens when the player taps one of their pieces in the list for a slot. Its buttons put the piece
/// into the slot or take it out.
class FurnitureItemTapPreviewInventoryChildPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const FurnitureSlot& slot, int64_t instanceId, const FurnitureChangeCallback& onEquipped) {
        return {slot.entityType, slot.entityId, slot.slotId, instanceId, onEquipped};
    }

    static void Describe(Fields<FurnitureItemTapPreviewInventoryChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<UserEquipmentInstance> Piece() const;
    void Refill();
    void OnDetailsClicked();
    void OnEquipClicked();
    void OnUnequipClicked();
    void ShowLevelRequired(const UserEquipmentInstance& piece) const;

    ViewLayerPair detailsView;
    LocalizedString unequipConfirmationTitle;
    /// {0} is the name of the hero or room that uses the piece.
    LocalizedString unequipConfirmationMessageFormat;
    LocalizedString unequipConfirmationContinueButtonText;
    LocalizedString unequipConfirmationCancelButtonText;
    LocalizedString equipModeButtonText;
    LocalizedString swapModeButtonText;

    FurnitureSlot targetSlot;
    int64_t equipmentInstanceId = 0;
    FurnitureChangeCallback onEquipmentEquipped;
    bool isEligibleToEquip = false;
};

} // namespace Pellory
