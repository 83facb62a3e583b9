#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/ui/furniture_slot.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct Reward;

/// Shows the piece of furniture in one slot, with buttons for replacing, improving and recycling it.
class FurnitureSlotPreviewPopupPopulator final : public ViewWidgetPopulator {
public:
    struct Options {
        Callback<> onSecondaryViewPresented = {};
        Callback<> onSecondaryViewDismissed = {};
        FurnitureChangeCallback onSwapped = {};
        FurnitureChangeCallback onPurchased = {};
        Callback<void(EquipmentProgressionType, int statusGained)> onUpgraded = {};
        Callback<void(const std::vector<Ref<Reward>>&)> onRecycled = {};
        /// Whether the popup itself moves the home's camera to the slot and back.
        bool movesHomeCamera = false;
        /// Whether the popup shows the furniture of another player, which is in `otherPlayersPiece`. The popup
        /// then has no buttons for changing it.
        bool showsOtherPlayersHome = false;
        Ref<UserEquipmentInstance> otherPlayersPiece = {};
    };

    static ListRef BuildArgs(EntityType entityType, int entityId, const std::string& slotId, const Options& options);

    static void Describe(Fields<FurnitureSlotPreviewPopupPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using Piece = UserEquipmentInstance;

    void Populate();
    void PopulatePiece(const Piece& piece);
    void PopulateEmptySlot();
    void PopulateLinks();
    void PopulateNewFurnitureMark();

    void OnInfo();
    void OnUnequip();
    void OnUpgrade(EquipmentProgressionType track);
    void OnRecycle();
    void PresentSecondaryView(const ViewLayerPair& view, const ListRef& args);
    void OnWillTransition(TransitionType transition);

    ViewLayerPair infoView;
    ViewLayerPair swapView;
    ViewLayerPair levelUpView;
    ViewLayerPair tierUpView;
    ViewLayerPair recycleView;

    FurnitureSlot slot;
    Options options;
    /// The piece in the slot, or null.
    Ref<Piece> equippedEquipment;
};

} // namespace Pellory
