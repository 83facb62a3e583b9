#pragma once

#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/equipment/records/equipment_types.h"
#include "game/equipment/ui/furniture_slot.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class FurnitureCare;
struct UserEquipmentInstance;

/// One owned piece with a tab for each way to improve it and, once that is unlocked, one for recycling it. It can be
/// put into the slot that it was opened for.
class FurnitureDetailDialogPopulator final : public TabMetricsViewPopulator {
public:
    /// For a piece that is shown apart from any wearer.
    static ValueList BuildArgs(const UserEquipmentInstance& piece);

    static void Describe(Fields<FurnitureDetailDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    using Piece = Ref<UserEquipmentInstance>;

    Piece FindPiece() const;
    void PopulateTarget();
    void PopulatePiece(const Piece& oldPiece, const Piece& newPiece);
    void RefreshCosts();
    ValueDictionary UpgradeTab(const std::string& title, const std::string& page, EquipmentProgressionType track,
                               const Piece& oldPiece, const Piece& newPiece) const;
    ValueDictionary RecycleTab(const UserEquipmentInstance& piece) const;

    void OnInfoClicked();
    void OnEquipClicked();
    void OnUnequipClicked();
    void OnRecycleClicked();

    Handle<FurnitureCare> care;
    ViewLayerPair infoViewPair;
    std::string levelUpTabPagePrefab;
    std::string tierUpTabPagePrefab;
    std::string recycleTabPagePrefab;

    FurnitureSlot targetSlot;
    int64_t targetEquipmentInstanceId = -1;
};

} // namespace Pellory
