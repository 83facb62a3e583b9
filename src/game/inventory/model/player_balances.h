#pragma once

#include "observation/observable.h"

namespace Pellory {

/// Calls `callback` whenever the player has more or less of anything with which they can pay: items, resources, energy
/// or points. The returned function ends this. Pass `PlayerBalances` to `CallNowAndOnChange` in every screen that shows
/// a price, or what the player can afford:
///
///     CallNowAndOnChange(&RoomUpgradePopulator::Populate, city.userConstructions, PlayerBalances);
Callback<> PlayerBalances(const ObserverCallback<>& callback);

} // namespace Pellory
