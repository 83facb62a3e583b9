#pragma once

#include "observation/observable.h"

namespace Pellory {

/// All that the player can pay with, as one source: items, resources, energy and points. Whatever shows a price, or
/// what could be afforded, follows it:
///
///     KeepFilled(&RoomUpgradePopulator::Populate, city.userConstructions, Holdings);
Callback<> Holdings(const ObserverCallback<>& callback);

} // namespace Pellory
