#pragma once

#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/equipment/records/equipment_types.h"
#include "game/equipment/ui/furniture_slot.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class FurnitureCare;
struct UserEquipmentInstance;

/// Shows one piece of the player's furniture, with tabs for raising its level, raising its tier and, once this is
/// unlocked, recycling it. If the view was opened for a slot, the player can also put the piece into this slot.
class FurnitureDetailDialogPopulator final : public TabMetricsViewPopulator {
public:
    /// Returns the arguments for showing the piece without offering to put it into a slot.
    static ListRef BuildArgs(const UserEquipmentInstance& piece);

    static void Describe(Fields<FurnitureDetailDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using PieceRef = Ref<UserEquipmentInstance>;

    PieceRef FindPiece() const;
    void PopulateTarget();
    void PopulatePiece(const PieceRef& pieceBeforeChange, const PieceRef& piece);
    void RefreshCosts();
    DictionaryRef UpgradeTab(const std::string& title, const std::string& page, EquipmentProgressionType track,
                             const PieceRef& pieceBeforeChange, const PieceRef& piece) const;
    DictionaryRef RecycleTab(const UserEquipmentInstance& piece) const;

    void OnInfoClicked();
    void OnEquipClicked();
    void OnUnequipClicked();
    void OnRecycleClicked();

    Handle<FurnitureCare> furnitureActions;
    ViewLayerPair infoView;
    std::string levelUpTabPagePrefab;
    std::string tierUpTabPagePrefab;
    std::string recycleTabPagePrefab;

    FurnitureSlot targetSlot;
    int64_t targetEquipmentInstanceId = -1;
};

} // namespace Pellory
