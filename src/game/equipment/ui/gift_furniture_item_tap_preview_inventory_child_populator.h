#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/other_user.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The bubble in which the player can give a piece of furniture to another player.
class GiftFurnitureItemTapPreviewInventoryChildPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<UserEquipmentInstance>& piece, const Ref<OtherUser>& targetUser,
                             const Callback<>& onDismissAction) {
        return {piece, targetUser, onDismissAction};
    }

    static void Describe(Fields<GiftFurnitureItemTapPreviewInventoryChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnGift();

    ViewLayerPair detailsView;
    ViewLayerPair giftView;
    LocalizedString inUseConfirmationTitle = "Are you sure?";
    /// {0} is the name of the hero or room that uses the piece.
    LocalizedString inUseConfirmationMessageFormat =
        "This piece of furniture is equipped to {0}. Gifting this furniture will unequip it.";

    Ref<UserEquipmentInstance> equipmentInstance;
    Ref<OtherUser> targetUser;
    Callback<> onDismissAction;
};

} // namespace Pellory
