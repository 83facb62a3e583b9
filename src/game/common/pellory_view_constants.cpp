/*
 * Connects the names used in data with the members of `PelloryViewConstants`, and registers the
 * type. `Describe` lists each layer and view as a pair of a string and a member pointer, and the
 * constant at the end hands the type to a `TypeRegistry`. Code elsewhere then reads the values
 * through `PelloryViewConstants::Instance()` or through the static layer accessors.
 */
#include "game/common/pellory_view_constants.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

// The strings are independent of the C++ identifiers, although they are spelled the same here.
// Renaming a member leaves its string, and so the name that data must use, unchanged. Changing a
// string requires the same change in the data.
void PelloryViewConstants::Describe(Fields<PelloryViewConstants>& fields) {
    using Self = PelloryViewConstants;
    // The layer members are private, so their member pointers can be formed here only because
    // `Describe` belongs to the class. Each one is a reference to a layer config, not a layer
    // name: data fills `layerModal`, for example, and `LayerModal()` then returns the `key` of
    // that config.
    fields.Add("layerDialog", &Self::layerDialog)
        .Add("layerSubDialog", &Self::layerSubDialog)
        .Add("layerOverlay", &Self::layerOverlay)
        .Add("layerButtonPop", &Self::layerButtonPop)
        .Add("layerBubbleOver", &Self::layerBubbleOver)
        .Add("layerModal", &Self::layerModal)
        .Add("layerPrompt", &Self::layerPrompt);
    // The views are held by value as `ViewLayerPair`, so each entry carries a view address
    // together with the name of its layer. A new view needs both a public member in the header and
    // an entry here, with a string that no other entry uses.
    fields.Add("viewAlertPopup", &Self::viewAlertPopup)
        .Add("viewConfirmationPopup", &Self::viewConfirmationPopup)
        .Add("viewCallbackOverlay", &Self::viewCallbackOverlay)
        .Add("viewCostDetailPopup", &Self::viewCostDetailPopup)
        .Add("viewInsufficientResourcesPopup", &Self::viewInsufficientResourcesPopup)
        .Add("viewRewardDetailPopup", &Self::viewRewardDetailPopup)
        .Add("viewRewardWithCapDetailPopup", &Self::viewRewardWithCapDetailPopup)
        .Add("viewContextualInventoryPopup", &Self::viewContextualInventoryPopup)
        .Add("viewHeroRewardReveal", &Self::viewHeroRewardReveal)
        .Add("viewFurnitureRewardReveal", &Self::viewFurnitureRewardReveal)
        .Add("viewMultiRewardReveal", &Self::viewMultiRewardReveal)
        .Add("viewSingleRewardReveal", &Self::viewSingleRewardReveal)
        .Add("viewSummaryRewardReveal", &Self::viewSummaryRewardReveal)
        .Add("viewResearchListDialog", &Self::viewResearchListDialog)
        .Add("viewResearchTierupPopup", &Self::viewResearchTierupPopup)
        .Add("viewResearchNotMetPopup", &Self::viewResearchNotMetPopup)
        .Add("viewSecondResearchPurchasePopup", &Self::viewSecondResearchPurchasePopup)
        .Add("viewMarchOverlay", &Self::viewMarchOverlay)
        .Add("viewRazezeListDialog", &Self::viewRazezeListDialog)
        .Add("viewRazezeDetailListDialog", &Self::viewRazezeDetailListDialog)
        .Add("viewRazezeDetailDialog", &Self::viewRazezeDetailDialog)
        .Add("viewRazezeHealDialog", &Self::viewRazezeHealDialog)
        .Add("viewHeroUnlockPopup", &Self::viewHeroUnlockPopup)
        .Add("viewFurnitureDetailDialog", &Self::viewFurnitureDetailDialog)
        .Add("viewFurnitureSlotPreviewPopup", &Self::viewFurnitureSlotPreviewPopup)
        .Add("viewFurnitureSlotInventoryPopup", &Self::viewFurnitureSlotInventoryPopup)
        .Add("viewRoomUpgradePopup", &Self::viewRoomUpgradePopup)
        .Add("viewSecondConstructionPurchasePopup", &Self::viewSecondConstructionPurchasePopup)
        .Add("viewStoreDialog", &Self::viewStoreDialog)
        .Add("viewRazezeItemProductModal", &Self::viewRazezeItemProductModal)
        .Add("viewSingleItemProductModal", &Self::viewSingleItemProductModal)
        .Add("viewAvatarProductModal", &Self::viewAvatarProductModal)
        .Add("viewMultiItemProductModal", &Self::viewMultiItemProductModal)
        .Add("viewFullscreenPromoModal", &Self::viewFullscreenPromoModal)
        .Add("viewVipProductModal", &Self::viewVipProductModal)
        .Add("viewTimeProgressOfferModal", &Self::viewTimeProgressOfferModal)
        .Add("viewStoryQuestListDialog", &Self::viewStoryQuestListDialog)
        .Add("viewStoryQuestTaskStageDialog", &Self::viewStoryQuestTaskStageDialog)
        .Add("viewStoreQuestTaskStageDialog", &Self::viewStoreQuestTaskStageDialog)
        .Add("viewPastStoryQuestDialog", &Self::viewPastStoryQuestDialog)
        .Add("viewDurationQuestListDialog", &Self::viewDurationQuestListDialog)
        .Add("viewCrisisQuestTaskStageDialog", &Self::viewCrisisQuestTaskStageDialog)
        .Add("viewGauntletQuestDialog", &Self::viewGauntletQuestDialog)
        .Add("viewGroupListDialog", &Self::viewGroupListDialog)
        .Add("viewGroupInfoDialog", &Self::viewGroupInfoDialog)
        .Add("viewAllyDialog", &Self::viewAllyDialog)
        .Add("viewGiftInboxDialog", &Self::viewGiftInboxDialog)
        .Add("viewPrivateChatDialog", &Self::viewPrivateChatDialog)
        .Add("viewFriendsDialog", &Self::viewFriendsDialog)
        .Add("viewAvatarSelectionModal", &Self::viewAvatarSelectionModal)
        .Add("viewNameChangePopup", &Self::viewNameChangePopup);
}

// Nothing reads this constant by name, since its purpose is the work of its constructor, which
// receives the lambda during static initialization. Being `const` at namespace scope, it has
// internal linkage, so its name can't clash with one in another source file.
const Registration pelloryViewConstants([](TypeRegistry& types) { types.Add<PelloryViewConstants>(); });

} // namespace Pellory
