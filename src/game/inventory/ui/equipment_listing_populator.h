#pragma once

#include "ui/widgets/generic_widget_populator.h"

namespace Pellory {

/// Holds the list that an `EquipmentListingWidget` feeds.
class EquipmentListingPopulator final : public GenericWidgetPopulator {
protected:
    void RuntimeInitialize() override;
};

} // namespace Pellory
