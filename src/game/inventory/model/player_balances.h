#pragma once

#include "observation/observable.h"

namespace Pellory {

/// Calls `callback` when the player has more or less of an item, a resource, energy or points, and when the version of
/// the tables has changed. The returned function ends this. Pass `PlayerBalances` to `CallNowAndOnChange` in screens
/// that show what the player can afford:
///
///     CallNowAndOnChange(&RoomUpgradePopulator::Populate, city.userConstructions, PlayerBalances);
Callback<> PlayerBalances(const ObserverCallback<>& callback);

} // namespace Pellory
