#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserEquipmentInstance;

// TODO(FurnitureDetailDialogPopulator): the screen itself.
class FurnitureDetailDialogPopulator {
public:
    /// For a piece that is shown apart from any wearer.
    static ValueList BuildArgs(const UserEquipmentInstance& piece);
};

} // namespace Pellory
