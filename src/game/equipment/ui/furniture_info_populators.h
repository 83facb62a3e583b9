#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/model/user_equipment_instance_extension.h"

namespace Pellory {

struct EquipmentProduct;

/// All about one piece, as it was when the view opened.
class FurnitureInfoPopulator final : public ViewWidgetPopulator {
protected:
    /// The piece, or the id of one of the player's own; then the attributes that another player's piece has drawn.
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<UserEquipmentInstance> equipmentInstance;
    UserEquipmentInstanceExtension::Unlocks injectedUnlocks;
};

/// The same about the piece that a product would bring.
class FurnitureProductInfoPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<EquipmentProduct> equipmentProduct;
};

} // namespace Pellory
