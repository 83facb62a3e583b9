#pragma once

#include "game/inventory/model/counter_unit_consumption.h"

namespace Pellory {

/// Uses an item that raises a shield over the player's home. Throws `ArgumentError` unless the amount is 1.
class ShieldTokenConsumptionController : public AbstractCounterUnitConsumptionController {
public:
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>&, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
