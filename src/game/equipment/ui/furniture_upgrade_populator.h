#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/records/equipment_types.h"

namespace Pellory {

class FurnitureCare;
struct ProgressionVectorConfig;
struct UserEquipmentInstance;

/// Raises one track of an owned piece by a step: its level or its tier.
class FurnitureUpgradePopulator final : public ViewWidgetPopulator {
public:
    /// Gets the track, and the status that the player has gained if it is any.
    using UpgradeCallback = Callback<void(EquipmentProgressionType, int)>;

    static ValueList BuildArgs(int64_t instanceId, EquipmentProgressionType track,
                               const UpgradeCallback& onUpgraded = {}) {
        return {instanceId, track, onUpgraded};
    }

    static void Describe(Fields<FurnitureUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    using Piece = Ref<UserEquipmentInstance>;

    void PopulateTrack();
    void OnPieceChanged(const Piece& oldPiece, const Piece& newPiece);
    void RefreshCosts();
    void OnUpgradeSelected();

    Handle<FurnitureCare> care;
    Ref<ProgressionVectorConfig> progressionVectorConfig;
    /// For the level or tier at which the track ends.
    LocalizedString capNameFormat = "{0} Cap";

    int64_t equipmentInstanceId = -1;
    EquipmentProgressionType progressionType{};
    UpgradeCallback onUpgraded;
};

} // namespace Pellory
