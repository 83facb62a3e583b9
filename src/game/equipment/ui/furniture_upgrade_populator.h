#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

class FurnitureCare;
struct ProgressionVectorConfig;
struct UserEquipmentInstance;

/// Lets the player raise the level or the tier of a piece of furniture by one step.
class FurnitureUpgradePopulator final : public ViewWidgetPopulator {
public:
    /// Runs after an upgrade that has raised the player's status. Receives the track, and by how much the status has
    /// risen.
    using UpgradeCallback = Callback<void(EquipmentProgressionType, int)>;

    static ListRef BuildArgs(int64_t instanceId, EquipmentProgressionType track,
                             const UpgradeCallback& onUpgraded = {}) {
        return {instanceId, track, onUpgraded};
    }

    static void Describe(Fields<FurnitureUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using PieceRef = Ref<UserEquipmentInstance>;

    void PopulateTrack();
    void OnPieceChanged(const PieceRef& pieceBeforeChange, const PieceRef& piece);
    void RefreshCosts();
    void OnUpgradeSelected();

    Handle<FurnitureCare> furnitureActions;
    Ref<ProgressionVectorConfig> progressionVectorConfig;
    /// The name of the row that shows the highest level that the piece's tier allows. {0} is the word "Level".
    LocalizedString capNameFormat = "{0} Cap";

    int64_t equipmentInstanceId = -1;
    EquipmentProgressionType progressionType{};
    UpgradeCallback onUpgraded;
};

} // namespace Pellory
