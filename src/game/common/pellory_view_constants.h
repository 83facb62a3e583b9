/*
 * Holds one shared set of values that tells callers which view to open and on which layer. The
 * views are public members, reached through `Instance()`, and each pairs a view address with a
 * layer name. The layers are private references to configs, and the static accessors expose only
 * their keys as strings. `Describe` gives every one of these members the name by which data sets
 * it.
 */
#pragma once

#include "foundation/singletons/singleton_scriptable_object.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager_layer_config.h"

namespace Pellory {

/// The views that any screen may open, and the names of the view layers. Both come from
/// `data/settings/pellory_view_constants.xml`.
class PelloryViewConstants : public SingletonScriptableObject<PelloryViewConstants> {
public:
    // These accessors return a reference to the string inside the layer config, not a copy. The
    // layer reference must be set before the call, because it is dereferenced without a check. A
    // caller that may outlive the config has to copy the string.
    static const std::string& LayerDialog() { return Instance().layerDialog->key; }
    static const std::string& LayerSubDialog() { return Instance().layerSubDialog->key; }
    static const std::string& LayerOverlay() { return Instance().layerOverlay->key; }
    static const std::string& LayerButtonPop() { return Instance().layerButtonPop->key; }
    static const std::string& LayerBubbleOver() { return Instance().layerBubbleOver->key; }
    static const std::string& LayerModal() { return Instance().layerModal->key; }
    static const std::string& LayerPrompt() { return Instance().layerPrompt->key; }

    // Must list every member that data is to fill. A member that is declared below but left out of
    // the list has no name there.
    static void Describe(Fields<PelloryViewConstants>& fields);

    // A pair can be passed straight to the view manager, as `ShowErrorMessageToPlayer` does with
    // this one, so callers needn't look up the layer separately.
    ViewLayerPair viewAlertPopup;
    ViewLayerPair viewConfirmationPopup;
    ViewLayerPair viewCallbackOverlay;
    ViewLayerPair viewCostDetailPopup;
    ViewLayerPair viewInsufficientResourcesPopup;

    ViewLayerPair viewRewardDetailPopup;
    ViewLayerPair viewRewardWithCapDetailPopup;
    ViewLayerPair viewContextualInventoryPopup;
    ViewLayerPair viewHeroRewardReveal;
    ViewLayerPair viewFurnitureRewardReveal;
    ViewLayerPair viewMultiRewardReveal;
    ViewLayerPair viewSingleRewardReveal;
    ViewLayerPair viewSummaryRewardReveal;

    ViewLayerPair viewResearchListDialog;
    ViewLayerPair viewResearchTierupPopup;
    ViewLayerPair viewResearchNotMetPopup;
    ViewLayerPair viewSecondResearchPurchasePopup;

    ViewLayerPair viewMarchOverlay;

    ViewLayerPair viewRazezeListDialog;
    ViewLayerPair viewRazezeDetailListDialog;
    ViewLayerPair viewRazezeDetailDialog;
    ViewLayerPair viewRazezeHealDialog;
    ViewLayerPair viewHeroUnlockPopup;

    ViewLayerPair viewFurnitureDetailDialog;
    ViewLayerPair viewFurnitureSlotPreviewPopup;
    ViewLayerPair viewFurnitureSlotInventoryPopup;

    ViewLayerPair viewRoomUpgradePopup;
    ViewLayerPair viewSecondConstructionPurchasePopup;

    ViewLayerPair viewStoreDialog;
    ViewLayerPair viewRazezeItemProductModal;
    ViewLayerPair viewSingleItemProductModal;
    ViewLayerPair viewAvatarProductModal;
    ViewLayerPair viewMultiItemProductModal;
    ViewLayerPair viewFullscreenPromoModal;
    ViewLayerPair viewVipProductModal;
    ViewLayerPair viewTimeProgressOfferModal;

    ViewLayerPair viewStoryQuestListDialog;
    ViewLayerPair viewStoryQuestTaskStageDialog;
    ViewLayerPair viewStoreQuestTaskStageDialog;
    ViewLayerPair viewPastStoryQuestDialog;

    ViewLayerPair viewDurationQuestListDialog;
    ViewLayerPair viewCrisisQuestTaskStageDialog;
    ViewLayerPair viewGauntletQuestDialog;

    ViewLayerPair viewGroupListDialog;
    ViewLayerPair viewGroupInfoDialog;
    ViewLayerPair viewAllyDialog;
    ViewLayerPair viewGiftInboxDialog;
    ViewLayerPair viewPrivateChatDialog;
    ViewLayerPair viewFriendsDialog;

    ViewLayerPair viewAvatarSelectionModal;
    ViewLayerPair viewNameChangePopup;

private:
    // Private so that other classes get layer names from the accessors above and don't depend on
    // the config objects.
    Ref<ViewManagerLayerConfig> layerDialog;
    Ref<ViewManagerLayerConfig> layerSubDialog;
    Ref<ViewManagerLayerConfig> layerOverlay;
    Ref<ViewManagerLayerConfig> layerButtonPop;
    Ref<ViewManagerLayerConfig> layerBubbleOver;
    Ref<ViewManagerLayerConfig> layerModal;
    Ref<ViewManagerLayerConfig> layerPrompt;
};

} // namespace Pellory
